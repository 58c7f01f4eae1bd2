/*
 * Checks the timing of the rule switch task and its summaries when sections are left empty. Each
 * test plays the stage to its end with a simulated participant and then reads the records that it
 * left.
 */
using Brisel.Shell;
using Brisel.Testing;

namespace Brisel.Tasks.Sections.Tests;

public sealed class RUDirRuleSwitchTests : IDisposable
{
    private readonly TaskHost task = new(StageKind.Of<RUDirRuleSwitchTaskStageInfo, RUDirRuleSwitchPanel>());

    public void Dispose() => task.Dispose();

    /// <summary>The rule is shown half a second before the shape.</summary>
    [Fact]
    public void The_limit_runs_from_the_rule_and_the_reaction_time_from_the_shape()
    {
        RUDirRuleSwitchParticipant participant = new(task.Host);
        // Adding the half second of the rule, 14.4 s ends at 14.9 s and is in time, while 14.6 s
        // ends at 15.1 s and is late. Late trials are logged with -1.
        participant.Think = _ => new(true, participant.Diary.Count % 2 == 0 ? 14.4 : 14.6);
        task.Play(participant.Play, new RUDirRuleSwitchTaskStageInfo { TaskOnly = true, MixedAssessmentSets = 1 });
        var records = TaskHost.Records("RUDirRuleSwitch").Skip(1).SkipLast(1).ToArray();
        Assert.Equal([14400, -1, 14400, -1, 14400, -1, 14400, -1], records.Select(record => Math.Round((double)record!["ReactionTime"]!)));
        // Half of the eight trials are congruent: for a red square or a blue circle both rules ask
        // for the same side.
        Assert.Equal(4, records.Count(record => (bool)record!["IsCongruent"]!));
        Assert.All(records, record => Assert.Equal(
            $"{record!["TargetColor"]} {record["TargetShape"]}" is "Red Square" or "Blue Circle", (bool)record["IsCongruent"]!));
    }

    [Fact]
    public void A_section_without_trials_has_no_page_and_writes_a_summary_of_zeros_alone()
    {
        var participant = new RUDirRuleSwitchParticipant(task.Host);
        task.Play(participant.Play, new RUDirRuleSwitchTaskStageInfo { ColorAssessmentSets = 1, ShapeAssessmentSets = 0, MixedAssessmentSets = 0 });
        // Only the color section has trials, so only one page announces a turn. The last summary
        // belongs to a section without any.
        Assert.Single(participant.Pages, page => page.StartsWith("Your turn!"));
        var summary = TaskHost.Records("BatteryLog")[^1]!;
        Assert.Equal("0 0 0 0", $"{summary["TotalTrials"]} {summary["ColorHits"]} {summary["TotalHitAccuracy"]} {summary["TotalHitAverageReactionTime"]}");
    }
}
