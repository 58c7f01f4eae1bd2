using Quarl.Localization;

namespace Halvard.Tovra;

/// <summary>What the games say. Their table has a column for each language.</summary>
internal static class GameTexts
{
    /// <summary>Ends the keys of texts for people who play with their fingers. Others play with keys.</summary>
    private const string OnTouch = ".onTouch";

    private static readonly CSVLoader Table = Read();

    /// <summary>Makes the texts known to the app.</summary>
    public static void Load() => LocalizationSystem.Init(Table);

    public static string Say(string key) => LocalizationSystem.GetLocalizedValue(key) ?? key;

    /// <param name="values">Its properties take the places of their names in the text.</param>
    public static string Say(string key, object values) => LocalizationSystem.GetLocalizedValue(key, values) ?? key;

    /// <summary>Says it as suits the way in which somebody plays.</summary>
    public static string Say(string key, bool byTouch) =>
        byTouch && LocalizationSystem.GetLocalizedValue(key + OnTouch) is { } text ? text : Say(key);

    private static CSVLoader Read()
    {
        using var file = new StreamReader(typeof(GameTexts).Assembly.GetManifestResourceStream("Texts.csv")!);
        return new(file.ReadToEnd());
    }
}
