using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Mathematics;
using Quarl.Scripting;
using Quarl.Utility;
using static Brisel.Tasks.Cognitive.FlankerSetMaker;

namespace Brisel.Tasks.Cognitive;

/// <summary>What the flanker task writes down: each trial of the assessment, and at the end a summary for the battery.</summary>
internal sealed class FlankerLog
{
    private readonly FlankerStageInfo stageInfo;
    private readonly GeneralBriselLog log;
    private readonly double startTime = Epoch.Time;
    private readonly TrialStats congruent = new("Congruent");
    private readonly TrialStats incongruent = new("Incongruent");
    private readonly TrialStats switches = new("Switch");
    private readonly TrialStats nonSwitches = new("NonSwitch");
    private readonly TrialStats total = new("Total");
    private TrialType? lastType;

    public FlankerLog(FlankerStageInfo stageInfo, GlobalRuntimeContext scriptContext)
    {
        this.stageInfo = stageInfo;
        log = LogManager.CreateGeneralLog("Flanker", stageInfo.Serialize(), scriptContext.Serialize());
        log.LogJsonObject(new() { ["Event"] = "Start", ["Time"] = startTime, ["parameters"] = stageInfo.Serialize() });
    }

    public void LogTrial(Trial trial, FlankerFigure figure, Reaction<Direction> reaction)
    {
        // After a trial of the other type, people need a moment more.
        var isSwitch = lastType is not null && lastType != trial.Type;
        lastType = trial.Type;
        var isHit = reaction.Response == trial.Direction;
        log.LogJsonObject(new()
        {
            ["Event"] = "Trial",
            ["Stage"] = "MixedAssessment",
            ["Trial"] = total.Trials,
            ["ProblemType"] = $"{trial.Type}",
            ["Target"] = Describe(trial.Direction),
            ["Response"] = Describe(reaction.Response),
            ["IsCorrect"] = isHit,
            ["IsSwitchTrial"] = isSwitch,
            ["PresentationTime"] = reaction.PresentationTime,
            ["ResponseTime"] = reaction.ResponseTime,
            ["ReactionTime"] = reaction.ReactionTime,
        });
        foreach (var kind in new[] { trial.Type == TrialType.Congruent ? congruent : incongruent, isSwitch ? switches : nonSwitches, total })
        {
            if (isHit) kind.Hit(reaction.ReactionTime);
            else if (reaction.Response is null) kind.NoResponse();
            else kind.Miss(reaction.ReactionTime);
        }

        // Evaluations know a missing answer by "MAX" and " Facing ".
        string Describe(Direction? direction) => (figure, direction) switch
        {
            (FlankerFigure.Arrow, null) => "MAX",
            (FlankerFigure.Arrow, _) => $"{direction}",
            (_, null) => " Facing ",
            _ => $"{direction} Facing {figure}",
        };
    }

    public void LogEnd()
    {
        var summary = new JsonObject { ["Parameters"] = stageInfo.Serialize() };
        foreach (var kind in new[] { congruent, incongruent, switches, nonSwitches, total })
        {
            summary[kind.Name + "Hits"] = kind.Hits;
            summary[kind.Name + "Misses"] = kind.Misses;
            summary[kind.Name + "NoResponses"] = kind.NoResponses;
            summary[kind.Name + "HitAccuracy"] = kind.HitAccuracy;
            summary[kind.Name + "HitAverageReactionTime"] = kind.HitAverageReactionTime;
        }
        LogManager.GetBatteryLog().LogJsonObject("Flanker", startTime, summary);
        log.LogJsonObject(new() { ["Event"] = "End", ["Time"] = Epoch.Time });
    }
}
