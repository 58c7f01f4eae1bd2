using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Parameters;

namespace Halvard.Tovra.RaradovoDedaz;

/// <summary>The settings of the game in which one hand taps and the other traces.</summary>
[PropertyChoiceTitle("Halvard: Raradovo Dedaz Task", "RaradovoDedazTask")]
[PropertyChoiceInfo("The Raradovo Dedaz Task")]
public sealed class RaradovoDedazStageInfo : GeneralBatteryStageInfo, IGameStageInfo, IVerifiedGroup
{
    [BoolDisplay("Enable Practice", initial: true)]
    public bool EnablePractice { get; set; }

    /// <summary>Figures to trace while there is nothing to tap for. Like the other two numbers, 0 leaves that part out.</summary>
    [IntFieldDisplay("Trace Trial Count", initial: 16, minimum: 0)]
    public int TraceTrialCount { get; set; }

    /// <summary>Trials in which there is only to tap.</summary>
    [IntFieldDisplay("Tap Trial Count", initial: 40, minimum: 0)]
    public int TapTrialCount { get; set; }

    /// <summary>Trials in which the other hand traces.</summary>
    [IntFieldDisplay("Tap + Trace Trial Count", initial: 40, minimum: 0)]
    public int TntTrialCount { get; set; }

    /// <summary>In practice, how long a picture is waited out that must not be tapped for.</summary>
    [IntFieldDisplay("Practice Response Time Interval", initial: 1500, minimum: 500, postfix: "ms")]
    public int NoGoPracticeResponseWindowIntervalMs { get; set; }

    /// <summary>The share of trials with the picture to tap for.</summary>
    [DoubleFieldDisplay("Percentage of target cues", initial: 0.5, minimum: 0, maximum: 1, postfix: "%")]
    public double PercentageOfTargetCues { get; set; }

    /// <summary>The share of trials with another picture of the same color.</summary>
    [DoubleFieldDisplay("Percentage of HCL cues", initial: 0.25, minimum: 0, maximum: 1, postfix: "%")]
    public double PercentageOfHclCues { get; set; }

    public override string DisplayStageTypeText => "Raradovo Dedaz Task";

    public JsonObject Describe() => new()
    {
        ["traceTrialCount"] = TraceTrialCount,
        ["tapTrialCount"] = TapTrialCount,
        ["tntTrialCount"] = TntTrialCount,
        ["noGoPracticeresponseWindowInterval"] = NoGoPracticeResponseWindowIntervalMs,
        ["percentageOfTargetCues"] = (float)PercentageOfTargetCues,
        ["percentageOfHclCues"] = (float)PercentageOfHclCues,
    };

    public JsonNode CreateDetails() => new JsonObject
    {
        [Part.Tap.Stage()] = new JsonObject { ["discrimination"] = new JsonArray() },
        [Part.TapAndTrace.Stage()] = new JsonObject { ["discrimination"] = new JsonArray(), ["trace"] = new JsonArray() },
        [Part.Trace.Stage()] = new JsonObject { ["trace"] = new JsonArray() },
    };

    public string? FindFault() =>
        new[] { TapTrialCount, TntTrialCount }.Any(count => !TrialOrder.Exists(numbers => CueOrder.Find(count, this, numbers), TrialOrder.AnySeed))
            ? $"No order of trials keeps to the rules when \"Percentage of target cues\" is {PercentageOfTargetCues}. Try something nearer to 0.5."
            : null;
}
