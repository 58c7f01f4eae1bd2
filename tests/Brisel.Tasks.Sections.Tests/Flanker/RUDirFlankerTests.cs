/*
 * Plays the flanker task with a participant whose correctness and speed a test can set through
 * Think, then checks the logs against the diary. Covered are the summary's figures, the repeated
 * practice, answers that come too late, and settings that leave out pages or images.
 */
using Brisel.Shell;
using Brisel.Testing;

namespace Brisel.Tasks.Sections.Tests;

public sealed class RUDirFlankerTests : IDisposable
{
    private readonly TaskHost task = new(StageKind.Of<RUDirFlankerTaskStageInfo, RUDirFlankerPanel>());
    private readonly RUDirFlankerParticipant participant;

    public RUDirFlankerTests() => participant = new(task.Host);

    public void Dispose() => task.Dispose();

    [Fact]
    public void The_summary_tells_what_conflict_and_change_cost()
    {
        // Without practice there is one section, hence one summary, which Single relies on below.
        task.Play(participant.Play, new RUDirFlankerTaskStageInfo { EnablePractice = false });
        Assert.Equal(64, participant.Diary.Count);
        var summary = TaskHost.Records("BatteryLog").Single()!;
        // The order counts, too: five values for each of the five kinds, between the general
        // fields and the last two.
        Assert.Equal(
            [
                "Parameters", "TotalTrials",
                .. from kind in new[] { "Congruent", "Incongruent", "Switch", "NonSwitch", "Total" }
                   from value in new[] { "Hits", "Misses", "NoResponse", "HitAccuracy", "HitAverageReactionTime" }
                   select kind + value,
                "IsPractice", "Section",
            ],
            TaskHost.OwnFields(summary).Select(value => value.Key));
        var conflicts = participant.Diary.Where(trial => trial.Seen.StartsWith("Incongruent") && trial.IsRight).ToArray();
        Assert.Equal(conflicts.Length, (int)summary["IncongruentHits"]!);
        // Half of the 64 trials are incongruent, so 24 right ones would make 24 / 32 = 0.75.
        Assert.Equal(conflicts.Length / 32.0, (double)summary["IncongruentHitAccuracy"]!);
        // The diary holds seconds, the summary milliseconds.
        Assert.Equal(conflicts.Average(trial => trial.Seconds) * 1000, (double)summary["IncongruentHitAverageReactionTime"]!, 1e-6);

        var types = participant.Diary.Select(trial => trial.Seen.Split(' ')[0]).ToArray();
        // Just a change of kind makes a switch; the same kind on the other side doesn't.
        Assert.Equal(
            types.Select((type, number) => number > 0 && types[number - 1] != type),
            TaskHost.Records("RUDirFlanker").Skip(1).SkipLast(1).Select(record => (bool)record!["IsSwitchTrial"]!));
    }

    [Theory]
    [InlineData(3, 4, false)]
    [InlineData(4, 4, true)]
    [InlineData(0, 0, true)]
    public void Whoever_errs_too_often_practises_once_more(int errors, int errorsForRemedial, bool again)
    {
        // The first trials go wrong until the count is used up: with 3 the checks see 3, 2, 1 and
        // then 0, from where on all is right.
        participant.Think = _ => new(errors-- <= 0, 0.4);
        task.Play(
            participant.Play,
            new RUDirFlankerTaskStageInfo { AssessmentRoundsPerStim = 1, EnableTutorial = false, PracticeErrorsForRemedial = errorsForRemedial });
        // Practice has eight trials and the assessment four. Reaching the limit is enough for a
        // second practice, so a limit of 0 brings it even without an error.
        Assert.Equal(again ? [8, 8, 4] : [8, 4], TaskHost.Records("BatteryLog").Select(summary => (int)summary!["TotalTrials"]!));
    }

    /// <summary>Answers that come when the time is up fall into the mark, or into the wait before the next trial.</summary>
    [Fact]
    public void An_answer_counts_for_the_trial_that_was_shown_or_not_at_all()
    {
        // One time for each of the eight practice and four assessed trials. Remedial practice is
        // off, as it would ask for more times than there are.
        Queue<double> times = new([15.2, 15.2, 14.9, 1.2, 15.9, 15.2, 0.4, 0.4, 15.2, 14.9, 15.3, 0.3]);
        participant.Think = _ => new(true, times.Dequeue());
        task.Play(
            participant.Play,
            new RUDirFlankerTaskStageInfo { AssessmentRoundsPerStim = 1, StimType = StimType.CatsAndDogs, EnableRemedial = false });
        // Both sides write -1 for a trial without an answer. An answer that slipped into the next
        // trial would show up as a time where the diary has another or none.
        Assert.Equal(
            participant.Diary.Select(trial => trial.Pressed is null ? -1 : trial.Seconds),
            TaskHost.Logs("RUDirFlanker").SelectMany(log => log.Skip(1).SkipLast(1))
                .Select(record => (double)record!["ReactionTime"]! is var time and > 0 ? Math.Round(time / 1000, 3) : -1));
    }

    [Fact]
    public void The_task_alone_has_no_pages()
    {
        task.Play(participant.Play, new RUDirFlankerTaskStageInfo { TaskOnly = true, AssessmentRoundsPerStim = 2, JitterAmount = 9 });
        Assert.Empty(participant.Pages);
        Assert.Equal(8, participant.Diary.Count);
    }

    [Fact]
    public void Without_images_it_shows_arrows_and_says_so()
    {
        task.Play(participant.Play, new RUDirFlankerTaskStageInfo { TaskOnly = true, AssessmentRoundsPerStim = 1, StimType = StimType.Images });
        Assert.Equal(4, participant.Diary.Count);
        // The missing images are reported once, not for each trial.
        Assert.Single(task.Host.Problems);
    }
}
