using System.Text.RegularExpressions;
using Quarl.Host;

namespace Quarl.Localization;

/// <summary>
/// Texts by their keys in the user's language. Until the tables are loaded, and for keys that they lack, callers show
/// their own English text.
/// </summary>
public static partial class LocalizationSystem
{
    public enum Language { English, Espanol, MAX }

    private static readonly PerHost<Texts> Shared = new(() => new());

    private sealed class Texts
    {
        public Language Language { get; set; }

        public Func<Language?>? Personal { get; set; }

        public Dictionary<string, string> English { get; } = [];

        public Dictionary<string, string> Spanish { get; } = [];
    }

    /// <summary>The language of whoever takes part now. Setting it settles it for everybody.</summary>
    public static Language CurrentLanguage
    {
        get => Current.Personal?.Invoke() ?? Current.Language;
        set => (Current.Language, Current.Personal) = (value, null);
    }

    /// <summary>Tells the language of somebody who has their own; null for all others.</summary>
    public static Func<Language?>? PersonalLanguage
    {
        set => Current.Personal = value;
    }

    private static Texts Current => Shared.Value;

    public static void InitializeAllFiles() => InitializeAllFiles(GetDefaultLanguage());

    public static void InitializeAllFiles(Language targetLanguage)
    {
        foreach (var file in CSVLoader.Files) Init(file);
        CurrentLanguage = targetLanguage;
        Log.Info("Finished Initializing Localization");
    }

    public static void Init(string filepath) => Init(CSVLoader.LoadCSV(filepath));

    /// <summary>Adds a table's texts for the keys that have none yet.</summary>
    public static void Init(CSVLoader table)
    {
        table.GetDictionaryValues("en", Current.English);
        table.GetDictionaryValues("sp", Current.Spanish);
    }

    /// <summary>The language of the device, as far as we speak it.</summary>
    public static Language GetDefaultLanguage() =>
        Engine.Current.Device.Language.StartsWith("es", StringComparison.OrdinalIgnoreCase) ? Language.Espanol : Language.English;

    /// <summary>The text of a key without its placeholders, or null.</summary>
    public static string? GetLocalizedValue(string key) => GetLocalizedValue(key, _ => "");

    /// <summary>The text of a key, with the object's values in place of their names in braces, or null.</summary>
    public static string? GetLocalizedValue(string key, object script) => GetLocalizedValue(key, name => GetValueFromFile(name, script));

    /// <summary>The same as <see cref="GetLocalizedValue(string)"/>, but an empty text where there is none.</summary>
    public static bool TryGetLocalizedValue(string key, out string result)
    {
        var text = GetLocalizedValue(key);
        result = text ?? "";
        return text is not null;
    }

    public static string ConvertLanguageIntToString(int languageInt) => ((Language)languageInt).ToString();

    /// <summary>The text form of an object's public field or property.</summary>
    public static string GetValueFromFile(string key, object script)
    {
        var type = script.GetType();
        if (type.GetField(key) is { } field) return field.GetValue(script)?.ToString() ?? "";
        if (type.GetProperty(key) is { } property) return property.GetValue(script)?.ToString() ?? "";
        Log.Info($"No variable/field found with name: {key}");
        return "";
    }

    /// <summary>Puts the object's values in place of their names in braces.</summary>
    public static string Fill(string text, object script) => Fill(text, name => GetValueFromFile(name, script));

    private static string? GetLocalizedValue(string key, Func<string, string> valueOf)
    {
        var table = CurrentLanguage switch
        {
            Language.English => Current.English,
            Language.Espanol => Current.Spanish,
            _ => null,
        };
        return table is not null && table.TryGetValue(key, out var text) ? Fill(text, valueOf) : null;
    }

    private static string Fill(string text, Func<string, string> valueOf) =>
        Placeholder.Replace(text, match => valueOf(match.Groups["name"].Value))
            .Replace("\\n", "\n").Replace("\\\"", "\"").Replace("\r", "");

    [GeneratedRegex(@"\{(?<name>[^}]*)(\}|\z)")]
    private static partial Regex Placeholder { get; }
}
