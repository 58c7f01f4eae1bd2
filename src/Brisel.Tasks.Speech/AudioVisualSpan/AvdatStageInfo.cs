/*
 * Holds what can be set for the span and checks that it can be run. FindFault compares the
 * settings that depend on each other, which the ranges of single fields can't do; AvdatPanel then
 * reads lengths and times, and asks GetTimeLimit for each answer.
 */
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Parameters;

namespace Brisel.Tasks.Speech;

/// <summary>The settings of the audio-visual span.</summary>
[PropertyChoiceTitle("Varnel: Audio-visual span", "Avdat")]
[PropertyChoiceInfo("Participants hear digits, see letters, or both at once, and type them from memory.")]
[FoundBy("digit span, short-term memory, working memory, divided attention, dual task, multisensory")]
[StringFieldDisplay("StageLabel", "Stage Label", "Audio-visual span")]
public sealed class AvdatStageInfo : GeneralBatteryStageInfo
{
    public override string DisplayStageTypeText => "Audio-visual span";

    [AppendSelection(typeof(AvdatSingleModalityType), typeof(AvdatDualModalityType))]
    public IAvdatModalityType AvdatModalityType { get; set; } = null!;

    [EnumDropdownDisplay("SentenceLanguage", "Language", AVDATLanguage.English, nameof(GetAvdatLanguages))]
    [FieldInfo("In which language the digits are said.")]
    public AVDATLanguage AvdatLanguage { get; set; }

    /// <summary>
    /// Has no upper limit of its own; FindFault holds it to the maximum length.
    /// </summary>
    [IntFieldDisplay("Starting Length", 3, 1)]
    [FieldInfo("How many digits or letters the first sequences have. Usually 3.")]
    public int StartingLength { get; set; }

    [IntFieldDisplay("Minimum Length", 5, 1, 9)]
    [FieldInfo("Everybody gets sequences up to this length, however many mistakes they make. Usually 5.")]
    public int MinimumLength { get; set; }

    /// <summary>
    /// 9 is the number of keys of each sort, from which AvdatPanel.Draw takes a sequence without
    /// repeats.
    /// </summary>
    [IntFieldDisplay("Maximum Length", 7, 1, 9)]
    [FieldInfo("How many digits or letters the longest sequences have. Usually 7.")]
    public int MaximumLength { get; set; }

    /// <summary>
    /// Digits are bound to it too: show and blank time together are the slot into which each is
    /// fitted, and a longer recording is faded out.
    /// </summary>
    [RunsWith(atLeast: 1000 * Doable.Glimpse, atMost: Doable.Milliseconds)]
    [IntFieldDisplay("Item Show Time", 500, 0, postfix: "ms")]
    [FieldInfo("How long each letter is seen. Usually 500 ms.")]
    public int ItemShowTimeMS { get; set; }

    [RunsWith(atMost: Doable.Milliseconds)]
    [IntFieldDisplay("Item Blank Time", 500, 0, postfix: "ms")]
    [FieldInfo("The pause after each letter. Digits are heard at the same pace. Usually 500 ms.")]
    public int ItemBlankTimeMS { get; set; }

    [DoubleFieldDisplay("Time Limit per Trial", 5, 0, postfix: "s")]
    [FieldInfo("How long there is to type an answer. Usually 5 s.")]
    public double TimeLimitPerTrial { get; set; }

    /// <summary>
    /// With 5 and 0.75 there are 7.25 s for three characters and 10.25 s for seven.
    /// </summary>
    [DoubleFieldDisplay("Additional Time per Letter", 0.75, 0, postfix: "s")]
    [FieldInfo("So much more for each digit or letter. Usually 0.75 s.")]
    public double AdditionalTimePerLetter { get; set; }

    /// <summary>
    /// Gives the first fault found, or null. The time is tested at the starting length, the
    /// shortest: the addition per letter has a minimum of 0, so longer sequences get no less.
    /// </summary>
    public override SettingsFault? FindFault() =>
        MaximumLength < StartingLength ? $"The maximum length, {MaximumLength}, is less than the starting length, {StartingLength}."
        : MaximumLength < MinimumLength ? $"The maximum length, {MaximumLength}, is less than the minimum length, {MinimumLength}."
        : AvdatModalityType is { TotalTrialsPerLength: 0 } ? "There are no trials."
        : GetTimeLimit(StartingLength) >= Doable.Reaction ? null
        : new SettingsFault("There is no time to type an answer. Raise \"Time Limit per Trial\" or \"Additional Time per Letter\".")
        {
            Field = GetType().GetProperty(nameof(TimeLimitPerTrial)),
        };

    /// <summary>How long there is to type so many digits or letters, in seconds.</summary>
    internal double GetTimeLimit(int length) => TimeLimitPerTrial + AdditionalTimePerLetter * length;

    /// <summary>
    /// Both languages are named, whichever one is chosen.
    /// </summary>
    public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes) => moduleTypes.UnionWith([ModuleType.AVDAT_EN, ModuleType.AVDAT_SP]);

    /// <summary>
    /// A language must be listed here to be offered in the dropdown.
    /// </summary>
    public static List<ValueNamePair> GetAvdatLanguages() => [new(AVDATLanguage.English, "English"), new(AVDATLanguage.Spanish, "Spanish")];
}
