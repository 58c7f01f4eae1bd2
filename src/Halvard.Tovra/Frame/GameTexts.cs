using System.Collections.Concurrent;
using System.Globalization;
using Quarl.Host;
using Quarl.Localization;

namespace Halvard.Tovra;

/// <summary>What the games say, in the language of whoever plays.</summary>
internal static class GameTexts
{
    /// <summary>Ends the keys of texts for people who play with their fingers. Others play with keys.</summary>
    public const string OnTouch = ".onTouch";

    private static readonly NumberFormatInfo Grouped = new() { NumberGroupSeparator = "\u202F" };
    private static readonly CSVLoader Table = Read();
    private static readonly ConcurrentDictionary<GameLanguage, Dictionary<string, string>> Known = [];

    /// <param name="values">Its properties take the places of their names in the text.</param>
    public static string Say(string key, object? values = null) => Say(GameLanguage.Current, key, values);

    /// <inheritdoc cref="Say(string, object?)"/>
    public static string Say(GameLanguage language, string key, object? values = null) => Find(language, key, values) ?? key;

    /// <summary>Says it as suits the way in which somebody plays.</summary>
    public static string Say(string key, bool byTouch, object values) =>
        (byTouch ? Find(GameLanguage.Current, key + OnTouch, values) : null) ?? Say(key, values);

    /// <summary>Writes a score. What parts the thousands is the decimal point to nobody.</summary>
    public static string Write(double score) => score.ToString("#,0", Grouped);

    private static string? Find(GameLanguage language, string key, object? values)
    {
        if (!Known.GetOrAdd(language, Load).TryGetValue(key, out var text)) return null;
        text = LocalizationSystem.Fill(text, values ?? key);
        return language.IsRightToLeft ? RightToLeft.Mark(text) : text;
    }

    private static Dictionary<string, string> Load(GameLanguage language)
    {
        Dictionary<string, string> texts = [];
        Table.GetDictionaryValues(language.Code, texts);
        return texts;
    }

    private static CSVLoader Read()
    {
        using var file = new StreamReader(typeof(GameTexts).Assembly.GetManifestResourceStream("Texts.csv")!);
        return new(file.ReadToEnd());
    }
}
