/*
 * Plays the countermanding task through a simulated participant and compares the participant's
 * diary with the logs, and the pages shown with the rounds asked for.
 */
using Brisel.Shell;
using Brisel.Testing;

namespace Brisel.Tasks.Sections.Tests;

public sealed class RUDirCountermandingTests : IDisposable
{
    private readonly TaskHost task = new(StageKind.Of<RUDirCountermandingTaskStageInfo, RUDirCountermandingPanel>());

    public void Dispose() => task.Dispose();

    /// <summary>In the record of a trial another alien makes a switch. For the summary the same alien on the other side does, too.</summary>
    [Fact]
    public void Trials_and_summary_each_have_their_own_idea_of_a_switch()
    {
        RUDirCountermandingParticipant participant = new(task.Host);
        task.Play(participant.Play, new RUDirCountermandingTaskStageInfo { TaskOnly = true });
        var seen = participant.Diary.Select(trial => trial.Seen.Split(' ')).ToArray();
        Assert.Equal(48, seen.Length);
        // The first and last records of the log are no trials and are left out. The first trial
        // has none before it, so it is no switch.
        Assert.Equal(
            seen.Select((trial, number) => number > 0 && trial[0] != seen[number - 1][0]),
            TaskHost.Records("RUDirCountermanding").Skip(1).SkipLast(1).Select(record => (bool)record!["IsSwitchTrial"]!));
        var summary = TaskHost.Records("BatteryLog").Single()!;
        // Pairs each trial with the one before and compares kind and side together. "Congruent
        // Left" after "Congruent Right" counts here, but not in the trial's own record.
        Assert.Equal(
            seen.Skip(1).Zip(seen).Count(pair => !pair.First.SequenceEqual(pair.Second)),
            (int)summary["SwitchHits"]! + (int)summary["SwitchMisses"]!);
    }

    [Fact]
    public void What_has_no_trials_has_no_page()
    {
        RUDirCountermandingParticipant participant = new(task.Host);
        task.Play(participant.Play, new RUDirCountermandingTaskStageInfo
        {
            NumPracticeRoundsEachSide = 0, NumTrainingRoundsEachSide = 0, NumMixedPracticeLeftTargetRounds = 0, NumMixedPracticeRightTargetRounds = 0,
            NumMixedPracticeLeftNonTargetRounds = 0, NumMixedPracticeRightNonTargetRounds = 0, NumMixedLeftTargetRounds = 0,
            NumMixedRightTargetRounds = 0, NumMixedLeftNonTargetRounds = 0, NumMixedRightNonTargetRounds = 1,
        });
        // One mixed round is all that remains, so a single page may announce trials; the sections
        // without rounds must not add theirs.
        Assert.Single(participant.Pages, page => page.Contains("Your turn") || page.Contains("Game"));
    }
}
