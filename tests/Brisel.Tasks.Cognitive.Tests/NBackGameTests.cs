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
                if (gem is null || gem == last) return false;
                last = gem;
                var now = int.Parse(task.Host.Scenes.Find("Level")!.Get<Label>()!.Text.Split(' ')[^1]);
                if (now != level) seen.Clear();
                level = now;
                seen.Add(gem.Node.Get<VectorImage>()!.Picture);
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

    /// <summary>Nobody still knows the gems from before.</summary>
    [Theory]
    [InlineData("Pause", "Ok")]
    [InlineData("Quit", "Go on")]
    public void After_a_break_the_level_begins_again(string leave, string back)
    {
        task.Begin(new NBackGameStageInfo());
        task.Host.Press("Bottom/Continue");
        task.Host.Run(10);
        task.Host.Press(leave);
        task.Host.Run(30);
        task.Host.Press(back);
        task.Host.Run(1);
        Assert.Empty(task.Host.Scenes.GetAll<NBackGem>());
        HashSet<NBackGem> gems = [];
        task.Host.RunUntil(() =>
        {
            gems.UnionWith(task.Host.Scenes.GetAll<NBackGem>());
            return gems.Count > 0 && task.Host.Find("Banner").Get<Label>()!.Text != "";
        });
        Assert.Equal(13, gems.Count);
    }
}
