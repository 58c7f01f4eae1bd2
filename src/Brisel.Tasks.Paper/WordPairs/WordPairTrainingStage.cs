using Brisel.Stimuli;
using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

[PropertyChoiceTitle("ACT: Word Pair Training", "ACTWordPairTraining")]
[PropertyChoiceInfo("Train word pairs in a specific order.")]
[StringFieldDisplay("StageLabel", "Stage Label", "Word Pair Training")]
public sealed class WordListWordPairStageInfo : PaperStageInfo
{
    public override string DisplayStageTypeText => "ACT Word Pair Training";

    [StringFieldDisplay("Title Text", "Word Pairs")]
    public string TitleText { get; set; } = "";

    [StringFieldDisplay("Playback Text", "Listen to Word Pairs")]
    public string PlaybackText { get; set; } = "";

    /// <summary>From the beginning of the first word to that of the second.</summary>
    [IntFieldDisplay("Time Between Words", initial: 1000, postfix: "ms")]
    public int TimeBetweenWordsMS { get; set; }

    /// <summary>From the end of a pair to the beginning of the next.</summary>
    [IntFieldDisplay("Time Between Pairs", initial: 2000, postfix: "ms")]
    public int TimeBetweenPairsMS { get; set; }

    [StringDropdownDisplay("Word Pair Order", "Set 1", retainMissingValues: true, nameof(GetWordPairOrders))]
    public string WordPairOrder { get; set; } = "";

    public static List<string> GetWordPairOrders() => [.. ACTLibrary.WordPairOrderNames];

    public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes) => moduleTypes.Add(ModuleType.ACT);
}
