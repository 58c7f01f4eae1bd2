using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Parameters;

namespace Halvard.Tovra.RizUruReze;

/// <summary>The settings of the game in which the answer goes by shape or by color.</summary>
[PropertyChoiceTitle("Halvard: Riz uru Reze Task", "RizUruRezeTask")]
[PropertyChoiceInfo("The Riz uru Reze Task")]
public sealed class RizUruRezeStageInfo : GeneralBatteryStageInfo, IGameStageInfo, IVerifiedGroup
{
    [BoolDisplay("Enable Practice", initial: true)]
    public bool EnablePractice { get; set; }

    /// <summary>Trials in which the rule may change.</summary>
    [IntFieldDisplay("Number of Trials", initial: 40, minimum: 1)]
    public int NumberOfTrials { get; set; }

    /// <summary>How long the rule is shown before the picture.</summary>
    [IntFieldDisplay("Hint Interval", initial: 1000, minimum: 0, postfix: "ms")]
    public int HintIntervalMs { get; set; }

    /// <summary>Stored, and of no effect: the rule changes in half of the trials.</summary>
    [DoubleFieldDisplay("Switch Ratio", initial: 0.333333, minimum: 0, postfix: "(no effect: always half)")]
    public double SwitchRatio { get; set; }

    [IntFieldDisplay("Number of color only trials", initial: 0, minimum: 0)]
    public int NumberOfColorOnlyTrials { get; set; }

    [IntFieldDisplay("Number of shape only trials", initial: 0, minimum: 0)]
    public int NumberOfShapeOnlyTrials { get; set; }

    public override string DisplayStageTypeText => "Riz uru Reze Task";

    string? IGameStageInfo.Unused => nameof(SwitchRatio);

    public JsonObject Describe() => new()
    {
        ["trialCount"] = NumberOfTrials,
        ["hintInterval"] = HintIntervalMs,
        ["switchRatio"] = (float)SwitchRatio,
        ["OnlyColorTrials"] = NumberOfColorOnlyTrials,
        ["OnlyShapeTrials"] = NumberOfShapeOnlyTrials,
        ["shapes"] = new JsonArray("moon-glyph", "sun-glyph"),
    };

    public string? FindFault() => TrialOrder.Exists(numbers => RuleOrder.Find(this, numbers), RuleOrder.Seeds)
        ? null
        : $"No order of trials keeps to the rules when \"Number of Trials\" is {NumberOfTrials}.";
}
