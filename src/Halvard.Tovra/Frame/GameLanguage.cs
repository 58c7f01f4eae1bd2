using System.Collections.Immutable;
using Quarl.Data;
using Quarl.Host;
using Quarl.Localization;

namespace Halvard.Tovra;

/// <summary>A language that the games speak. <c>Texts.csv</c> has a column for it.</summary>
/// <param name="Name">As evaluations know it.</param>
/// <param name="OwnName">As its speakers write it.</param>
/// <param name="Code">Its column, and its name in links.</param>
/// <param name="Voice">The folder of its recordings.</param>
/// <param name="Device">How devices call it. Empty for a language that nobody gets without having chosen it.</param>
public sealed record GameLanguage(string Name, string OwnName, string Code, string Voice, string Device)
{
    private const string StoredChoice = "data.gamesLanguage";

    private static readonly PerHost<Wish> Wished = new(() => new());

    public static ImmutableArray<GameLanguage> All { get; } =
    [
        new("English", "English", "en", "EN", "en"),
        new("Spanish", "Español", "es", "ES", "es"),
        new("French", "Français", "fr", "FR", "fr"),
        new("German", "Deutsch", "ge", "GE", "de"),
        new("Hebrew", "עברית", "he", "HE", "he") { IsRightToLeft = true },
        new("Latvian", "Latviešu", "la", "LV", "lv"),
        new("Russian", "Русский", "ru", "RU", "ru"),
        new("Chinese", "中文", "zh", "HZ", ""),
    ];

    /// <summary>The language of whoever plays: their own choice, or the study's for everybody.</summary>
    public static GameLanguage Current
    {
        get
        {
            var wish = Wished.Value;
            return (!PlayerData.IsLoggedIn || PlayerData.UserName.Equals(wish.Expected, StringComparison.OrdinalIgnoreCase) ? wish.Language : null)
                ?? Find(PlayerData.GetString(StoredChoice, ""))
                ?? GlobalConfig.Language;
        }
    }

    public bool IsRightToLeft { get; private init; }

    /// <summary>The same language in all other tasks that speak several; null where they lack it.</summary>
    public LocalizationSystem.Language? InTasks => Code switch
    {
        "en" => LocalizationSystem.Language.English,
        "es" => LocalizationSystem.Language.Espanol,
        _ => null,
    };

    public static GameLanguage? Find(string code) => All.FirstOrDefault(language => language.Code == code);

    /// <summary>Whoever plays has chosen a language.</summary>
    public static void Choose(GameLanguage language)
    {
        Wished.Value = new();
        PlayerData.SetString(StoredChoice, language.Code);
        PlayerData.Save();
    }

    /// <summary>A link has told who comes, and in which language they are to be asked.</summary>
    public static void Suggest(string userName, GameLanguage? language) => Wished.Value = new(userName, language);

    private sealed record Wish(string Expected = "", GameLanguage? Language = null);
}
