/*
 * Runs the rule switch task with a RuleSwitchParticipant and checks the trial log, the summary in
 * the BatteryLog, the repetition of practice and the time limit. The participant notes which
 * button has the right color and which the right shape; ColorOf and ShapeOf turn these sides into
 * the words of the log. A test that needs certain errors or delays sets Think before it plays, and
 * otherwise the participant answers at random, but mostly right.
 */
using Brisel.Shell;
using Brisel.Testing;
using static Brisel.Tasks.Cognitive.RuleSwitchPanel;

namespace Brisel.Tasks.Cognitive.Tests;

public sealed class RuleSwitchTests : IDisposable
{
    /// <summary>
    /// Two trials for each rule alone, then four with both rules mixed.
    /// </summary>
    private const int Practised = 2 + 2 + 4;

    private readonly TaskHost task = new(StageKind.Of<RuleSwitchStageInfo, RuleSwitchPanel>());
    private readonly RuleSwitchParticipant participant;

    public RuleSwitchTests() => participant = new(task.Host);

    public void Dispose() => task.Dispose();

    [Theory]
    [InlineData(StimType.Shapes, FirstAssessment.Shapes, "ShapeAssessment", "ColorAssessment")]
    [InlineData(StimType.CatsAndDogs, FirstAssessment.Colors, "ColorAssessment", "ShapeAssessment")]
    public void The_log_holds_what_the_participant_saw_and_did(StimType stims, FirstAssessment first, params string[] singleBlocks)
    {
        task.Play(participant.Play, new RuleSwitchStageInfo { StimType = stims, FirstAssessment = first });
        var records = TaskHost.Records("RuleSwitchTrial");
        // Drops the practice, which is in the diary but not in the log. What remains is 5 * 4
        // trials for each single rule and 8 * 8 mixed ones, 104 in all.
        var done = participant.Diary[^104..];
        // Trials are numbered through all three blocks, and a switch is judged across their
        // borders: trial 20 is one, because the rule differs from that of trial 19. Trial 0 has
        // nothing before it and is none.
        Assert.Equal(
            done.Select((trial, i) =>
                $"{(i < 20 ? singleBlocks[0] : i < 40 ? singleBlocks[1] : "MixedAssessment")} {i} {trial.Rule} "
                + $"{ColorOf(trial.Color)} {ShapeOf(trial.Shape)} {trial.Color == trial.Shape} "
                + $"{ColorOf(trial.Pressed)} {ShapeOf(trial.Pressed)} {trial.Pressed == trial.Right} "
                + $"{i > 0 && done[i - 1].Rule != trial.Rule} {trial.Seconds * 1000:0.###}"),
            records.Skip(1).SkipLast(1).Select(record =>
                $"{record!["Stage"]} {record["Trial"]} {record["ProblemType"]} "
                + $"{record["TargetColor"]} {record["TargetShape"]} {record["IsCongruent"]!.GetValue<bool>()} "
                + $"{record["ResponseColor"]} {record["ResponseShape"]} {record["IsCorrect"]!.GetValue<bool>()} "
                + $"{record["IsSwitchTrial"]!.GetValue<bool>()} {record["ReactionTime"]}"));
        Assert.Equal(["Event", "t", "Parameters"], records[0]!.AsObject().Select(value => value.Key));
        Assert.Equal(["Event", "t"], records[^1]!.AsObject().Select(value => value.Key));
        Assert.Equal(
            $"Type=RuleSwitchTask StimType={stims} FirstAssessment={first} PreTaskTime=0.5 MixedAssessmentSets=8 ColorAssessmentSets=5 "
            + "ShapeAssessmentSets=5 SkipEndScreen=true StageLabel=Rule Switch Task",
            string.Join(' ', records[0]!["Parameters"]!.AsObject().SkipLast(1).Select(setting => $"{setting.Key}={setting.Value}")));

        var summary = TaskHost.Records("BatteryLog").Single()!.AsObject();
        Assert.Equal(
            [
                "Parameters",
                .. from kind in new[] { "Color", "Shape", "Switch", "NonSwitch", "Total", "MixedSwitch", "MixedNonSwitch" }
                   from value in new[] { "Hits", "Misses", "NoResponses", "HitAccuracy", "HitAverageReactionTime" }
                   select kind + value,
            ],
            TaskHost.OwnFields(summary).Select(value => value.Key));
        var hits = done.Where((trial, i) => i > 0 && done[i - 1].Rule != trial.Rule && trial.Pressed == trial.Right).ToArray();
        Assert.Equal(hits.Length, summary["SwitchHits"]!.GetValue<int>());
        Assert.Equal(hits.Average(trial => trial.Seconds) * 1000, summary["SwitchHitAverageReactionTime"]!.GetValue<double>(), 1e-6);
        // The mixed block begins at trial 40, and that trial is still compared with the last one
        // of the block before.
        var repeated = done.Where((trial, i) => i >= 40 && done[i - 1].Rule == trial.Rule && trial.Pressed == trial.Right).ToArray();
        Assert.Equal(repeated.Length, summary["MixedNonSwitchHits"]!.GetValue<int>());
        Assert.Equal(repeated.Average(trial => trial.Seconds) * 1000, summary["MixedNonSwitchHitAverageReactionTime"]!.GetValue<double>(), 1e-6);
        // Left to themselves, participants answer well within 15 seconds, so these misses are all
        // wrong presses.
        Assert.Equal(done.Count(trial => trial.Rule == "Color" && trial.Pressed != trial.Right), summary["ColorMisses"]!.GetValue<int>());
        Assert.Empty(task.Host.Problems);
    }

    /// <param name="errors">The practice trials that go wrong, from 0.</param>
    /// <param name="practised">How many practice trials follow from that.</param>
    [Theory]
    [InlineData(new int[0], Practised)]
    [InlineData(new[] { 1 }, Practised + 2)]
    [InlineData(new[] { 0, 2, 3 }, Practised + 2)]
    [InlineData(new[] { 3, 4, 5 }, Practised + 2)]
    [InlineData(new[] { 4 }, Practised)]
    [InlineData(new[] { 4, 5 }, Practised + 4)]
    [InlineData(new[] { 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15 }, 2 * Practised)]
    public void Whoever_errs_too_often_practises_once_more(int[] errors, int practised)
    {
        // Think is asked before the trial enters the diary, so the count is the number of the
        // current trial, from 0.
        participant.Think = _ => new(!errors.Contains(participant.Diary.Count), 0.4);
        task.Play(
            participant.Play,
            new RuleSwitchStageInfo { ColorAssessmentSets = 0, ShapeAssessmentSets = 1, MixedAssessmentSets = 0, SkipEndScreen = false });
        // One error in a pair repeats that pair, while the mixed four allow one error and are
        // repeated after two. Nothing is repeated twice: with errors at 0, 2 and 3, trials 2 and 3
        // are the repetition of the first pair, and the task goes on although both are wrong. The
        // 4 added here are the one assessment set.
        Assert.Equal(practised + 4, participant.Diary.Count);
        Assert.Equal("✓ | Continue", participant.Pages[^1]);
        // Four trials, between a record for the start and one for the end.
        Assert.Equal(6, TaskHost.Records("RuleSwitchTrial").Count);
    }

    [Fact]
    public void An_answer_counts_after_the_shape_has_gone_but_not_for_ever()
    {
        // One delay for each of the four assessment trials. Practice has to get its own fixed
        // delay, or it would use up the queue.
        Queue<double> assessment = new([14.9, 15.1, 0.2, 15.3]);
        participant.Think = _ => new(true, participant.Diary.Count < Practised ? 0.4 : assessment.Dequeue());
        task.Play(participant.Play, new RuleSwitchStageInfo { ColorAssessmentSets = 1, ShapeAssessmentSets = 0, MixedAssessmentSets = 0 });
        var records = TaskHost.Records("RuleSwitchTrial").Skip(1).SkipLast(1).ToArray();
        Assert.Equal([true, false, true, false], records.Select(record => record!["IsCorrect"]!.GetValue<bool>()));
        Assert.Equal([false, true, false, true], records.Select(record => $"{record!["ResponseColor"]} {record["ResponseShape"]}" == "MAX MAX"));
        // A late answer is logged with the full 15 seconds, not with the time of the press.
        Assert.Equal([14.9, 15, 0.2, 15], records.Select(record => Math.Round(record!["ReactionTime"]!.GetValue<double>() / 1000, 1)));
        Assert.Equal(2, TaskHost.Records("BatteryLog").Single()!["ColorNoResponses"]!.GetValue<int>());
    }

    /// <summary>
    /// MAX is what the log holds for a trial without an answer.
    /// </summary>
    private static string ColorOf(string? side) => side switch { "Left" => "Red", "Right" => "Blue", _ => "MAX" };

    /// <summary>
    /// The log says Square and Circle even when cats and dogs are shown.
    /// </summary>
    private static string ShapeOf(string? side) => side switch { "Left" => "Square", "Right" => "Circle", _ => "MAX" };
}
