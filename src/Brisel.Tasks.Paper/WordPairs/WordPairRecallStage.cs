/*
 * Describes the stage in which participants hear the first word of a pair and say the second. It
 * holds the texts, the order of the pairs, the times, and what happens between two pairs. The
 * times are whole milliseconds, which the panel divides by 1000.0 when it needs seconds. The
 * behaviour between pairs is a choice of two types, and only the one with a button has a setting
 * of its own.
 */
using Brisel.Stimuli;
using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

[PropertyChoiceTitle("ACT: Word Pair Recall", "ACTWordPairRecall")]
[PropertyChoiceInfo("Recall word pairs in a specific order.")]
[FoundBy("verbal learning, paired associates, associative memory, cued recall")]
[StringFieldDisplay("StageLabel", "Stage Label", "Word Pair Recall")]
public sealed class WordListWordPairRecallStageInfo : PaperStageInfo
{
    public override string DisplayStageTypeText => "ACT Word Pair Recall";

    [StringFieldDisplay("Title Text", "Word Pairs")]
    [FieldInfo(Explained.Title)]
    public string TitleText { get; set; } = "";

    [StringFieldDisplay("Playback Text", "Listen to the word")]
    [FieldInfo("What people read while they listen.")]
    public string PlaybackText { get; set; } = "";

    [StringFieldDisplay("Recording Text", "Say the word")]
    [FieldInfo("What people read while they speak.")]
    public string RecordingText { get; set; } = "";

    /// <summary>
    /// Names an order in ACTLibrary, from which the panel gets the pairs; the choices come from
    /// GetWordPairOrders.
    /// </summary>
    [StringDropdownDisplay("Word Pair Order", "Set 1", retainMissingValues: true, nameof(GetWordPairOrders))]
    [FieldInfo("In which order the first words of the pairs come.")]
    public string WordPairOrder { get; set; } = "";

    /// <summary>
    /// Becomes real silence in front of the word, in the same stream. At 0 the word starts at once,
    /// though the recording is still started before it.
    /// </summary>
    [RunsWith(atMost: Doable.Milliseconds)]
    [IntFieldDisplay("Playback Silence Time", initial: 500, minimum: 0, postfix: "ms")]
    [FieldInfo("The recording begins so long before the word. Usually 500 ms.")]
    public int PlaybackSilenceTime { get; set; }

    /// <summary>
    /// Runs from the end of the word, so neither the silence nor the word itself uses it up.
    /// </summary>
    [RunsWith(atMost: Doable.Milliseconds)]
    [IntFieldDisplay("Record Time", initial: 5000, minimum: 0, postfix: "ms")]
    [FieldInfo("How long people have to say the second word. With a button to go on, it is the least. Usually 5000 ms.")]
    public int RecordTime { get; set; }

    /// <summary>
    /// The panel tests this only for the type with the button, so anything else, null included,
    /// goes on without one.
    /// </summary>
    [AppendSelection(typeof(BetweenPairsBehaviorImmediate), typeof(BetweenPairsBehaviorContinueButton))]
    public IBetweenPairsBehavior BetweenPairsBehavior { get; set; } = null!;

    public static List<string> GetWordPairOrders() => [.. ACTLibrary.WordPairOrderNames];

    public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes) => moduleTypes.Add(ModuleType.ACT);
}

/// <summary>
/// Has no members: the type chosen is itself the answer. A further behaviour would act like the
/// immediate one until the panel tests for it.
/// </summary>
[PropertyGroupTitle("Between Pairs Behavior", "BetweenPairsBehavior")]
[PropertyGroupInfo("The behavior between word pairs.")]
public interface IBetweenPairsBehavior : IPropertyGroup;

[PropertyChoiceTitle("Immediate", "BetweenPairsBehaviorImmediate")]
[PropertyChoiceInfo("The next pair follows at once.")]
public sealed class BetweenPairsBehaviorImmediate : CommonPropertyGroup, IBetweenPairsBehavior;

[PropertyChoiceTitle("Continue Button", "BetweenPairsBehaviorContinueButton")]
[PropertyChoiceInfo("Participants press a button to go on.")]
public sealed class BetweenPairsBehaviorContinueButton : CommonPropertyGroup, IBetweenPairsBehavior
{
    /// <summary>
    /// Starts once the answer has been kept, and puts off the next pair, or the end of the stage
    /// after the last one.
    /// </summary>
    [RunsWith(atMost: Doable.Milliseconds)]
    [IntFieldDisplay("Post Continue Wait Time", initial: 1000, minimum: 0, postfix: "ms")]
    [FieldInfo("The pause after the button was pressed. Usually 1000 ms.")]
    public int PostContinueWaitTime { get; set; }
}
