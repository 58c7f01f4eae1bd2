using System.Text.RegularExpressions;
using Brisel.Shell;
using Quarl.Data;
using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

[PropertyChoiceTitle("ACT: Word List Recognition", "WordListRecognition")]
[PropertyChoiceInfo("Show words to the user and ask if they were in the original set of words.")]
[FoundBy("verbal learning, episodic memory, recognition memory, old/new")]
public sealed class WordListRecognitionStageInfo : PaperStageInfo, IAsksForWords
{
    private const string FirstOrder = "Standard";

    public override string DisplayStageTypeText => "Word List Recognition";

    [StringDropdownDisplay("Word Order", FirstOrder, retainMissingValues: true, nameof(GetWordOrderStrings))]
    [FieldInfo("Which words, in which order. \"Custom\" takes those that you write below.")]
    public string WordOrder { get; set; } = "";

    [PropertyGroupList("Words")]
    [AppendAddition(typeof(RecognitionCorrectWordElement), typeof(RecognitionIncorrectWordElement))]
    [PropertyGroupInfo("Your own words, for the order \"Custom\".")]
    public List<RecognitionWordElement> Words { get; set; } = [];

    private bool IsCustom => SerializationManager.Parse<RecognitionWordOrderType>(WordOrder) == RecognitionWordOrderType.Custom;

    public static List<string> GetWordOrderStrings() => WordListPicker.GetRecognitionWordOrderList();

    public override SettingsFault? FindFault() =>
        WordListPicker.FindFault(WordOrder, GetWordOrderStrings()) ?? (GetWords().Any() ? null : Unseen(WordListPicker.NoWords));

    /// <summary>Words of one's own may have been learned in any other way.</summary>
    public string? FindUnlearned(IReadOnlyCollection<string> learned) =>
        IsCustom || GetWords().Any(word => learned.Any(text => Regex.IsMatch(text, $@"\b{word}\b", RegexOptions.IgnoreCase))) ? null
            : "Nobody has learned the words that are asked for here: others were shown before. Choose the \"Word Order\" \"Custom\", and add "
                + "each of those as a \"Correct Word\", and some new ones as an \"Incorrect Word\".";

    internal IEnumerable<string> GetWords() => IsCustom
        ? Words.Select(element => element.Word)
        : WordListPicker.GetRecognitionWordList(SerializationManager.Parse<RecognitionWordOrderType>(WordOrder));

    /// <summary>Whether a word was among those to be learned.</summary>
    internal bool IsKnown(string word) => IsCustom
        ? Words.Find(element => element.Word == word) is { IsCorrect: true }
        : WordListPicker.IsFixedWord(word);

    public abstract class RecognitionWordElement : CommonPropertyGroup, IVerifiedGroup
    {
        [PropertyGroupItemTitle("ItemTitle")]
        [FieldInfo("The word that participants read.")]
        public string Word { get; set; } = "";

        public abstract bool IsCorrect { get; }

        public SettingsFault? FindFault() => WordListPicker.FindBlank(Word, (GetParent() as WordListRecognitionStageInfo)?.WordOrder);
    }
}

/// <summary>A word that was learned.</summary>
[PropertyGroupTitle("Correct Word Element")]
[PropertyChoiceTitle("Correct Word")]
[PropertyChoiceInfo("A word that was in the list.")]
public sealed class RecognitionCorrectWordElement : WordListRecognitionStageInfo.RecognitionWordElement
{
    public override bool IsCorrect => true;
}

/// <summary>A word that wasn't.</summary>
[PropertyGroupTitle("Incorrect Word Element")]
[PropertyChoiceTitle("Incorrect Word")]
[PropertyChoiceInfo("A word that was not in the list.")]
public sealed class RecognitionIncorrectWordElement : WordListRecognitionStageInfo.RecognitionWordElement
{
    public override bool IsCorrect => false;
}
