using Brisel.Shell;
using Quarl.Data;
using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

[PropertyChoiceTitle("ACT: Word List Show Words", "WordListShowWords")]
[PropertyChoiceInfo("Show the word list to the user, one word at a time.")]
[FoundBy("verbal learning, episodic memory, encoding")]
public sealed class WordListShowWordsStageInfo : PaperStageInfo, ITeachesWords
{
    private const string FirstOrder = "Trial 1";

    public override string DisplayStageTypeText => "Word List Show Words";

    [StringDropdownDisplay("Word Order", FirstOrder, retainMissingValues: true, nameof(GetWordOrderStrings))]
    [FieldInfo("Which words, in which order. \"Custom\" takes those that you write below.")]
    public string WordOrder { get; set; } = "";

    [RunsWith(atMost: Doable.Milliseconds)]
    [IntFieldDisplay("Word Show Time", initial: 2000, minimum: 0, postfix: "ms")]
    [FieldInfo("How long each word stays. Without \"Auto Progress\" people can ask for the next word after this time. Usually 2000 ms.")]
    public int WordShowTime { get; set; }

    [RunsWith(atMost: Doable.Milliseconds)]
    [IntFieldDisplay("Word Blank Time", initial: 1000, minimum: 0, postfix: "ms")]
    [FieldInfo("The pause between two words. Usually 1000 ms.")]
    public int WordBlankTime { get; set; }

    [BoolDisplay("Auto Progress", initial: false)]
    [FieldInfo("On: the next word comes by itself. Off: people ask for it.")]
    public bool AutoProgress { get; set; }

    [PropertyGroupList("Words")]
    [AppendAddition(typeof(ShowWordsWordElement))]
    [PropertyGroupInfo("Your own words, for the order \"Custom\".")]
    public List<ShowWordsWordElement> Words { get; set; } = [];

    public static List<string> GetWordOrderStrings() => WordListPicker.GetWordOrderList();

    public override SettingsFault? FindFault() =>
        WordListPicker.FindFault(WordOrder, GetWordOrderStrings())
        ?? (!GetWords().Any() ? Unseen(WordListPicker.NoWords)
            : AutoProgress && WordShowTime == 0 ? "Nobody could read the words: with \"Auto Progress\", \"Word Show Time\" must be at least 1 ms."
            : null);

    public IEnumerable<string> TaughtWords => GetWordOrderStrings().Contains(WordOrder) ? GetWords() : [];

    internal IEnumerable<string> GetWords() => SerializationManager.Parse<WordOrderType>(WordOrder) is var order and not WordOrderType.Custom
        ? WordListPicker.GetWordList(order)
        : Words.Select(element => element.Word);
}

[PropertyGroupTitle("Word Element")]
[PropertyChoiceTitle("Word")]
public sealed class ShowWordsWordElement : CommonPropertyGroup, IVerifiedGroup
{
    [PropertyGroupItemTitle("ItemTitle")]
    [FieldInfo("The word that participants read.")]
    public string Word { get; set; } = "";

    public SettingsFault? FindFault() => WordListPicker.FindBlank(Word, (GetParent() as WordListShowWordsStageInfo)?.WordOrder);
}
