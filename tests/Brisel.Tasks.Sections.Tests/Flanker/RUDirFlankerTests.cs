using Brisel.Shell;
using Brisel.Testing;

namespace Brisel.Tasks.Sections.Tests;

public sealed class RUDirFlankerTests : IDisposable
{
    private readonly TaskHost task = new(StageKind.Of<RUDirFlankerTaskStageInfo, RUDirFlankerTaskModePanel>());
    private readonly RUDirFlankerParticipant participant;

    public RUDirFlankerTests() => participant = new(task.Host);

    public void Dispose() => task.Dispose();

    [Fact]
    public void The_logs_hold_what_the_participant_saw_and_did()
    {
        task.Play(participant.Play, new RUDirFlankerTaskStageInfo());
        var sections = participant.Diary.GroupBy(trial => trial.Page).ToArray();
        Assert.Equal([("Your turn to practice!", 8), ("Your turn!", 64)], sections.Select(section => (section.Key, section.Count())));
        foreach (var (section, records) in sections.Zip(TaskHost.Logs("RUDirFlanker")))
        {
            var (done, last) = (section.ToArray(), "");
            Assert.Equal("Start End", $"{records[0]!["Event"]} {records[^1]!["Event"]}");
            Assert.Equal(
                done.Select((trial, number) =>
                {
                    var type = trial.Seen.Split(' ')[0];
                    var isSwitch = last != "" && last != type;
                    last = type;
                    return $"Trial {number} {trial.Seen} {trial.Pressed} {trial.IsRight} {isSwitch} {trial.Seconds * 1000:0.###} False";
                }),
                records.Skip(1).SkipLast(1).Select(record =>
                    $"{record!["Event"]} {record["TrialNumber"]} {record["ProblemType"]} {record["Target"]} {record["Response"]} "
                    + $"{(bool)record["IsCorrect"]!} {(bool)record["IsSwitchTrial"]!} {record["ReactionTime"]} {(bool)record["IsNoResponse"]!}"));
        }

        var summaries = TaskHost.Records("BatteryLog");
        Assert.Equal(["Flanker", "Flanker"], summaries.Select(summary => $"{summary!["StageType"]}"));
        Assert.Equal(
            [
                "Parameters", "TotalTrials",
                .. from kind in new[] { "Congruent", "Incongruent", "Switch", "NonSwitch", "Total" }
                   from value in new[] { "Hits", "Misses", "NoResponse", "HitAccuracy", "HitAverageReactionTime" }
                   select kind + value,
            ],
            summaries[1]!.AsObject().Skip(6).Select(value => value.Key));
        var slow = sections[1].Where(trial => trial.Seen.StartsWith("Inc") && trial.IsRight).ToArray();
        Assert.Equal(slow.Length, (int)summaries[1]!["IncongruentHits"]!);
        Assert.Equal(slow.Length / 32.0, (double)summaries[1]!["IncongruentHitAccuracy"]!);
        Assert.Equal(slow.Average(trial => trial.Seconds) * 1000, (double)summaries[1]!["IncongruentHitAverageReactionTime"]!, 1e-6);
        Assert.Empty(task.Host.Problems);
    }

    [Theory]
    [InlineData(3, false)]
    [InlineData(4, true)]
    [InlineData(12, true)]
    public void Whoever_errs_too_often_practises_once_more(int errors, bool again)
    {
        participant.Think = _ => new(errors-- <= 0, 0.4);
        task.Play(participant.Play, new RUDirFlankerTaskStageInfo { AssessmentRoundsPerStim = 1, EnableTutorial = false });
        Assert.Equal(
            again ? ["Flanker", "Your turn to practice!", "Let’s try this again", "Your turn!"] : ["Flanker", "Your turn to practice!", "Your turn!"],
            participant.Pages.Select(page => page.Split(" | ")[0]));
        Assert.Equal(again ? [8, 8, 4] : [8, 4], TaskHost.Records("BatteryLog").Select(summary => (int)summary!["TotalTrials"]!));
    }

    /// <summary>Answers that come when the time is up fall into the mark, or into the wait before the next trial.</summary>
    [Fact]
    public void An_answer_counts_for_the_trial_that_was_shown_or_not_at_all()
    {
        Queue<double> times = new([15.2, 15.2, 14.9, 1.2, 15.9, 15.2, 0.4, 0.4, 15.2, 14.9, 15.3, 0.3]);
        participant.Think = _ => new(true, times.Dequeue());
        task.Play(
            participant.Play,
            new RUDirFlankerTaskStageInfo { AssessmentRoundsPerStim = 1, StimType = StimType.CatsAndDogs, EnableRemedial = false });
        var records = TaskHost.Logs("RUDirFlanker").SelectMany(log => log.Skip(1).SkipLast(1)).ToArray();
        Assert.Equal(participant.Diary.Select(trial => trial.Pressed ?? "MAX"), records.Select(record => $"{record!["Response"]}"));
        Assert.Equal(
            participant.Diary.Select(trial => trial.Pressed is null ? -1 : trial.Seconds),
            records.Select(record => (double)record!["ReactionTime"]! is var time and > 0 ? Math.Round(time / 1000, 3) : -1));
        Assert.Equal([4, 2], TaskHost.Records("BatteryLog").Select(summary => (int)summary!["TotalNoResponse"]!));
    }

    [Fact]
    public void The_task_alone_has_no_pages()
    {
        task.Play(participant.Play, new RUDirFlankerTaskStageInfo { TaskOnly = true, AssessmentRoundsPerStim = 2, UsingJitter = true, JitterAmount = 9 });
        Assert.Empty(participant.Pages);
        Assert.Equal(8, participant.Diary.Count);
        Assert.Equal(10, TaskHost.Records("RUDirFlanker").Count);
        Assert.Equal(8, (int)TaskHost.Records("BatteryLog").Single()!["TotalTrials"]!);
    }
}
