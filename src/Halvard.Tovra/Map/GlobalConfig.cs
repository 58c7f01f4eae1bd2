using System.Text.Json.Nodes;
using Quarl.Data;
using Quarl.Host;
using Quarl.Localization;

namespace Halvard.Tovra;

/// <summary>What a study has made of the games and their map, on this device. Stored values that can't be right count as not there.</summary>
public static class GlobalConfig
{
    private const string StoredConfig = "data.globalConfig";

    // What a study sets, as it is stored.
    private const string MapIsOn = "GamesMap";
    private const string IsDemo = "IsDemo";
    private const string Stats = "Stats";
    private const string ShownLanguage = "Language";
    private const string DaysBeforeClosing = "DaysBeforeClossingSession";
    private const string StoredOrder = "SubsetGames";
    private const string StoredActive = "ActiveGames";
    private const string StoredStars = "MinimunStars";

    /// <summary>Whether the first screen offers the map.</summary>
    public static bool IsOn
    {
        get => Device.GetBool(MapIsOn, false);
        set => Save(() => Device.SetBool(MapIsOn, value));
    }

    /// <summary>All games in the study's order, whether or not they can be played.</summary>
    public static IReadOnlyList<SuiteGame> Games => [.. Read(StoredOrder).Union(GlobalSettings.Games)];

    /// <summary>The games that can be played, in the order in which the map offers them. There is always one.</summary>
    public static IReadOnlyList<SuiteGame> ActiveGames => Games.Where(Read(StoredActive).Contains).ToArray() is { Length: > 0 } games ? games : Games;

    /// <summary>So many games of a playthrough open one after the other. Then all are open at once.</summary>
    public static int PlayInOrderUntil
    {
        get => Math.Min(Read(nameof(PlayInOrderUntil), 0, least: 0), ActiveGames.Count);
        set => Write(nameof(PlayInOrderUntil), value);
    }

    /// <summary>Whether a game that was played stays closed until the next playthrough. If not, all are open at any time.</summary>
    public static bool GamesLockedAfterPlay
    {
        get => Read(nameof(GamesLockedAfterPlay), true);
        set => Write(nameof(GamesLockedAfterPlay), value);
    }

    /// <summary>Whoever plays a game to its end has earned so many stars.</summary>
    public static int MinimumStars
    {
        get => Read(StoredStars, Stars.Least, least: 1, most: Stars.Most);
        set => Write(StoredStars, value);
    }

    public static bool ShowStars
    {
        get => Read(nameof(ShowStars), true);
        set => Write(nameof(ShowStars), value);
    }

    public static bool ShowScore
    {
        get => Read(nameof(ShowScore), true);
        set => Write(nameof(ShowScore), value);
    }

    /// <summary>Whether all games are open, to show them to somebody.</summary>
    public static bool DemoMode
    {
        get => Device.GetBool(IsDemo, false);
        set => Save(() => Device.SetBool(IsDemo, value));
    }

    /// <summary>Whether games from the map show how fast the device is.</summary>
    public static bool ActiveStats
    {
        get => Device.GetBool(Stats, false);
        set => Save(() => Device.SetBool(Stats, value));
    }

    /// <summary>Whether a game can be played again before all others were.</summary>
    public static bool GamesStayOpen => !GamesLockedAfterPlay || DemoMode;

    /// <summary>Whoever stays away for so many days begins anew.</summary>
    public static int DaysBeforeClosingSession
    {
        get => Device.GetInt(DaysBeforeClosing, 0) is > 0 and var days ? days : 9;
        set => Save(() => Device.SetInt(DaysBeforeClosing, value));
    }

    /// <summary>The language of the games: the device's own, unless the study has chosen another.</summary>
    public static GameLanguage Language
    {
        get
        {
            var (stored, spoken) = (Device.GetString(ShownLanguage, ""), Engine.Current.Device.Language);
            return GameLanguage.All.FirstOrDefault(language => stored != "" && (language.Code == stored || $"{language.InTasks}" == stored))
                ?? GameLanguage.All.FirstOrDefault(language => language.Device != "" && spoken.StartsWith(language.Device, StringComparison.OrdinalIgnoreCase))
                ?? GameLanguage.All[0];
        }
        set
        {
            Save(() => Device.SetString(ShownLanguage, value.Code));
            LocalizationSystem.CurrentLanguage = LanguageOfTasks;
        }
    }

    /// <summary>The language of all other tasks that speak several.</summary>
    public static LocalizationSystem.Language LanguageOfTasks => Language.InTasks ?? LocalizationSystem.Language.English;

    private static GlobalData Device => PlayerData.GlobalData;

    private static JsonObject Stored => Device.GetJsonValue(StoredConfig, null) as JsonObject ?? [];

    /// <summary>Whether a game can't be played yet, because another comes first.</summary>
    public static bool IsGameLocked(User user, SuiteGame game)
    {
        var active = ActiveGames;
        var open = active.Where(other => !user.HavePlayedGameForThisSession(other.Name)).ToArray();
        return !GamesStayOpen && open.Length > 0 && active.Count - open.Length < PlayInOrderUntil && open[0] != game;
    }

    /// <summary>Takes a game from the map, or puts it back in its place.</summary>
    public static void SetGameActive(SuiteGame game, bool isActive)
    {
        var active = ActiveGames;
        WriteGames(StoredActive, Games.Where(other => other == game ? isActive : active.Contains(other)));
    }

    /// <summary>Sets the order of the games, and which of them the map offers.</summary>
    internal static void SetGames(IEnumerable<SuiteGame> order, IEnumerable<SuiteGame> active)
    {
        WriteGames(StoredOrder, order);
        WriteGames(StoredActive, active);
    }

    /// <summary>Moves a game before the one that it follows.</summary>
    public static void MoveUp(SuiteGame game)
    {
        List<SuiteGame> games = [.. Games];
        var place = games.IndexOf(game);
        games.RemoveAt(place);
        games.Insert(place - 1, game);
        WriteGames(StoredOrder, games);
    }

    /// <summary>Forgets what the study has set.</summary>
    public static void Clear() => Save(() =>
    {
        foreach (var key in (string[])[MapIsOn, IsDemo, Stats, ShownLanguage, DaysBeforeClosing, StoredConfig]) Device.RemoveKey(key);
        LocalizationSystem.CurrentLanguage = LanguageOfTasks;
    });

    private static SuiteGame[] Read(string name) =>
        [.. (Stored[name] as JsonArray ?? []).Select(stored => GlobalSettings.Games.FirstOrDefault(game => game.Name == $"{stored}")).OfType<SuiteGame>()];

    private static bool Read(string name, bool preset) => Stored[name] is JsonValue value && value.TryGetValue(out bool on) ? on : preset;

    private static int Read(string name, int preset, int least, int most = int.MaxValue) =>
        Stored[name] is JsonValue value && value.TryGetValue(out int number) && number >= least && number <= most ? number : preset;

    private static void WriteGames(string name, IEnumerable<SuiteGame> games) =>
        Write(name, new JsonArray([.. games.Select(game => (JsonNode)game.Name)]));

    private static void Write(string name, JsonNode value) => Save(() =>
    {
        var config = Stored;
        config[name] = value;
        Device.SetJsonValue(StoredConfig, config);
    });

    private static void Save(Action change)
    {
        change();
        Device.Serialize();
    }
}
