/*
 * Checks what differs when a game is started from the map instead of directly as a task. Begin
 * takes the way over MapVisit.Play, task.Begin the direct one, and several tests do both to
 * compare them. Play lets a simulated player go through a whole game, answers the question about
 * the finger if it comes, and returns the pages that were read.
 */
using Brisel.Shell;
using Brisel.Testing;
using Halvard.Tovra.Rir;
using Quarl.Host;

namespace Halvard.Tovra.Tests;

public sealed class MapVisitTests : IDisposable
{
    private const string Question = "Which finger did you play with?";
    private const string Skip = "I know how to play";

    private readonly TaskHost task = new(StageKind.Of<UFOStageInfo, RirGame>());

    private HeadlessHost Host => task.Host;

    public void Dispose() => task.Dispose();

    [Theory]
    [InlineData(13, true, "thumb")]
    [InlineData(12, true, null)]
    [InlineData(13, false, null)]
    public void Those_over_twelve_say_which_finger_they_have_played_with(int age, bool byTouch, string? finger)
    {
        // The age has to be stored before the game begins. At 13 with touch the question comes; at
        // 12, or with the mouse, it doesn't, and the log then holds no finger.
        new User { Age = age }.Save();
        Play(byTouch);
        Assert.Equal(finger, TaskHost.Records("BatteryLog").Last()!["fingerUsed"]?.GetValue<string>());
        Assert.Equal(1, User.Load().GetPlayCountForGame(RirGame.Names.Name));
        Assert.Empty(Host.Problems);
    }

    /// <summary>At home it mostly is lower, and the games measure nothing by ear.</summary>
    [Theory]
    [InlineData(0.5f, false)]
    [InlineData(1.2f, true)]
    public void Only_too_high_a_volume_keeps_somebody_from_a_game(float volume, bool isTold)
    {
        Host.SystemVolume = volume;
        Begin();
        // From the map 0.5 passes without a word and only 1.2 is too high.
        Assert.Equal(isTold, Host.Shows("Volume Warning"));
        BatteryManager.AbortBattery();

        task.Begin(new UFOStageInfo());
        // Started directly, the same game warns of both volumes.
        Assert.True(Host.Shows("Volume Warning"));
    }

    [Fact]
    public void Only_who_knows_a_game_from_the_map_can_skip_its_tutorial()
    {
        Begin();
        Assert.False(Host.Shows(Skip));
        // Goes on with the game that Begin has opened and finishes it, so that the user knows it
        // from now on.
        Play(byTouch: false, isRunning: true);

        Begin();
        Host.Press(Skip);
        Host.Run(0.5);
        // The tutorial is left out, but not the practice.
        Assert.True(Host.Shows("Practice"));
        Assert.False(Host.Shows(Skip));
        BatteryManager.AbortBattery();
        Host.Run(0.5);

        task.Begin(new UFOStageInfo());
        // The user knows the game by now, but outside the map that changes nothing.
        Assert.False(Host.Shows(Skip));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_last_page_shows_what_the_study_wants(bool isOnMap)
    {
        GlobalConfig.MinimumStars = 2;
        GlobalConfig.ShowScore = false;
        // Off the map the game is started here, and Play is told that it is running. On the map
        // Play starts it itself.
        if (!isOnMap) task.Begin(new UFOStageInfo());
        var pages = Play(byTouch: false, isRunning: !isOnMap, isLazy: true);
        // The parts of a page are joined by " | ", and the first is its title.
        Assert.Equal("You made it to the end!", pages[^1].Split(" | ")[0]);
        Assert.DoesNotContain("score", pages[^1]);

        GlobalConfig.ShowStars = false;
        if (!isOnMap) task.Begin(new UFOStageInfo());
        // Without score and stars there is nothing to show at the end, so the last page read is
        // the one before the trials.
        Assert.StartsWith("Ready?", Play(byTouch: false, isRunning: !isOnMap)[^1]);
    }

    [Fact]
    public void An_administrator_sees_during_games_from_the_map_how_fast_the_device_is()
    {
        GlobalConfig.ActiveStats = true;
        Begin();
        // The host delivers a press within the same frame, hence 0 ms.
        new RirPlayer(Host, byTouch: false).PlayUntil(() => Host.Shows("last press heard after 0 ms"));
        Assert.True(Host.Shows("60 pictures a second"));
        BatteryManager.AbortBattery();
        Host.Run(0.5);

        task.Begin(new UFOStageInfo());
        new RirPlayer(Host, byTouch: false).PlayUntil(() => Host.Shows("Practice"));
        Assert.False(Host.Shows("pictures a second"));
    }

    [Fact]
    public void The_map_lies_behind_the_pages_of_its_games_and_never_behind_their_trials()
    {
        Begin();
        Assert.True(ShowsLand());
        // This button is there during the practice trials, when the land must be hidden.
        new RirPlayer(Host, byTouch: false).PlayUntil(() => Host.Shows("End practice"));
        Host.Run(0.1);
        Assert.False(ShowsLand());

        bool ShowsLand() => Host.Scenes.GetAll<VectorImage>().Any(image => image.Picture == MapPictures.MapBackground);
    }

    private void Begin()
    {
        MapVisit.Play(GlobalSettings.Games.Single(game => game.Name == RirGame.Names.Name));
        Host.Run(0.5);
    }

    /// <returns>The pages that were read.</returns>
    private List<string> Play(bool byTouch, bool isRunning = false, bool isLazy = false)
    {
        // With isRunning the caller has begun the game already, and a second start is left out.
        if (!isRunning) Begin();
        var player = new RirPlayer(Host, byTouch);
        // A lazy player never answers, which leads to the lowest result.
        if (isLazy) player.Think = (_, _) => null;
        // Stops at the question or at the end of the game, whichever comes first, so it has to be
        // checked which it was.
        player.PlayUntil(() => Host.Shows(Question));
        if (Host.Shows(Question))
        {
            Host.Press("Thumb");
            player.Play();
        }
        Host.RunUntil(() => !BatteryManager.IsRunning);
        Host.Run(0.5);
        return player.Pages;
    }
}
