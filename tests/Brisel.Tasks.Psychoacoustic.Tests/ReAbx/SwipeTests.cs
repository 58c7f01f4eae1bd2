using System.Numerics;
using Brisel.Tests;
using Quarl.Parameters.Algorithms.SimpleStaircase;

namespace Brisel.Tasks.Psychoacoustic.Tests;

public sealed class SwipeTests : ListeningTests<REABX, SwipePanel>
{
    [Fact]
    public void A_run_tells_how_small_a_difference_still_lets_a_block_pass()
    {
        Listener.JustNoticeable = (2.5, 5);
        Begin(task => (task.TrialsPerBlock, task.CorrectTrialThreshold) = (4, 4), first: 66);
        PlayToTheEnd();
        Assert.Equal(62.5, Result, 1.5);
    }

    [Fact]
    public void References_come_first_and_count_for_nothing()
    {
        Listener.LapseRate = 0.3;
        Begin(
            task =>
            {
                (task.TrialsPerBlock, task.CorrectTrialThreshold, task.ShowTargetCue) = (3, 2, PrecursorDisplay.FirstBlock);
                task.Algorithm.Choose<TrialCountTermination>("TerminationRule", rule => rule.Value = 12);
            },
            first: 63);
        Host.RunUntil(() => Host.Scenes.Find("Room/Card") is not null);
        var middle = Host.Scenes.Find("Room/Card")!.WorldPosition;
        Host.Drag(middle, middle + new Vector2(39, 200));
        Host.PointerDown(middle, 0);
        Host.PointerMove(middle + new Vector2(200, 0), 0);
        Host.PointerCancel(middle + new Vector2(200, 0), 0);
        PlayToTheEnd();

        var blocks = Trials.GroupBy(trial => (int)trial!["Block"]!).Select(block => string.Join(' ', block.Select(trial => trial!["Trial"]))).ToArray();
        Assert.Equal("-2 -1 0 1 2", blocks[0]);
        Assert.All(blocks[1..], block => Assert.Equal("-1 0 1 2", block));
        Assert.Equal(
            Listener.Diary.Select(card => card.Answer == "Target Reference" ? 0 : 1), Trials.Select(trial => (int)trial!["ResponseCategory"]!));

        // Who passes a block gets a harder one after three, who fails two an easier one.
        var (passed, failed, level) = (0, 0, 63.0);
        foreach (var block in Trials.GroupBy(trial => (int)trial!["Block"]!))
        {
            Assert.Equal(level, LevelOf(block.First()));
            var isPassed = block.Count(trial => (int)trial!["Trial"]! >= 0 && (bool)trial["CorrectResponse"]!) >= 2;
            (passed, failed) = isPassed ? (passed + 1, 0) : (0, failed + 1);
            if (passed < 3 && failed < 2) continue;
            level += passed == 3 ? -1 : 2;
            (passed, failed) = (0, 0);
        }
    }
}
