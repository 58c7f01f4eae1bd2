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
    private readonly List<Outcome> outcomes = [];

    public FlankerLog(FlankerStageInfo stageInfo, GlobalRuntimeContext scriptContext)
    {
        this.stageInfo = stageInfo;
        log = LogManager.CreateGeneralLog("Flanker", stageInfo.Serialize(), scriptContext.Serialize());
        log.LogJsonObject(new() { ["Event"] = "Start", ["Time"] = startTime, ["parameters"] = stageInfo.Serialize() });
    }

    public void LogTrial(Trial trial, FlankerFigure figure, Reaction<Direction> reaction)
    {
        // After a trial of the other type, people need a moment more.
        var isSwitch = outcomes.Count > 0 && outcomes[^1].Trial.Type != trial.Type;
        var isHit = reaction.Response == trial.Direction;
        log.LogJsonObject(new()
        {
            ["Event"] = "Trial",
            ["Stage"] = "MixedAssessment",
            ["Trial"] = outcomes.Count,
            ["ProblemType"] = $"{trial.Type}",
            ["Target"] = Describe(trial.Direction),
            ["Response"] = Describe(reaction.Response),
            ["IsCorrect"] = isHit,
            ["IsSwitchTrial"] = isSwitch,
            ["PresentationTime"] = reaction.PresentationTime,
            ["ResponseTime"] = reaction.ResponseTime,
            ["ReactionTime"] = reaction.ReactionTime,
        });
        outcomes.Add(new(trial, isSwitch, isHit, reaction.Response is null, reaction.ReactionTime));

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
        Add("Congruent", outcomes.Where(outcome => outcome.Trial.Type == TrialType.Congruent));
        Add("Incongruent", outcomes.Where(outcome => outcome.Trial.Type == TrialType.Incongruent));
        Add("Switch", outcomes.Where(outcome => outcome.IsSwitch));
        Add("NonSwitch", outcomes.Where(outcome => !outcome.IsSwitch));
        Add("Total", outcomes);
        LogManager.GetBatteryLog().LogJsonObject("Flanker", startTime, summary);
        log.LogJsonObject(new() { ["Event"] = "End", ["Time"] = Epoch.Time });

        void Add(string group, IEnumerable<Outcome> all)
        {
            var trials = all.Count();
            var hits = all.Where(outcome => outcome.IsHit).ToArray();
            var noResponses = all.Count(outcome => outcome.IsNoResponse);
            summary[group + "Hits"] = hits.Length;
            summary[group + "Misses"] = trials - hits.Length - noResponses;
            summary[group + "NoResponses"] = noResponses;
            summary[group + "HitAccuracy"] = GeneralMath.Accuracy(hits.Length, trials);
            summary[group + "HitAverageReactionTime"] = GeneralMath.SafeAverage(hits.Select(hit => hit.ReactionTime));
        }
    }

    private sealed record Outcome(Trial Trial, bool IsSwitch, bool IsHit, bool IsNoResponse, double ReactionTime);
}
