/*
 * Describes a timed pause: its length, its text, and whether it ends by itself or can be skipped.
 * The class holds only settings and the wording of the duration, which becomes part of the stage's
 * name.
 */
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>A pause with a clock that runs down.</summary>
[PropertyChoiceTitle("Break")]
[PropertyChoiceInfo("Participants rest for a while. A clock shows how long.")]
[FoundBy("pause")]
[StringFieldDisplay("StageLabel", "Stage Label", "Break")]
public sealed class BreakStageInfo : GeneralBatteryStageInfo
{
    internal const string DefaultText = "Take a break";

    public override string DisplayStageTypeText => "Break";

    /// <summary>
    /// Includes the duration, and DisplayName repeats it, so a change of BreakDuration also changes
    /// the name of the stage.
    /// </summary>
    public override string DisplayText => $"{StageLabel} ({GetBreakDurationString()})";

    public override string DisplayName => DisplayText;

    [RunsWith(atMost: 24 * Doable.Seconds)]
    [IntFieldDisplay("Duration", "Break Duration", initial: 60, minimum: 0, postfix: "s")]
    [FieldInfo("How long the break is. Usually 60 s.")]
    public int BreakDuration { get; set; }

    [MultiLineStringFieldDisplay("Break Text", DefaultText)]
    [FieldInfo("What participants read meanwhile.")]
    public string BreakText { get; set; } = "";

    [BoolDisplay("AutoEnd", "Automatically End at Timeout", initial: true)]
    [FieldInfo("On: the battery goes on when time is up. Off: participants press a button then.")]
    public bool AutomaticallyEndBreak { get; set; }

    [BoolDisplay("AllowSkip", "Allow Skipping", initial: false)]
    [FieldInfo("Participants can go on before time is up.")]
    public bool AllowSkipBreak { get; set; }

    /// <summary>Whether the break takes the place of something that went wrong, and its text says what.</summary>
    public bool TellsOfError { get; init; }

    /// <summary>
    /// Splits the seconds into whole minutes and a rest, and the first arm that fits wins: 45 gives
    /// "45 seconds", 120 gives "2 minutes", 150 gives "2 minutes 30 seconds". For 0 both of the
    /// first two arms would fit; their order makes it "0 seconds".
    /// </summary>
    public string GetBreakDurationString() => (BreakDuration / 60, BreakDuration % 60) switch
    {
        (0, var seconds) => $"{seconds} seconds",
        (var minutes, 0) => $"{minutes} minutes",
        var (minutes, seconds) => $"{minutes} minutes {seconds} seconds",
    };
}
