using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

[PropertyChoiceTitle("ACT: Multiple Choice Words", "MultipleChoiceWords")]
[PropertyChoiceInfo("Show words with four answer choices. (Shipley)")]
public sealed class WordListMultipleChoiceStageInfo : PaperStageInfo
{
    public override string DisplayStageTypeText => "Multiple Choice Words";

    [HelpLine("Which word means the same?")]
    [StringFieldDisplay("Title Text", "Choose One")]
    public string TitleText { get; set; } = "";

    [StringFieldDisplay("Instructions", "")]
    public string InstructionsText { get; set; } = "";

    /// <summary>The address of a file with the words: see <see cref="VocabularyItem"/>.</summary>
    [StringFieldDisplay("Json URL", "/Brisel/Images/ShipleyWords.json")]
    public string WordsJsonURL { get; set; } = "";

    /// <summary>Whether the participant learns of wrong answers, and must find the right one.</summary>
    [BoolDisplay("Practice Mode", initial: false)]
    public bool Practice { get; set; }

    public override IEnumerable<string> DirectDownloadURLs() => [WordsJsonURL];
}
