/*
 * Tests the swipe task from its gestures to its staircase and its warnings about settings. Begin,
 * Host, Listener, Trials and Result come from the base class: Begin takes a change to the task,
 * and PlayToTheEnd lets the simulated listener answer the rest. Other tests wait until the node
 * Room/Card exists and then move the pointer or press keys themselves. The last ones ask GuessRate
 * or FindFault for a verdict, without playing any cards.
 */
using System.Numerics;
using Brisel.Shell;
using Brisel.Tests;
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Parameters.Algorithms.SimpleStaircase;

namespace Brisel.Tasks.Psychoacoustic.Tests;

public sealed class SwipeTests : ListeningTests<REABX, SwipePanel>
{
    /// <summary>
    /// A block passes only if all four sounds are right. The run begins at 66, outside the accepted
    /// 61 to 64, so it has to come down to pass.
    /// </summary>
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
        // Lapses make some blocks fail, so that the staircase below can be seen going both ways.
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
        // Neither this mostly vertical drag nor the cancelled one after it may count as an answer.
        // The listener knows nothing of them, so an extra answer would break the comparison of its
        // diary with the log.
        Host.Drag(middle, middle + new Vector2(39, 200));
        Host.PointerDown(middle, 0);
        Host.PointerMove(middle + new Vector2(200, 0), 0);
        Host.PointerCancel(middle + new Vector2(200, 0), 0);
        PlayToTheEnd();

        var blocks = Trials.GroupBy(trial => (int)trial!["Block"]!).Select(block => string.Join(' ', block.Select(trial => trial!["Trial"]))).ToArray();
        // References have negative numbers. The first block has two; later ones have one, because
        // the target's is shown in the first block only.
        Assert.Equal("-2 -1 0 1 2", blocks[0]);
        Assert.All(blocks[1..], block => Assert.Equal("-1 0 1 2", block));
        Assert.Equal(
            Listener.Diary.Select(card => card.Answer == "Target Reference" ? 0 : 1), Trials.Select(trial => (int)trial!["ResponseCategory"]!));

        // Who passes a block gets a harder one after three, who fails two an easier one.
        var (passed, failed, level) = (0, 0, 63.0);
        // Works the staircase out again from the logged answers and compares its level with that
        // of each block.
        foreach (var block in Trials.GroupBy(trial => (int)trial!["Block"]!))
        {
            Assert.Equal(level, LevelOf(block.First()));
            // References are left out of the count. Two of the three sounds have to be right.
            var isPassed = block.Count(trial => (int)trial!["Trial"]! >= 0 && (bool)trial["CorrectResponse"]!) >= 2;
            (passed, failed) = isPassed ? (passed + 1, 0) : (0, failed + 1);
            // An unfinished streak is kept and the level stays.
            if (passed < 3 && failed < 2) continue;
            // From 63, three passes in a row lead to 62 and two failures in a row to 65. The
            // counts then start again, or the next block would move the level at once.
            level += passed == 3 ? -1 : 2;
            (passed, failed) = (0, 0);
        }
    }

    /// <summary>
    /// A slip of 1 or 60 still counts as a press and plays the sound. At 300 nothing is played, but
    /// the card must not follow the pointer either.
    /// </summary>
    [Theory]
    [InlineData(1, true)]
    [InlineData(60, true)]
    [InlineData(300, false)]
    public void A_press_on_the_button_of_a_card_never_moves_it_however_far_it_slips(float slip, bool isHeard)
    {
        Begin(_ => { });
        Host.RunUntil(() => Host.Scenes.Find("Room/Card") is not null);
        // Earlier sounds have to be over, since the longest slip expects silence.
        Host.Run(2);
        var (card, button) = (Host.Scenes.Find("Room/Card")!, Host.Scenes.Find("Room/Card/Replay")!.WorldPosition);
        var place = card.WorldPosition;
        Host.Drag(button, button + new Vector2(slip, 0));
        Host.Run(0.3);
        Assert.Equal((true, place), (card.Active, card.WorldPosition));
        Assert.Equal(isHeard, Host.PlayedWithin(0.2).Any(sample => sample != 0));
    }

    [Fact]
    public void Cards_that_slide_by_are_in_nobodys_way()
    {
        Begin(_ => { });
        Host.RunUntil(() => Host.Scenes.Find("Room/Preview") is not null);
        var quit = Host.Find("Quit").GetAbove<Button>()!;
        for (var frame = 0; Host.Scenes.Find("Room/Card") is null; frame++)
        {
            // Moving to and fro by one gives the host a new pointer position in each frame, so a
            // passing card that caught the pointer would take the hover from Quit.
            Host.PointerMove(quit.Node.WorldPosition + new Vector2(frame % 2, 0));
            Host.StepFrame();
            Assert.Equal(ControlState.Hovered, quit.State);
        }
        // The cards in the preview may have buttons, but none that runs and can be used.
        Assert.DoesNotContain(Host.Scenes.GetAll<Button>(), button => button is { Running: true, Usable: true } && button.Node.Parent!.Name == "Preview");
    }

    /// <summary>Nobody else can hear them again, if the laboratory doesn't want that.</summary>
    [Fact]
    public void Whoever_was_interrupted_can_hear_the_references_again()
    {
        // Both replays are forbidden and one reference is switched off, so a button to play can
        // only come from the interruption.
        Begin(task => (task.AllowTargetCueReplay, task.AllowStandardCueReplay, task.ShowStandardCue) = (false, false, PrecursorDisplay.Never));
        Assert.Equal("", Swipe());
        Host.Press("Quit");
        Host.Run(5);
        Host.Press("No, go on");
        Assert.Equal("Play right", Swipe());
        // The offer holds for one card; the next has none again.
        Assert.Equal("", Swipe());

        string Swipe()
        {
            Host.RunUntil(() => Host.Scenes.Find("Room/Card") is not null);
            // The names are read before the key is pressed, as they belong to the card that is
            // still there.
            var offered = string.Join(' ', Host.Scenes.GetAll<Button>().Where(button => button.Running).Select(button => button.Node.Name).Where(name => name.StartsWith("Play")));
            Host.Run(1);
            Host.PressKey(Key.Right);
            Host.Run(0.05);
            return offered;
        }
    }

    /// <summary>Somebody drags every card the same way, whatever they hear.</summary>
    [Theory]
    [InlineData(5, 5, 5, Key.Right, true)]
    [InlineData(5, 5, 4, Key.Right, false)]
    [InlineData(5, 4, 4, Key.Right, true)]
    [InlineData(10, 8, 5, Key.Right, false)]
    [InlineData(10, 8, 2, Key.Left, true)]
    [InlineData(10, 8, 3, Key.Left, false)]
    public void Blocks_that_pass_without_listening_are_marked(int sounds, int right, int targets, Key key, bool isMarked)
    {
        // Dragging right gets the targets right, dragging left the others. Of 10 sounds with 2
        // targets, left gets 8 and passes where 8 are needed; with 3 targets it gets 7 and fails.
        REABX swipe = null!;
        Begin(task =>
        {
            (task.TrialsPerBlock, task.CorrectTrialThreshold) = (sounds, right);
            task.Choose<FixedTargetsPerBlock>("TargetsPerBlock", count => count.Value = targets);
            task.Choose<FixedPresentationAlgorithm>("Algorithm", blocks => blocks.Trials = 2);
            swipe = task;
        });
        // The fault has to be one that lets the task run, because the blocks are played next.
        Assert.Equal(isMarked, swipe.FindFault() is { LetsRun: true });
        Host.RunUntil(() =>
        {
            // The key is pressed inside the condition, so each new card is answered until the
            // battery ends.
            if (Host.Scenes.Find("Room/Card") is not null) Host.PressKey(key);
            return !BatteryManager.IsRunning;
        });
        Host.Run(0.5);
        var blocks = Trials.Where(trial => (int)trial!["Trial"]! >= 0).GroupBy(trial => (int)trial!["Block"]!);
        // Both blocks must really pass where the warning was given, and fail where it wasn't.
        Assert.Equal([isMarked, isMarked], blocks.Select(block => block.Count(trial => (bool)trial!["CorrectResponse"]!) >= right));
    }

    /// <summary>
    /// Luck gets each sound right half the time. For 8 of 10 that makes (45 + 10 + 1) / 1024 =
    /// 0.0547, and 11 of 10 can't happen. With 10,000 sounds the number of possible sequences no
    /// longer fits a double, yet the chance has to come out. The last case is nearly 1 and is held
    /// at 0.999.
    /// </summary>
    [Theory]
    [InlineData(10, 8, 0.0547)]
    [InlineData(10, 11, 0)]
    [InlineData(10_000, 5_100, 0.0233)]
    // Checks ask it also of files with impossible numbers, which they refuse.
    [InlineData(-1, 8, 0)]
    // A procedure could take nothing off if luck passed all blocks.
    [InlineData(10_000, 1, 0.999)]
    public void Procedures_know_how_many_blocks_luck_passes(int sounds, int right, double chance) =>
        Assert.Equal(chance, new REABX { TrialsPerBlock = sounds, CorrectTrialThreshold = right }.GuessRate, 1e-4);

    /// <summary>Whoever guesses fails most blocks, so even that leads them to what is easy.</summary>
    [Theory]
    [InlineData(8, false)]
    [InlineData(5, true)]
    public void Steps_after_each_block_are_marked_only_where_luck_passes_most(int right, bool isMarked)
    {
        SimpleStaircaseAlgorithm staircase = null!;
        Begin(task =>
        {
            task.CorrectTrialThreshold = right;
            staircase = (SimpleStaircaseAlgorithm)task.Algorithm;
            (staircase.CorrectToStepDown, staircase.WrongToStepUp, staircase.StepsUp, staircase.StepsDown) = (1, 1, 1, 1);
        });
        Assert.Equal(isMarked, staircase.FindFault() is not null);
    }

    /// <summary>
    /// Whoever always drags right passes with 6 or more targets among the 8 sounds. From 5 to 6
    /// that is one number of two, which isn't most; from 5 to 7 it is two of three. From 2 to 5
    /// only 2 helps, and only somebody who always drags left.
    /// </summary>
    [Theory]
    [InlineData(5, 6, false)]
    [InlineData(5, 7, true)]
    [InlineData(2, 5, false)]
    public void Changing_numbers_of_targets_are_marked_where_most_blocks_pass(int least, int most, bool isMarked)
    {
        REABX swipe = new();
        // No battery is begun here, so the test builds the property group itself before it chooses
        // in it.
        swipe.BuildPartialPropertyGroup();
        swipe.Choose<RovingTargetsPerBlock>("TargetsPerBlock", count =>
            count.Choose<RangeIntRove>("RovingBehavior", range => (range.LowerBound, range.UpperBound) = (least, most)));
        (swipe.TrialsPerBlock, swipe.CorrectTrialThreshold) = (8, 6);
        Assert.Equal(isMarked, swipe.FindFault() is not null);
    }
}
