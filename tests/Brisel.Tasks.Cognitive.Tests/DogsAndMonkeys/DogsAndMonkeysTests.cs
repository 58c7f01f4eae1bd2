/*
 * Plays the dogs and monkeys task with a simulated participant and compares its diary with the
 * trial log, the battery summary and the pages. A test may set Think to fix answers and times,
 * then hands the participant's Play to the TaskHost together with the settings of the stage.
 * Without Think, a seeded random source decides, so a run can be repeated. The diary is the source
 * of the expected values, and the records are read after play has ended.
 */
using Brisel.Shell;
using Brisel.Testing;

namespace Brisel.Tasks.Cognitive.Tests;

public sealed class DogsAndMonkeysTests : IDisposable
{
    private readonly TaskHost task = new(StageKind.Of<DogsAndMonkeysStageInfo, DogsAndMonkeysPanel>());
    private readonly DogsAndMonkeysParticipant participant;

    public DogsAndMonkeysTests() => participant = new(task.Host);

    public void Dispose() => task.Dispose();

    [Fact]
    public void The_log_holds_what_the_participant_saw_and_did()
    {
        task.Play(participant.Play, new DogsAndMonkeysStageInfo { ShowEndingScore = true });
        var diary = participant.Diary;
        string[] stages = ["TargetPractice", "Target", "NonTargetPractice", "NonTarget", "MixedPractice", "Mixed"];
        // Page holds how many pages had been read before a trial, and a page precedes each block,
        // so equal numbers mean the same block. Groups keep the order of their first trial, which
        // lets them be paired with the stage names.
        var blocks = diary.GroupBy(trial => trial.Page).Zip(stages).ToArray();
        Assert.Equal([4, 12, 4, 12, 4, 48], blocks.Select(block => block.First.Count()));
        // Trials are numbered from 0 in each block. Only the mixed stages have switches, and there
        // the first trial counts as one. Timed out can be expected as False throughout, because
        // the default answer times stay below about 3.4 seconds, far from the limit of 15.
        Assert.Equal(
            from block in blocks
            let trials = block.First.ToArray()
            from trial in trials.Index()
            let done = trial.Item
            let isSwitch = block.Second.StartsWith("Mixed") && (trial.Index == 0 || trials[trial.Index - 1].IsDog != done.IsDog)
            select $"{block.Second} {trial.Index} {(done.IsDog ? "Congruent" : "Incongruent")} {done.Side} {done.Pressed} "
                + $"{done.Pressed == done.Right} False {isSwitch} {done.Seconds * 1000:0.###}",
            TaskHost.Records("DogsAndMonkeys").Select(record =>
                $"{record!["stage"]} {record["trial"]} {record["problem_type"]} {record["stim_pos"]} {record["response_pos"]} "
                + $"{record["is_correct"]!.GetValue<bool>()} {record["timed_out"]!.GetValue<bool>()} "
                + $"{record["is_switch_trial"]!.GetValue<bool>()} {record["reaction_time"]}"));

        var summary = TaskHost.Records("BatteryLog").Single()!.AsObject();
        // Order matters here as well as the names: seven kinds with seven values each make 49
        // fields, with one before them and two after.
        Assert.Equal(
            [
                "AlternateTaskName",
                .. from kind in new[] { "singleCongruent", "singleNonCongruent", "total", "congruent", "incongruent", "switch", "nonSwitch" }
                   from value in new[]
                   {
                       "Hits", "Misses", "NoResponses", "Accuracy", "AverageReactionTime", "HitAverageReactionTime", "MissAverageReactionTime",
                   }
                   select kind + value,
                "Parameters", "NotMeasured",
            ],
            TaskHost.OwnFields(summary).Select(value => value.Key));
        // The last 48 trials are the mixed block, half of them monkeys, hence the division by 24.
        // Times go from seconds to milliseconds. The hit average takes in right answers only,
        // while the general average takes in all monkeys. With 22 of 24 right, the page would say
        // 91.7%.
        var monkeys = diary[^48..].Where(trial => !trial.IsDog).ToArray();
        var caught = monkeys.Where(trial => trial.Pressed == trial.Right).ToArray();
        var (accuracy, time) = (caught.Length / 24.0, caught.Average(trial => trial.Seconds) * 1000);
        Assert.Equal(accuracy, summary["incongruentAccuracy"]!.GetValue<double>());
        Assert.Equal(time, summary["incongruentHitAverageReactionTime"]!.GetValue<double>(), 1e-6);
        Assert.Equal(monkeys.Average(trial => trial.Seconds) * 1000, summary["incongruentAverageReactionTime"]!.GetValue<double>(), 1e-6);
        Assert.Contains($"Monkeys | {accuracy * 100:F1}% | {time:F0} ms", participant.Pages[^1]);
        Assert.Empty(task.Host.Problems);
    }

    /// <param name="errors">How many practice trials go wrong before all others go right.</param>
    /// <param name="minCorrect">How many of four must go right.</param>
    [Theory]
    [InlineData(1, 3, 1)]
    [InlineData(2, 3, 2)]
    [InlineData(5, 10, 3)]
    [InlineData(4, 0, 1)]
    public void A_practice_begins_anew_until_it_is_passed(int errors, int minCorrect, int rounds)
    {
        // With errors at 2 the first two answers are wrong and all later ones right. That gives 2
        // of 4 in the first round, too few for a minimum of 3, and 4 of 4 in the second.
        participant.Think = _ => new(errors-- <= 0, 0.4);
        // Without training rounds the Target and NonTarget stages drop out, so four stage names
        // are left.
        var settings = new DogsAndMonkeysStageInfo { NumPracticeMinCorrect = minCorrect, NumTrainingRoundsEachSide = 0 };
        task.Play(participant.Play, settings);
        var stages = TaskHost.Records("DogsAndMonkeys").CountBy(record => $"{record!["stage"]}").ToDictionary();
        Assert.Equal(4 * rounds, stages["TargetPractice"]);
        Assert.Equal(["TargetPractice", "NonTargetPractice", "MixedPractice", "Mixed"], stages.Keys);
        // A minimum of 10 can't be reached in four trials, yet the practice ends with the first
        // faultless round. The setting itself must keep its 10.
        Assert.Equal(minCorrect, settings.NumPracticeMinCorrect);
        Assert.Equal(rounds - 1, participant.Pages.Count(page => page.Contains("That wasn't right often enough yet.")));
    }

    [Fact]
    public void Who_gives_no_answer_is_asked_the_next()
    {
        // The diary is still empty when the first answer is chosen, so only that one comes after
        // the 15 seconds. With every practice and training count at 0, it is also the first of the
        // 48 mixed trials.
        participant.Think = _ => new(true, participant.Diary.Count == 0 ? 15.5 : 0.3);
        task.Play(
            participant.Play,
            new DogsAndMonkeysStageInfo
            {
                NumPracticeRoundsEachSide = 0, NumTrainingRoundsEachSide = 0, NumMixedPracticeLeftTargetRounds = 0,
                NumMixedPracticeRightTargetRounds = 0, NumMixedPracticeLeftNonTargetRounds = 0, NumMixedPracticeRightNonTargetRounds = 0,
            });
        var record = TaskHost.Records("DogsAndMonkeys")[0]!;
        // The logged time stops at the limit, 15000 ms, although the press comes at 15.5 seconds.
        Assert.Equal("None True 15000", $"{record["response_pos"]} {record["timed_out"]!.GetValue<bool>()} {record["reaction_time"]:0}");
        Assert.Equal(48, participant.Diary.Count);
        // The missing answer counts under the switches because the first mixed trial is one.
        Assert.Equal(1, TaskHost.Records("BatteryLog").Single()!["switchNoResponses"]!.GetValue<int>());
    }
}
