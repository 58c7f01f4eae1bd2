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

    /// <param name="values">Its properties take the places of their names in the text.</param>
    public static string Say(string key, object? values = null) => LocalizationSystem.GetLocalizedValue(key, values ?? key) ?? key;

    /// <summary>Says it as suits the way in which somebody plays.</summary>
    public static string Say(string key, bool byTouch, object values) =>
        byTouch && LocalizationSystem.GetLocalizedValue(key + OnTouch, values) is { } text ? text : Say(key, values);

    private static CSVLoader Read()
    {
        using var file = new StreamReader(typeof(GameTexts).Assembly.GetManifestResourceStream("Texts.csv")!);
        return new(file.ReadToEnd());
    }
}
