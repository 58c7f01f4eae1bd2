/*
 * Holds what an experimenter sets for the press-or-hold-back game, and checks it before play.
 * TargetFrequency decides through HasRareTargets which title RirGame takes and which kind
 * TargetOrder spreads out. FindFault tries the same search for an order that the game runs later.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Parameters;

namespace Halvard.Tovra.Rir;

/// <summary>The settings of the game in which one symbol is to be pressed for, and the other not.</summary>
[PropertyChoiceTitle("Halvard: RIR Task", "UFOTask")]
[PropertyChoiceInfo("The RIR Task", Plainly = "participants press for one kind of symbol, and hold back for the other.")]
[FoundBy("sustained attention, vigilance, continuous performance, response inhibition, go/no-go, impulse control, impulsivity, reaction time")]
public sealed class UFOStageInfo : GeneralBatteryStageInfo, IGameStageInfo, IPlansTrials
{
    [BoolDisplay("Enable Practice", initial: true)]
    [FieldInfo("Begins with a practice that is as long as the game. Who fails it gets up to two more.")]
    public bool EnablePractice { get; set; }

    [RunsWith(atMost: Doable.Trials / 5)]
    [IntFieldDisplay("Number of Trials", initial: 40, minimum: 1)]
    [FieldInfo("How many symbols come. People press for one kind, and hold back for the other. Usually 40.")]
    public int NumberOfTrials { get; set; }

    [RunsWith(atLeast: 1000 * Doable.Glimpse, atMost: Doable.Milliseconds / 60)]
    [IntFieldDisplay("No Go Practice Response Window Interval", initial: 2100, minimum: 0, postfix: "ms")]
    [FieldInfo("How long the practice waits when nobody should press. Usually 2100 ms.")]
    public int NoGoPracticeResponseWindowIntervalMs { get; set; }

    /// <summary>
    /// Exactly 0.5 still counts as frequent. No maximum is declared, but too high a share is caught
    /// by FindFault: 1.1 of 40 trials would make 44 targets and leave -4 others, for which
    /// TargetOrder finds no order.
    /// </summary>
    [DoubleFieldDisplay("Target Frequency", initial: 0.75, minimum: 0)]
    [FieldInfo("About the share of symbols to press for. Usually 0.75, which trains a habit to resist. Below 0.5 they are rare: 0.1 asks people to stay alert.")]
    public double TargetFrequency { get; set; }

    /// <summary>Whether the game is about sustained attention. Else it is about holding back.</summary>
    internal bool HasRareTargets => TargetFrequency < 0.5;

    public override string DisplayStageTypeText => "RIR Task";

    public JsonObject Describe() => new()
    {
        ["trialCount"] = NumberOfTrials,
        ["noGoPracticeResponseWindowInterval"] = NoGoPracticeResponseWindowIntervalMs,
        ["targetFrequency"] = (float)TargetFrequency,
    };

    /// <summary>
    /// Rare targets must give each block of ten at least one. With 40 trials, 0.1 makes 4 targets
    /// for 4 blocks and passes that test; 0.05 makes 2, a quota of 0, and is reported as a fault.
    /// </summary>
    public override SettingsFault? FindFault() => TrialOrder.Exists(numbers => TargetOrder.Find(this, numbers), TrialOrder.AnySeed)
        ? null
        : $"No order of {NumberOfTrials} trials keeps to the rules when \"Target Frequency\" is {TargetFrequency}.";

    /// <summary>
    /// Counts the game's own trials only, without those of any practice.
    /// </summary>
    public long CountTrials() => NumberOfTrials;
}
