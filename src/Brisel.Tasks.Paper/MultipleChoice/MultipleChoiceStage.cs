/*
 * Holds the settings of the synonym test, which MultipleChoicePanel reads when it shows its texts,
 * fetches the words and judges a choice.
 */
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

[PropertyChoiceTitle("ACT: Multiple Choice Words", "MultipleChoiceWords")]
[PropertyChoiceInfo("Show words with four answer choices. (Shipley)")]
[FoundBy("language, vocabulary, synonyms, verbal intelligence")]
public sealed class WordListMultipleChoiceStageInfo : PaperStageInfo
{
    public override string DisplayStageTypeText => "Multiple Choice Words";

    /// <summary>
    /// The panel looks up this help line by the property's name and passes it on with the
    /// instructions.
    /// </summary>
    [HelpLine("Which word means the same?")]
    [StringFieldDisplay("Title Text", "Choose One")]
    [FieldInfo(Explained.Title)]
    public string TitleText { get; set; } = "";

    [StringFieldDisplay("Instructions", "")]
    [FieldInfo("Stands beside the sheet.")]
    public string InstructionsText { get; set; } = "";

    [StringFieldDisplay("Json URL", "/Brisel/Images/ShipleyWords.json")]
    [FieldInfo("The file with the words, on the study's server. " + WebFiles.FetchedOnce)]
    public string WordsJsonURL { get; set; } = "";

    /// <summary>
    /// When on, a wrong choice is logged at once, and going on is offered only after a right one.
    /// </summary>
    [BoolDisplay("Practice Mode", initial: false)]
    [FieldInfo("People learn when they are wrong, and then find the right answer.")]
    public bool Practice { get; set; }

    public override IEnumerable<string> DirectDownloadURLs() => [WordsJsonURL];
}
