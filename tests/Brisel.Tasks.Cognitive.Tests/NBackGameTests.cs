/*
 * Plays the n-back game in a TaskHost, once from start to end and once with a pause. The game has
 * no participant class: the condition given to RunUntil does the playing, as it presses Continue,
 * notes each new gem and taps on a match, until the final screen shows.
 */
using Brisel.Shell;
using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive.Tests;

public sealed class NBackGameTests : IDisposable
{
    private readonly TaskHost task = new(StageKind.Of<NBackGameStageInfo, NBackGame>());

    public void Dispose() => task.Dispose();

    /// <param name="span">How many gems somebody can keep in mind.</param>
    [Theory]
    [InlineData(0, 1)]
    [InlineData(2, 3)]
    public void It_rises_as_far_as_the_player_can_follow_and_ends_after_three_failures(int span, int highest)
    {
        task.Begin(new NBackGameStageInfo());
        List<VectorPicture?> seen = [];
        NBackGem? last = null;
        var level = 0;
        task.Host.RunUntil(
            () =>
            {
                if (task.Host.Shows("Congratulations")) return true;
                if (task.Host.Scenes.Find("Bottom/Continue") is { } next)
                {
                    task.Host.Run(1);
                    task.Host.Press(next);
                }
                var gem = task.Host.Scenes.GetAll<NBackGem>().LastOrDefault();
                // The condition is asked again while the same gem is there, so a gem counts only
                // once.
                if (gem is null || gem == last) return false;
                last = gem;
                var now = int.Parse(task.Host.Scenes.Find("Level")!.Get<Label>()!.Text.Split(' ')[^1]);
                // Gems from another level must not take part in the comparison.
                if (now != level) seen.Clear();
                level = now;
                seen.Add(gem.Node.Get<VectorImage>()!.Picture);
                // At level 2 the newest gem is compared with the third from the end. Above the
                // span nothing is tapped, which brings about the failures that end the game.
                if (level <= span && seen.Count > level && seen[^1] == seen[^(level + 1)]) task.Host.PressAfter(0.5, "Gem");
                return false;
            },
            limit: 3600);
        Assert.True(task.Host.Shows($"Highest N-level: {highest}"));
        task.Host.Run(1);
        task.Host.Press("Bottom/Continue");
        Assert.False(BatteryManager.IsRunning);
        Assert.Empty(task.Host.Problems);
    }

    [Fact]
    public void A_pause_holds_the_gem_where_it_is()
    {
        task.Begin(new NBackGameStageInfo());
        task.Host.Press("Bottom/Continue");
        task.Host.Run(1);
        var gem = task.Host.Scenes.GetAll<NBackGem>().Single();
        task.Host.Press("Pause");
        task.Host.Run(30);
        task.Host.Press("Ok");
        task.Host.Run(1);
        Assert.True(gem.Running);
        task.Host.Run(3);
        // The gem has now run for about 1 + 1 + 3 seconds; the 30 seconds of the pause must not
        // count.
        Assert.False(gem.Running);
    }
}
