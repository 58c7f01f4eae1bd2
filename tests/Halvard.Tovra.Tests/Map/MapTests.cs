/*
 * Plays whole visits to the map of games as a person would, by pressing, swiping and waiting in a
 * host without a window. A test prepares the stored user with FinishGames or LetTwoWeeksPass,
 * opens the map with GamesPanel.Activity.Begin, and then reads texts, lights, flowers and the
 * counter from the scene. Stored changes have to be saved before the map opens. Time passes only
 * as the host runs, so each step waits for a text or for a number of seconds that covers the
 * animation before it.
 */
using System.Numerics;
using Brisel.Shell;
using Brisel.Testing;
using Halvard.Tovra.RaradovoDedaz;
using Halvard.Tovra.Rir;
using Halvard.Tovra.RizUruReze;
using Quarl.Data;
using Quarl.Host;

namespace Halvard.Tovra.Tests;

/// <summary>Somebody who takes the games from the map, and goes where the guide sends them.</summary>
public sealed class MapTests : IDisposable
{
    /// <summary>
    /// These names serve both as keys for a user's scores and as names of the crystals to press.
    /// </summary>
    private const string Shape = "ZadiDaroro2", Rocket = "ZAZA", Hands = "TNT";

    private readonly TaskHost task = new(
        StageKind.Of<RizUruRezeStageInfo, RizUruRezeGame>(), StageKind.Of<UFOStageInfo, RirGame>(),
        StageKind.Of<RaradovoDedazStageInfo, RaradovoDedazGame>());

    /// <summary>
    /// The user has to exist and be logged in before the age and gender can be saved for them.
    /// </summary>
    public MapTests()
    {
        Host.Scenes.Register(GamesPanel.Window, root => root.Add(new GamesPanel()));
        Users.Create("Mia");
        PlayerData.LogIn("Mia");
        WritingHand.IsLeft = false;
        new User { Age = 8, Gender = User.Female }.Save();
    }

    private HeadlessHost Host => task.Host;

    /// <summary>
    /// Counts only lights that are fully on, as one that still fades in has an opacity below 1. It
    /// needs exactly one platform in the scene, so the map must be open.
    /// </summary>
    private int Lights => Host.Scenes.GetAll<Platform>().Single().Node.GetAll<Group>().Count(light => light.Node.Name.StartsWith("Light") && light.Opacity == 1);

    /// <summary>
    /// A crystal whose game is done has gone and left a flower, so these are the games that the map
    /// shows as played.
    /// </summary>
    private string[] Flowers => [.. Host.Scenes.GetAll<Artifact>().Where(artifact => artifact.Node.Find("Flower") is not null).Select(artifact => artifact.GameName)];

    public void Dispose() => task.Dispose();

    [Fact]
    public void Somebody_plays_all_games_twice_with_two_weeks_between()
    {
        // Shape and Rocket have to be played in this order, and PlayAll relies on it when it tries
        // Hands first.
        GlobalConfig.PlayInOrderUntil = 2;
        GamesPanel.Activity.Begin();
        Hear("Look around!", "lights a light");
        Host.RunUntil(() => Host.Shows("Now choose a crystal!"));
        Assert.Equal("0/3", ReadCounter());
        PlayAll("Your first light!", "Two lights already!", "A portal!");
        StepThrough(playthroughs: 1, "Reef");

        LetTwoWeeksPass();
        GamesPanel.Activity.Begin();
        Hear("Welcome back!", "The crystals glow again", "This time the portal leads somewhere new!");
        // The second playthrough starts from nothing: the lights and flowers of the first are
        // gone, though its end is still counted.
        Assert.Equal((0, "0/3"), (Lights, ReadCounter()));
        Assert.Empty(Flowers);
        PlayAll("The first light is on again.", "Two lights already!", "The portal is open again.");
        StepThrough(playthroughs: 2, "Glacier");
        Assert.Empty(Host.Problems);
    }

    /// <summary>Somebody is faster than the guide.</summary>
    [Fact]
    public void The_guide_keeps_her_bubble_whatever_people_press_while_she_speaks()
    {
        GamesPanel.Activity.Begin();
        Host.RunUntil(() => Host.Shows("Look around!"));
        // The crystal's dialog opens and closes again while the guide speaks, and she must still
        // say both lines from the first one on.
        Host.Press(Shape);
        Host.Run(1);
        Host.Press("Another game");
        Hear("Look around!", "lights a light");
        Host.RunUntil(() => Host.Shows("Now choose a crystal!"));
        Host.Run(3);
        Assert.NotNull(Host.Scenes.Find("Bubble"));

        // She folds it up before the line has quite appeared.
        Host.Press("Quit");
        Host.Run(1);
        User user = User.Load();
        // Takes the user back to the introduction, which would otherwise not be told a second
        // time.
        user.GamesMapDialogStage = MapStage.Starting;
        user.Save();
        GamesPanel.Activity.Begin();
        Hear("Look around!");
        // Hear isn't used for this line because it ends with three seconds of waiting, in which
        // the next line would appear completely.
        Host.RunUntil(() => Host.Shows("lights a light") && Host.Shows("Next"));
        Host.Run(0.5);
        Host.Press("Next");
        Host.RunUntil(() => Host.Shows("Now choose a crystal!"));
        Host.Press(Shape);
        Host.Run(3);
        Assert.Null(Host.Scenes.Find("Bubble"));
        // The bubble was folded up while the line was still fading in. If that fade went on, the
        // text would end up visible without its bubble.
        Assert.Equal(0, Host.Find("Now choose a crystal!").Get<Group>()!.Opacity);
    }

    [Fact]
    public void A_swipe_to_the_left_leads_on_wherever_in_the_bubble_it_begins()
    {
        GamesPanel.Activity.Begin();
        // A swipe of 150 is too short to lead on, so the same line is still there for the next one
        // of 250.
        Swipe("Look around!", -150);
        Assert.True(Host.Shows("Look around!"));
        Swipe("Look around!", -250);
        // Begins on the button itself, which must take the drag as a swipe as well.
        Swipe("lights a light", -250, "Next");
        Host.RunUntil(() => Host.Shows("Now choose a crystal!"));

        void Swipe(string line, float distance, string? from = null)
        {
            Host.RunUntil(() => Host.Shows(line) && Host.Shows("Next"));
            Host.Run(0.5);
            // The line may be only part of a longer text, so the whole text that contains it is
            // looked up first.
            var place = Host.Find(from ?? Host.Texts().First(text => text.Contains(line))).ToWorld(default);
            Host.Drag(place, place + new Vector2(distance, 0));
            Host.Run(0.5);
        }
    }

    [Fact]
    public void A_double_click_on_a_crystal_shows_its_game()
    {
        // Without names this scores nothing and only skips the introduction.
        FinishGames();
        GamesPanel.Activity.Begin();
        Host.Run(2);
        // The place is kept because the later presses go to the same point, whatever lies over the
        // crystal by then.
        var crystal = Host.Find(Shape).ToWorld(default);
        Host.PressAt(crystal);
        // The second press of the double click must not close the dialog that the first one opens.
        // Once it has been open for a second, a press at the same place does close it.
        Host.PressAt(crystal);
        Host.Run(1);
        Assert.True(Host.Shows("Another game"));
        Host.PressAt(crystal);
        Host.Run(1);
        Assert.False(Host.Shows("Another game"));
    }

    /// <summary>A study changes which games there are, also while somebody plays them.</summary>
    [Theory]
    [InlineData(new[] { Shape }, new[] { Shape }, 1, true)]
    [InlineData(new[] { Shape, Hands }, new[] { Rocket, Hands }, 1, false)]
    [InlineData(new[] { Shape, Rocket, Hands }, new[] { Rocket, Rocket }, 1, false)]
    public void The_map_knows_only_the_games_that_there_are(string[] offered, string[] played, int lights, bool opensPortal)
    {
        foreach (var game in GlobalSettings.Games) GlobalConfig.SetGameActive(game, offered.Contains(game.Name));
        // Scores may belong to games that are not offered. With Shape and Hands offered and Rocket
        // and Hands played, only Hands gives a light, and Shape is still missing for the portal.
        FinishGames(played);
        GamesPanel.Activity.Begin();
        Host.Run(12);
        Assert.Equal(lights, Lights);
        Assert.Equal(opensPortal, Host.Scenes.GetAll<Portal>().Any());
        // Intersect also drops repeats, so Rocket played twice leaves one flower.
        Assert.Equal(played.Intersect(offered), Flowers);
        // Every played game is acknowledged, even one that is no longer offered, so none waits for
        // a later visit.
        Assert.Empty(User.Load().UnacknowledgedGames);
        Assert.Empty(Host.Problems);

        // Each picture costs a machine without a graphics card a good part of its time.
        Host.Run(60);
        // By now every animation has ended, and a map at rest must not draw anything new in ten
        // more seconds.
        var pictures = Host.PicturesShown;
        Host.Run(10);
        Assert.Equal(pictures, Host.PicturesShown);
    }

    [Theory]
    [InlineData(true, true)]
    [InlineData(false, false)]
    public void Where_games_stay_open_no_crystal_goes(bool isDemo, bool areLocked)
    {
        (GlobalConfig.DemoMode, GlobalConfig.GamesLockedAfterPlay, GlobalConfig.PlayInOrderUntil) = (isDemo, areLocked, 3);
        FinishGames(Shape);
        GamesPanel.Activity.Begin();
        Hear("That was fun to watch.");
        Assert.Equal(1, Lights);
        // The light is on, but the crystal stays because its game can be played again.
        Assert.Empty(Flowers);
        // Rocket would come before Hands in the order of three, so that this opens shows that the
        // order doesn't hold here either.
        Host.Press(Hands);
        Host.Run(1);
        Assert.True(Host.Shows("Another game"));
        Host.Press("Another game");
        Host.Run(1);

        // Only another visit opens the same game again.
        Host.Press(Shape);
        Host.Run(1);
        Assert.False(Host.Shows("Another game"));
        Host.Press("Quit");
        Host.Run(1);
        GamesPanel.Activity.Begin();
        Host.Run(2);
        Host.Press(Shape);
        Host.Run(1);
        Assert.True(Host.Shows("Another game"));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void The_counter_shines_with_the_first_light_and_hides_nothing(int played)
    {
        // In the narrowest window, the sky is fullest.
        Host.Resize(2048, 1536);
        // Gives no game for 0 and Shape for 1.
        FinishGames([.. new[] { Shape }.Take(played)]);
        GamesPanel.Activity.Begin();
        Host.Run(2);
        var counter = Host.Find("Counter");
        Assert.Equal(played > 0 ? Platform.Lamp : Color.White, counter.GetAll<VectorImage>().Single().Tint);

        // Below it the sky is dark, but for small stars.
        using var picture = Host.Picture();
        // World coordinates count upwards and the rows of the picture downwards. In a picture 1536
        // high, a corner at 1400 lies in row 136, and row 146 is then the one examined below the
        // counter.
        var (left, bottom) = ((int)counter.WorldCorners()[0].X, picture.Height - (int)counter.WorldCorners()[0].Y);
        // Counts the bright pixels along the counter's width. A few may be stars, more would mean
        // that something else shines there.
        var bright = Enumerable.Range(left, (int)counter.Width).Count(x => picture.GetPixel(x, bottom + 10).Green > 120);
        Assert.InRange(bright, 0, 10);
    }

    [Fact]
    public void A_playthrough_that_was_forgotten_begins_anew()
    {
        // Two of three games are done, so the playthrough is under way but has no end yet.
        FinishGames(Shape, Rocket);
        LetTwoWeeksPass();
        GamesPanel.Activity.Begin();
        Hear("Welcome back!", "The crystals glow again", "This time the portal leads somewhere new!");
        Assert.Equal((0, "0/3"), (Lights, ReadCounter()));
        // The forgotten playthrough counts as finished, and it is counted as expired besides.
        Assert.Equal((1, 1), (User.Load().TimesFinishedGame, User.Load().TimesSessionExpired));
    }

    /// <summary>In the first playthrough as in the second.</summary>
    [Theory]
    [InlineData(0, "Look around!")]
    [InlineData(1, "This time the portal leads somewhere new!")]
    public void Whoever_has_played_nothing_yet_has_forgotten_no_playthrough(int finished, string line)
    {
        if (finished > 0) FinishGames(Shape);
        // Loaded after FinishGames, which saves a copy of its own; an older one would overwrite
        // the score.
        var user = User.Load();
        if (finished > 0) user.MarkCurrentPlaythroughAsEnded();
        // The stage says that a playthrough is under way, yet it holds no score, so the two weeks
        // must not make it expire.
        user.GamesMapDialogStage = MapStage.Playing;
        user.Save();
        LetTwoWeeksPass();
        GamesPanel.Activity.Begin();
        Hear(line);
        // Neither number has moved: nothing was finished or expired by opening the map.
        Assert.Equal((finished, 0), (User.Load().TimesFinishedGame, User.Load().TimesSessionExpired));
    }

    [Fact]
    public void Who_was_away_for_hours_begins_anew_but_never_during_a_game()
    {
        FinishGames();
        GamesPanel.Activity.Begin();
        Host.Run(2);
        var map = Host.Scenes.GetAll<GamesMap>().Single();
        // Six minutes away leave the same map standing, while three hours replace it with a new
        // one.
        StayAway(hours: 0.1);
        Assert.True(map.Exists);
        StayAway(hours: 3);
        Assert.False(map.Exists);

        Host.Run(2);
        // The old map is gone, so the new one has to be fetched for the checks that follow.
        map = Host.Scenes.GetAll<GamesMap>().Single();
        Host.Press(Rocket);
        Host.Run(1);
        Host.Press("Play");
        Host.Run(1);
        StayAway(hours: 3.1);
        // The absence is longer than the one that replaced the map before, but now a game is
        // running, and both must survive.
        Assert.True(map.Exists);
        Assert.True(BatteryManager.IsRunning);
    }

    /// <summary>
    /// Stores games as played without playing them. Whoever calls this lands past the introduction,
    /// and the guide comments on the new scores when the map opens next.
    /// </summary>
    private static void FinishGames(params string[] games)
    {
        var user = User.Load();
        user.GamesMapDialogStage = MapStage.Playing;
        foreach (var game in games) user.SetScoreForGame(game, 1000);
        user.Save();
    }

    private static void LetTwoWeeksPass()
    {
        var user = User.Load();
        // The time is in seconds, so this goes back by 1209600. The map compares it with the
        // present to see how long somebody was away.
        user.UpdatedAt -= 14 * 86400;
        user.Save(isNew: false);
    }

    private void StayAway(double hours)
    {
        // With a minute for each frame, three hours take 180 frames instead of 648000. The usual
        // rate has to come back afterwards, or the animations that follow would be over in one
        // step.
        Host.FrameSeconds = 60;
        Host.LeaveWindow(hours * 3600);
        Host.FrameSeconds = 1 / 60.0;
    }

    /// <summary>
    /// Plays the three games in a row and checks the map after each. It needs one line of the guide
    /// for each game.
    /// </summary>
    private void PlayAll(params string[] lines)
    {
        // The first two open one after the other.
        foreach (var (number, game) in new[] { Shape, Rocket, Hands }.Index())
        {
            if (number == 0)
            {
                // Hands comes after the two games in order, so nothing may open before they are
                // played.
                Host.Press(Hands);
                Host.Run(1);
                Assert.False(Host.Shows("Another game"));
            }
            Play(game);

            // The light comes on after a second, and its crystal goes. Then the guide speaks.
            Assert.Equal(number, Lights);
            Assert.DoesNotContain(game, Flowers);
            Host.Run(7);
            Assert.Equal((number + 1, $"{number + 1}/3"), (Lights, ReadCounter()));
            Assert.Contains(game, Flowers);
            Assert.Empty(User.Load().UnacknowledgedGames);
            Hear(lines[number]);
        }
    }

    private void Play(string game)
    {
        Host.Press(game);
        // The dialog takes a moment to open, and its button another to react.
        Host.RunUntil(() => Host.Shows("Play"));
        Host.Run(0.5);
        Host.Press("Play");
        Host.Run(0.5);
        Participant player = game switch
        {
            Shape => new RizUruRezePlayer(Host, byTouch: false),
            Rocket => new RirPlayer(Host, byTouch: false),
            _ => new RaradovoDedazPlayer(Host, byTouch: false),
        };
        player.Play();
        // A game that is over returns to the map by itself.
        Host.RunUntil(() => MenuManager.Current == GamesPanel.Window);
        Host.Run(0.5);
    }

    /// <summary>Somebody in a hurry presses more than once.</summary>
    private void StepThrough(int playthroughs, string ending)
    {
        // The landscape behind the portal differs from one playthrough to the next.
        Assert.Equal(MapPictures.Landscape(ending), Host.Scenes.GetAll<Portal>().Single().Node.Find("Landscape")!.Get<VectorImage>()!.Picture);
        var door = Host.Find("Portal").ToWorld(new(0, 200));
        Host.PressAt(door);
        // The second press must not end the playthrough again, which would show as one too many in
        // TimesFinishedGame.
        Host.PressAt(door);
        Host.RunUntil(() => Host.Scenes.GetAll<Conclusion>().Any());
        Assert.Equal((playthroughs, MapStage.Ended), (User.Load().TimesFinishedGame, User.Load().GamesMapDialogStage));
        Host.Press("Quit");
        Host.Run(1);
        Assert.Equal("Title", MenuManager.Current);
    }

    private string ReadCounter()
    {
        // Lets the counter catch up first. In a pair such as (Lights, ReadCounter()), the lights
        // are therefore read two seconds earlier.
        Host.Run(2);
        return Host.Scenes.GetAll<GameCounter>().Single().Node.GetAll<Label>().Single().Text;
    }

    /// <summary>Reads what the guide says, line by line, and goes on.</summary>
    private void Hear(params string[] lines)
    {
        foreach (var line in lines)
        {
            // The button belongs to the line only once both are shown; a press before that could
            // skip a line unread.
            Host.RunUntil(() => Host.Shows(line) && Host.Shows("Next"));
            Host.Run(0.5);
            Host.Press("Next");
        }
        // Lets the last line go and whatever follows it appear.
        Host.Run(3);
    }
}
