using System.Text.Json.Serialization;
using Quarl.Data;
using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

public enum WordOrderType
{
    [JsonStringEnumMemberName("Trial 1")] Trial1,
    [JsonStringEnumMemberName("Trial 2")] Trial2,
    [JsonStringEnumMemberName("Trial 3")] Trial3,
    Random,

    /// <summary>The stage brings words of its own.</summary>
    Custom,
}

public enum RecognitionWordOrderType
{
    Standard,
    [JsonStringEnumMemberName("Random Within Groups")] RandomWithinGroups,
    [JsonStringEnumMemberName("Random Group Order")] RandomGroupOrder,
    [JsonStringEnumMemberName("Random Group Order and Within Groups")] RandomGroupOrderAndWithinGroups,
    [JsonStringEnumMemberName("Fully Random")] RandomFull,

    /// <inheritdoc cref="WordOrderType.Custom"/>
    Custom,
}

/// <summary>The ten words of the memory test, in the orders in which they are learned, and among others for the recognition.</summary>
public static class WordListPicker
{
    internal const string NoWords = "Please add words of your own, or choose another word order than \"Custom\".";

    private static readonly string[] Words = ["Butter", "Arm", "Shore", "Letter", "Queen", "Cabin", "Pole", "Ticket", "Grass", "Engine"];

    private static readonly int[][] Orders =
        [[0, 1, 2, 3, 4, 5, 6, 7, 8, 9], [7, 5, 0, 2, 9, 1, 4, 3, 6, 8], [4, 8, 1, 5, 6, 2, 0, 9, 7, 3]];

    private static readonly string[][] RecognitionGroups =
    [
        ["Church", "Coffee", "Butter", "Dollar", "Arm"],
        ["Shore", "Five", "Letter", "Hotel", "Mountain"],
        ["Queen", "Cabin", "Slipper", "Pole", "Village"],
        ["String", "Ticket", "Troops", "Grass", "Engine"],
    ];

    public static List<string> GetWordOrderList() => NamesOf<WordOrderType>();

    public static List<string> GetRecognitionWordOrderList() => NamesOf<RecognitionWordOrderType>();

    public static IEnumerable<string> GetWordList(WordOrderType order) =>
        order < WordOrderType.Random ? Orders[(int)order].Select(word => Words[word]) : Words.Shuffled();

    public static IEnumerable<string> GetRecognitionWordList(RecognitionWordOrderType order)
    {
        IEnumerable<string[]> groups = RecognitionGroups;
        if (order is RecognitionWordOrderType.RandomGroupOrder or RecognitionWordOrderType.RandomGroupOrderAndWithinGroups)
            groups = groups.Shuffled();
        var words = order is RecognitionWordOrderType.RandomWithinGroups or RecognitionWordOrderType.RandomGroupOrderAndWithinGroups
            ? groups.SelectMany(group => group.Shuffled())
            : groups.SelectMany(group => group);
        return order == RecognitionWordOrderType.RandomFull ? words.Shuffled() : words;
    }

    /// <summary>Whether a word is one of those that are learned.</summary>
    public static bool IsFixedWord(string word) => Words.Contains(word, StringComparer.InvariantCultureIgnoreCase);

    /// <summary>Says what is wrong with the stored name of an order; null if nothing is.</summary>
    internal static SettingsFault? FindFault(string order, List<string> orders) =>
        orders.Contains(order) ? null : $"There is no word order called \"{order}\". There are: {string.Join(", ", orders)}.";

    /// <summary>Marks a word of one's own that was never written.</summary>
    /// <param name="order">That of its stage. The others have words that come along.</param>
    internal static SettingsFault? FindBlank(string word, string? order) =>
        order == nameof(WordOrderType.Custom) && string.IsNullOrWhiteSpace(word)
            ? new("Without a word, participants see an empty sheet.") { LetsRun = true }
            : null;

    private static List<string> NamesOf<T>() where T : struct, Enum =>
        [.. Enum.GetValues<T>().Select(order => order.ToSerializationString())];
}
