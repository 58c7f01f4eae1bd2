/*
 * Holds two settings that the panel doesn't read; it only passes the object to its log, which
 * serializes it. The attributes refer to the lists of choices by method name, and nameof keeps the
 * two in step when a method is renamed.
 */
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

/// <summary>The settings of the serial addition. Each offers one choice only, and does nothing; stored batteries keep them.</summary>
[PropertyChoiceTitle("PASAT Plus Task", "PasatPlusTask")]
[PropertyChoiceInfo("Numbers come one after another. Participants always add the last two.")]
[FoundBy("attention, working memory, serial addition, mental arithmetic, sums")]
public sealed class PasatPlusStageInfo : GeneralBatteryStageInfo
{
    [EnumDropdownDisplay("Cue Type", PasatPlusPanel.CueType.Single, nameof(GetCueType))]
    [NoEffect("there is only one choice.")]
    public PasatPlusPanel.CueType CueType { get; set; }

    [EnumDropdownDisplay("Response Type", PasatPlusPanel.ResponseType.MultipleChoice, nameof(GetResponseType))]
    [NoEffect("there is only one choice.")]
    public PasatPlusPanel.ResponseType ResponseType { get; set; }

    /// <summary>
    /// The only value offered is also the one that the attribute names; Divided is left out.
    /// </summary>
    public static List<ValueNamePair> GetCueType() => [new(PasatPlusPanel.CueType.Single, "Single")];

    public static List<ValueNamePair> GetResponseType() => [new(PasatPlusPanel.ResponseType.MultipleChoice, "MultipleChoice")];
}
