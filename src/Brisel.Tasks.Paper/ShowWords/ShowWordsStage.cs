using Quarl.Data;
using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

[PropertyChoiceTitle("ACT: Word List Show Words", "WordListShowWords")]
[PropertyChoiceInfo("Show the word list to the user, one word at a time.")]
public sealed class WordListShowWordsStageInfo : PaperStageInfo, IVerifiedGroup
{
    private const string FirstOrder = "Trial 1";

    public override string DisplayStageTypeText => "Word List Show Words";

    [StringDropdownDisplay("Word Order", FirstOrder, retainMissingValues: true, nameof(GetWordOrderStrings))]
    public string WordOrder { get; set; } = "";

    [IntFieldDisplay("Word Show Time", initial: 2000, minimum: 0, postfix: "ms")]
    public int WordShowTime { get; set; }

    /// <summary>How long the sheet is empty between two words.</summary>
    [IntFieldDisplay("Word Blank Time", initial: 1000, minimum: 0, postfix: "ms")]
    public int WordBlankTime { get; set; }

    /// <summary>Whether the next word comes by itself. Otherwise the participant asks for it.</summary>
    [BoolDisplay("Auto Progress", initial: false)]
    public bool AutoProgress { get; set; }

    /// <summary>Shown in their order where that is "Custom".</summary>
    [PropertyGroupList("Words")]
    [AppendAddition(typeof(ShowWordsWordElement))]
    public List<ShowWordsWordElement> Words { get; set; } = [];

    public static List<string> GetWordOrderStrings() => WordListPicker.GetWordOrderList();

    public string? FindFault() => WordListPicker.FindFault(WordOrder, GetWordOrderStrings());

    internal IEnumerable<string> GetWords() => SerializationManager.Parse<WordOrderType>(WordOrder) is var order and not WordOrderType.Custom
        ? WordListPicker.GetWordList(order)
        : Words.Select(element => element.Word);
}

[PropertyGroupTitle("Word Element")]
[PropertyChoiceTitle("Word")]
public sealed class ShowWordsWordElement : CommonPropertyGroup
{
    [PropertyGroupItemTitle("ItemTitle")]
    public string Word { get; set; } = "";
}
