/*
 * Holds the settings of the rule-switching game and checks that an order of trials exists for
 * them. RuleOrder reads the three trial numbers and the game reads the hint interval, while
 * Describe gives them by name as JSON.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Parameters;

namespace Halvard.Tovra.RizUruReze;

/// <summary>The settings of the game in which the answer goes by shape or by color.</summary>
[PropertyChoiceTitle("Halvard: Riz uru Reze Task", "RizUruRezeTask")]
[PropertyChoiceInfo("The Riz uru Reze Task", Plainly = "participants sort pictures by shape or by colour, and the rule keeps changing.")]
[FoundBy("attention, task switching, switch cost, set shifting, cognitive flexibility, executive functions, shape, colour, reaction time")]
public sealed class RizUruRezeStageInfo : GeneralBatteryStageInfo, IGameStageInfo, IPlansTrials
{
    [BoolDisplay("Enable Practice", initial: true)]
    [FieldInfo("Begins with a practice.")]
    public bool EnablePractice { get; set; }

    /// <summary>
    /// Counts only the trials in which the rule changes; those with one rule come on top.
    /// </summary>
    [RunsWith(atMost: Doable.Trials / 5)]
    [IntFieldDisplay("Number of Trials", initial: 40, minimum: 1)]
    [FieldInfo("How often people sort a picture by its shape or by its colour, while the rule changes. Usually 40.")]
    public int NumberOfTrials { get; set; }

    /// <summary>
    /// At 0 the game asks for no waiting time between rule and picture.
    /// </summary>
    [RunsWith(atMost: Doable.Milliseconds / 60)]
    [IntFieldDisplay("Hint Interval", initial: 1000, minimum: 0, postfix: "ms")]
    [FieldInfo("How long the rule shows before the picture. Usually 1000 ms.")]
    public int HintIntervalMs { get; set; }

    /// <summary>
    /// RuleOrder does not read this. It splits the trials evenly instead: 41 mixed ones alone make
    /// 21 stays and 20 switches.
    /// </summary>
    [DoubleFieldDisplay("Switch Ratio", initial: 0.333333, minimum: 0)]
    [NoEffect("the rule changes in half of the trials.")]
    public double SwitchRatio { get; set; }

    /// <summary>
    /// These come first of all, then those by shape alone, then the mixed ones.
    /// </summary>
    [RunsWith(atMost: Doable.Trials / 5)]
    [IntFieldDisplay("Number of color only trials", initial: 0, minimum: 0)]
    [FieldInfo("How many trials come before that by colour alone. Usually 0.")]
    public int NumberOfColorOnlyTrials { get; set; }

    [RunsWith(atMost: Doable.Trials / 5)]
    [IntFieldDisplay("Number of shape only trials", initial: 0, minimum: 0)]
    [FieldInfo("How many trials come before that by shape alone. Usually 0.")]
    public int NumberOfShapeOnlyTrials { get; set; }

    public override string DisplayStageTypeText => "Riz uru Reze Task";

    /// <summary>
    /// Taken from the property with nameof, so it follows if that is renamed.
    /// </summary>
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

    /// <summary>
    /// Searches with the same seeds as PlayTrials, so settings that pass here lead to an order in
    /// the game as well.
    /// </summary>
    public override SettingsFault? FindFault() => TrialOrder.Exists(numbers => RuleOrder.Find(this, numbers), RuleOrder.Seeds)
        ? null
        : $"No order of trials keeps to the rules when \"Number of Trials\" is {NumberOfTrials}.";

    /// <summary>
    /// The first number is widened to long before adding, so large settings cannot overflow the
    /// sum. With 40 mixed, 10 color and 5 shape trials it is 55.
    /// </summary>
    public long CountTrials() => (long)NumberOfTrials + NumberOfColorOnlyTrials + NumberOfShapeOnlyTrials;
}
