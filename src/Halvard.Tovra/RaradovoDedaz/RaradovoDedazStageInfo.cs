/*
 * Holds the settings of the game, checks that they can be played, and lays out the empty structure
 * for a session's details. The game reads the counts to decide which parts to play, and CueOrder
 * turns the two shares into whole numbers of pictures. FindFault tries the same search for an
 * order that the game makes before each tapping part, so a change to the rules in CueOrder also
 * changes which settings pass.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Parameters;

namespace Halvard.Tovra.RaradovoDedaz;

/// <summary>The settings of the game in which one hand taps and the other traces.</summary>
[PropertyChoiceTitle("Halvard: Raradovo Dedaz Task", "RaradovoDedazTask")]
[PropertyChoiceInfo("The Raradovo Dedaz Task", Plainly = "participants trace figures with one hand, and tap for pictures with the other.")]
[FoundBy("divided attention, dual task, multitasking, inhibition, both hands")]
public sealed class RaradovoDedazStageInfo : GeneralBatteryStageInfo, IGameStageInfo, IPlansTrials
{
    [BoolDisplay("Enable Practice", initial: true)]
    [FieldInfo("Begins with a practice.")]
    public bool EnablePractice { get; set; }

    [RunsWith(atMost: Doable.Trials / 5)]
    [IntFieldDisplay("Trace Trial Count", initial: 16, minimum: 0)]
    [FieldInfo("How many figures are traced with one hand alone. 0 leaves this part out. Usually 16.")]
    public int TraceTrialCount { get; set; }

    [RunsWith(atMost: Doable.Trials / 5)]
    [IntFieldDisplay("Tap Trial Count", initial: 40, minimum: 0)]
    [FieldInfo("How many pictures come while the other hand only taps. 0 leaves this part out. Usually 40.")]
    public int TapTrialCount { get; set; }

    [RunsWith(atMost: Doable.Trials / 5)]
    [IntFieldDisplay("Tap + Trace Trial Count", initial: 40, minimum: 0)]
    [FieldInfo("How many pictures come while both hands work: one taps, one traces. 0 leaves this part out. Usually 40.")]
    public int TntTrialCount { get; set; }

    /// <summary>
    /// Applies only in practice, and only to pictures that are not to be tapped for; the others use
    /// the response window.
    /// </summary>
    [RunsWith(atMost: Doable.Milliseconds / 60)]
    [IntFieldDisplay("Practice Response Time Interval", initial: 1500, minimum: 500, postfix: "ms")]
    [FieldInfo("How long the practice waits when nobody should tap. Usually 1500 ms.")]
    public int NoGoPracticeResponseWindowIntervalMs { get; set; }

    /// <summary>
    /// The number of targets is rounded up: 0.5 of 41 pictures gives 21.
    /// </summary>
    [DoubleFieldDisplay("Percentage of target cues", initial: 0.5, minimum: 0, maximum: 1, postfix: "%")]
    [FieldInfo("The share of pictures to tap for, from 0 to 1. Usually 0.5.")]
    public double PercentageOfTargetCues { get; set; }

    /// <summary>
    /// A share of all pictures, not of those the targets leave, but limited to what is left. With
    /// 40 pictures, 0.5 targets and 0.75 here, 30 are asked for and 20 are given, so no other color
    /// appears.
    /// </summary>
    [DoubleFieldDisplay("Percentage of HCL cues", initial: 0.25, minimum: 0, maximum: 1, postfix: "%")]
    [FieldInfo("The share of pictures that have the right colour, but must not be tapped for, from 0 to 1. Usually 0.25.")]
    public double PercentageOfHclCues { get; set; }

    public override string DisplayStageTypeText => "Raradovo Dedaz Task";

    /// <summary>
    /// The shares are narrowed to float, just as CueOrder does before it counts with them.
    /// </summary>
    public JsonObject Describe() => new()
    {
        ["traceTrialCount"] = TraceTrialCount,
        ["tapTrialCount"] = TapTrialCount,
        ["tntTrialCount"] = TntTrialCount,
        ["noGoPracticeresponseWindowInterval"] = NoGoPracticeResponseWindowIntervalMs,
        ["percentageOfTargetCues"] = (float)PercentageOfTargetCues,
        ["percentageOfHclCues"] = (float)PercentageOfHclCues,
    };

    /// <summary>
    /// The names must match the paths under which the game writes its records, such as
    /// discriminationOnlyStage/discrimination. Only the part with both hands has both lists.
    /// </summary>
    public JsonNode CreateDetails() => new JsonObject
    {
        [Part.Tap.Stage()] = new JsonObject { ["discrimination"] = new JsonArray() },
        [Part.TapAndTrace.Stage()] = new JsonObject { ["discrimination"] = new JsonArray(), ["trace"] = new JsonArray() },
        [Part.Trace.Stage()] = new JsonObject { ["trace"] = new JsonArray() },
    };

    /// <summary>
    /// With 40 pictures and a target share of 0.9, 36 targets face 4 others, which can't break them
    /// into runs of two, so no order exists. The share of HCL cues doesn't matter here, since the
    /// rule for runs takes all others together.
    /// </summary>
    public override SettingsFault? FindFault() =>
        new[] { TapTrialCount, TntTrialCount }.Any(count => !TrialOrder.Exists(numbers => CueOrder.Find(count, this, numbers), TrialOrder.AnySeed))
            ? $"No order of trials keeps to the rules when \"Percentage of target cues\" is {PercentageOfTargetCues}. Try something nearer to 0.5."
            : null;

    /// <summary>
    /// The first cast makes the whole sum a long, so large counts can't overflow an int.
    /// </summary>
    public long CountTrials() => (long)TraceTrialCount + TapTrialCount + TntTrialCount;
}
