/*
 * Lets a simulated participant do the magnitude and Stroop tasks, and checks that logs and
 * summaries agree with the participant's diary. A test sets `Think` to decide which answers are
 * right and how long they take, plays the stage through TaskHost, and hands the diary to Compare,
 * which matches it with the trial records and returns them for closer checks. The last test looks
 * at the order of Stroop trials without playing.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Testing;

namespace Brisel.Tasks.Sections.Tests;

public sealed class RUDirComparisonTests : IDisposable
{
    /// <summary>In milliseconds. The next trial may come while the finger is still on the button.</summary>
    private const double PressTime = 90;

    private readonly TaskHost task = new(
        StageKind.Of<RUDirMagnitudeTaskStageInfo, RUDirMagnitudePanel>(),
        StageKind.Of<RUDirStroopTaskStageInfo, RUDirStroopPanel>());

    public void Dispose() => task.Dispose();

    /// <summary>The closer the numbers, the more often somebody errs.</summary>
    [Theory]
    [InlineData(NumberSetLabel.WholeNumbers, false, 24)]
    [InlineData(NumberSetLabel.Fractions, true, 24)]
    [InlineData(NumberSetLabel.Fractions1, true, 30)]
    [InlineData(NumberSetLabel.Fractions2, true, 30)]
    [InlineData(NumberSetLabel.Fractions3, true, 30)]
    public void The_logs_show_who_errs_when_numbers_lie_close_together(NumberSetLabel numbers, bool submits, int trials)
    {
        // Errs exactly when the values are no further apart than 100 for whole numbers, or 0.2 for
        // fractions.
        var participant = new ComparisonParticipant(task.Host, "RUDirMagnitudeTask")
        {
            Think = seen => new(Math.Abs(seen.Left.Value - seen.Right.Value) > (numbers == NumberSetLabel.WholeNumbers ? 100 : 0.2), 0.8),
        };
        task.Play(participant.Play, new RUDirMagnitudeTaskStageInfo { NumberType = numbers, UseSubmitButton = submits });

        var records = Compare(participant, "RUDirMagnitude");
        // Compare looks only at values, which can't tell 1/2 from 2/4, so the written forms are
        // checked here.
        Assert.Equal(
            participant.Diary.Select(trial => (trial.Left.Text, trial.Right.Text)), records.Select(trial => ($"{trial["LeftString"]}", $"{trial["RightString"]}")));
        // Practice comes first in the records, so the assessment is taken from the end.
        var assessment = records[^trials..];
        // Sorting the two texts makes "3 5" and "5 3" the same pair, so no pair may come twice,
        // not even with its sides swapped.
        Assert.Equal(trials, assessment.Select(trial => string.Join(' ', new[] { $"{trial["LeftString"]}", $"{trial["RightString"]}" }.Order())).Distinct().Count());
        // The widest gap that was missed must not exceed the narrowest that was got right. Max and
        // Min throw on an empty sequence, so the numbers have to give at least one error and one
        // right answer.
        Assert.True(
            assessment.Where(trial => !(bool)trial["AnsweredCorrectly"]!).Max(trial => (double)trial["AbsoluteDifference"]!)
            <= assessment.Where(trial => (bool)trial["AnsweredCorrectly"]!).Min(trial => (double)trial["AbsoluteDifference"]!));

        var summary = TaskHost.Records("BatteryLog")[^1]!;
        var right = participant.Diary.TakeLast(trials).Count(trial => trial.IsRight);
        Assert.Equal((right, trials - right, 0), ((int)summary["TotalHits"]!, (int)summary["TotalMisses"]!, (int)summary["TotalNoResponses"]!));
        Assert.Equal((float)right / trials, (double)summary["TotalHitAccuracy"]!);
        Assert.Equal(numbers.Largest(), (int)summary["ValueRange"]!);
        Assert.Equal((int)summary["SwitchHits"]! + (int)summary["NonSwitchHits"]!, right);
    }

    [Fact]
    public void The_summary_shows_who_is_slower_when_the_fewer_animals_are_the_larger_ones()
    {
        // `IsCongruent` is null for neutral trials, and null == false is false, so these take 0.6
        // seconds like the congruent ones.
        var participant = new ComparisonParticipant(task.Host, "RUDirStroopTask")
        {
            Think = seen => new(true, seen.IsCongruent == false ? 0.9 : 0.6),
        };
        task.Play(participant.Play, new RUDirStroopTaskStageInfo { NumberOfTrialsPerCondition = 40, UseSubmitButton = false });

        var records = Compare(participant, "RUDirStroop");
        // 40 trials of the assessment and 3 before it; there is no second practice, as no answer
        // is wrong.
        Assert.Equal(43, records.Length);
        Assert.Equal(
            participant.Diary.Select(trial => trial.IsCongruent switch { true => "Congruent", false => "Incongruent", _ => "Neutral" }),
            records.Select(trial => $"{trial["ProblemType"]}"));
        var summary = TaskHost.Records("BatteryLog")[^1]!;
        foreach (var (kind, time) in new[] { ("Congruent", 600), ("Incongruent", 900), ("Neutral", 600) })
            Assert.Equal(time, (double)summary[$"{kind}HitAverageReactionTime"]!, PressTime);
        Assert.Equal(20, (int)summary["SwitchHits"]!, 1.0);
    }

    [Theory]
    [InlineData(0, 1, false)]
    [InlineData(1, 1, true)]
    [InlineData(0, 0, true)]
    public void Whoever_errs_in_practice_gets_the_same_trials_once_more(int errors, int errorsForRemedial, bool again)
    {
        // The captured parameter counts down with each answer: with 1 the first answer is wrong
        // and the rest are right, with 0 all are right.
        var participant = new ComparisonParticipant(task.Host, "RUDirMagnitudeTask") { Think = _ => new(errors-- <= 0, 0.4) };
        task.Play(participant.Play, new RUDirMagnitudeTaskStageInfo { PracticeErrorsForRemedial = errorsForRemedial, EnableTutorial = false });
        // The last 24 trials are the assessment; what is left is practice, 2 trials for each time
        // round. With a threshold of 0 it is repeated even without an error.
        var practice = participant.Diary.SkipLast(24).Select(trial => trial.Left.Text).ToArray();
        Assert.Equal(again ? 4 : 2, practice.Length);
        if (again) Assert.Equal(practice[..2], practice[2..]);
    }

    /// <summary>Every third answer doesn't come in time.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void No_answer_is_counted_as_such(bool submits)
    {
        var trial = 0;
        // Answers 3, 6 and 9 take 15 seconds, which is the participant's whole patience, so
        // nothing is pressed: 6 hits and 3 without a response.
        var participant = new ComparisonParticipant(task.Host, "RUDirStroopTask") { Think = _ => new(true, trial++ % 3 == 2 ? 15 : 0.4) };
        task.Play(participant.Play, new RUDirStroopTaskStageInfo
        {
            EnableTutorial = false, EnablePractice = false, NumberOfTrialsPerCondition = 9, UseSubmitButton = submits,
        });
        Assert.Equal(9, Compare(participant, "RUDirStroop").Length);
        var summary = TaskHost.Records("BatteryLog").Single()!;
        Assert.Equal((6, 0, 3), ((int)summary["TotalHits"]!, (int)summary["TotalMisses"]!, (int)summary["TotalNoResponse"]!));
        // This is 6 / 9 as a float, widened to double. A quotient worked out in double would not
        // be equal.
        Assert.Equal(0.66666668653488159, (double)summary["TotalHitAccuracy"]!);
        // "StimType" says dots, and participants have seen dogs.
        Assert.Equal(["StimType", "UsingRemedial"], TaskHost.Headers("RUDirStroop")["WithoutEffect"]!.AsArray().Select(name => $"{name}"));
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    [InlineData(20)]
    [InlineData(101)]
    public void About_every_second_trial_has_another_conflict_than_the_one_before(int count)
    {
        var trials = StroopTrial.CreateList(count);
        Assert.Equal(count, trials.Count);
        Assert.All(trials, trial => Assert.True(Math.Min(trial.Left, trial.Right) >= 2 && Math.Abs(trial.Left - trial.Right) >= 2));
        var switches = 0;
        for (var number = 1; number < count; number++)
        {
            if (trials[number].Congruency != trials[number - 1].Congruency) switches++;
            // The bounds are integer divisions and leave little room: at number 3 there must be
            // exactly 2 switches, at number 4 there may be 2 or 3, at number 5 exactly 3.
            if (number >= 2) Assert.InRange(switches, (number + 1) / 2, number / 2 + 1);
        }
        if (count >= 3) Assert.Equal(3, trials.Take(3).Select(trial => trial.Congruency).Distinct().Count());
    }

    /// <summary>Compares the diary with what all tasks of this kind write down, and returns the trials' records.</summary>
    private JsonNode[] Compare(ComparisonParticipant participant, string log)
    {
        // Each log begins and ends with a record that is no trial; they are dropped log by log
        // before the sections are joined.
        JsonNode[] records = [.. TaskHost.Logs(log).SelectMany(records => records.Skip(1).SkipLast(1)).OfType<JsonNode>()];
        Assert.Equal(
            participant.Diary.Select(trial => (trial.Left.Value, trial.Right.Value, trial.IsRight, trial.Pressed is null)),
            records.Select(trial => (
                (float)trial["LeftValue"]!, (float)trial["RightValue"]!, (bool)trial["AnsweredCorrectly"]!, (bool)trial["IsNoResponse"]!)));
        // Zip stops at the shorter list, but the comparison above has already shown that both have
        // the same length. A trial without an answer is logged as -1.
        foreach (var (trial, record) in participant.Diary.Zip(records))
            Assert.Equal(trial.Pressed is null ? -1 : trial.Seconds * 1000, (double)record["ReactionTime"]!, PressTime);
        Assert.Empty(task.Host.Problems);
        return records;
    }}
