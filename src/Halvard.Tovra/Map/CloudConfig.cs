using System.Globalization;
using System.Text.Json.Nodes;
using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>What a study's database says of the map. All devices of the study follow it.</summary>
internal static class CloudConfig
{
    /// <summary>A game that studies of old may name, and that isn't among those of the map any more.</summary>
    private const string BaselineGame = "BRT";

    /// <summary>Without an answer, what the device was told last goes on to hold.</summary>
    public static async Task ReadAsync(int timeoutInSeconds)
    {
        var (problem, document) = await SuiteDatabase.ReadAsync("config", timeoutInSeconds);
        if (problem.Length > 0) Log.Info($"The settings of the map couldn't be read: {problem}");
        else if (document is not null) Apply(document);
    }

    /// <summary>A document with a mistake changes nothing.</summary>
    internal static void Apply(JsonObject document)
    {
        try
        {
            var inOrder = ReadNumber(document, "playingInOrder", preset: 0, least: 0);
            var days = ReadNumber(document, "daysBeforeClossingSession", preset: 0, least: 0);
            var stars = ReadNumber(document, "minimumStars", Stars.Least, least: 1, most: Stars.Most);
            var items = ReadItems(document, "gamesList").OrderBy(item => ReadNumber(item, "order", preset: null, least: 1)).ToArray();
            if (items.DistinctBy(item => Read(item, "order")).Count() < items.Length) throw new FormatException("Two games have the same \"order\".");
            SuiteGame[] order = [.. ReadItems(document, "fixedGames").Concat(items).Select(ReadGame).Distinct()];
            SuiteGame[] active = [.. items.Where(item => ReadSwitch(item, "enabled")).Select(ReadGame)];
            GlobalConfig.SetGames(order, active);
            (GlobalConfig.PlayInOrderUntil, GlobalConfig.DaysBeforeClosingSession, GlobalConfig.MinimumStars) = (inOrder, days, stars);
        }
        catch (FormatException mistake)
        {
            Log.Error($"The settings of the map in the study's database can't be right: {mistake.Message}");
        }
    }

    private static SuiteGame ReadGame(JsonObject item) =>
        GlobalSettings.Games.FirstOrDefault(game => game.Name == Read(item, "name"))
        ?? throw new FormatException($"No game is called \"{Read(item, "name")}\".");

    private static bool ReadSwitch(JsonObject item, string name) =>
        bool.TryParse(Read(item, name), out var isOn) ? isOn : throw new FormatException($"\"{name}\" is neither \"true\" nor \"false\".");

    private static int ReadNumber(JsonObject from, string name, int? preset, int least, int most = int.MaxValue)
    {
        var text = Read(from, name);
        if (text is null && preset is { } usual) return usual;
        return int.TryParse(text, CultureInfo.InvariantCulture, out var number) && number >= least && number <= most
            ? number
            : throw new FormatException($"\"{name}\" can't be \"{text}\".");
    }

    /// <summary>Values may be written as texts, and names in any case.</summary>
    private static string? Read(JsonObject from, string name) => Find(from, name)?.ToString();

    /// <summary>Such a database makes a list of an object whose members are numbered.</summary>
    private static IEnumerable<JsonObject> ReadItems(JsonObject from, string name) =>
        (Find(from, name) switch
        {
            JsonObject items => items.Select(item => item.Value),
            JsonArray items => items,
            _ => [],
        }).OfType<JsonObject>().Where(item => Read(item, "name") != BaselineGame);

    private static JsonNode? Find(JsonObject from, string name) =>
        from.FirstOrDefault(member => member.Key.Equals(name, StringComparison.OrdinalIgnoreCase)).Value;
}
