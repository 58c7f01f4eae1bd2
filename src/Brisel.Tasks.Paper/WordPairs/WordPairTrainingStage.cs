/*
 * Holds the settings of the word pair stage: two texts for the participant, two times in whole
 * milliseconds and the name of a pair order. Beyond that it only offers the names of the orders to
 * the dropdown and declares which module type the stage needs.
 */
using Brisel.Stimuli;
using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

[PropertyChoiceTitle("ACT: Word Pair Training", "ACTWordPairTraining")]
[PropertyChoiceInfo("Train word pairs in a specific order.")]
[FoundBy("verbal learning, paired associates, associative memory")]
[StringFieldDisplay("StageLabel", "Stage Label", "Word Pair Training")]
public sealed class WordListWordPairStageInfo : PaperStageInfo
{
    public override string DisplayStageTypeText => "ACT Word Pair Training";

    [StringFieldDisplay("Title Text", "Word Pairs")]
    [FieldInfo(Explained.Title)]
    public string TitleText { get; set; } = "";

    [StringFieldDisplay("Playback Text", "Listen to Word Pairs")]
    [FieldInfo("What people read while they listen.")]
    public string PlaybackText { get; set; } = "";

    [RunsWith(atMost: Doable.Milliseconds)]
    [IntFieldDisplay("Time Between Words", initial: 1000, postfix: "ms")]
    [FieldInfo("From the beginning of the first word of a pair to that of the second. Usually 1000 ms.")]
    public int TimeBetweenWordsMS { get; set; }

    [RunsWith(atMost: Doable.Milliseconds)]
    [IntFieldDisplay("Time Between Pairs", initial: 2000, postfix: "ms")]
    [FieldInfo("The pause after each pair. Usually 2000 ms.")]
    public int TimeBetweenPairsMS { get; set; }

    /// <summary>
    /// The choice is kept as a name, not as a position, so a set renamed in ACTLibrary no longer
    /// matches stages stored under the old name.
    /// </summary>
    [StringDropdownDisplay("Word Pair Order", "Set 1", retainMissingValues: true, nameof(GetWordPairOrders))]
    [FieldInfo("Which pairs, in which order. Each set has the same pairs in another order.")]
    public string WordPairOrder { get; set; } = "";

    /// <summary>
    /// Copies the names into a new list on each call, so a caller may change its list without
    /// touching the library's.
    /// </summary>
    public static List<string> GetWordPairOrders() => [.. ACTLibrary.WordPairOrderNames];

    /// <summary>
    /// Only adds to the caller's set, so types already gathered there stay, and adding ACT twice
    /// changes nothing.
    /// </summary>
    public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes) => moduleTypes.Add(ModuleType.ACT);
}
