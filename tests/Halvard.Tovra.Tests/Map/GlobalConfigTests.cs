/*
 * Checks how stored settings and a study's database decide which games are active, in which order,
 * and which of them are locked. Two tests write raw JSON through Store, the third hands documents
 * to CloudConfig.Apply, and all read the outcome from the static GlobalConfig. Locks depend on a
 * user's scores too, so the first test also makes a user who has played some of the games.
 */
using System.Text.Json.Nodes;
using Quarl.Data;
using Quarl.Host;

namespace Halvard.Tovra.Tests;

public sealed class GlobalConfigTests : IDisposable
{
    private readonly HeadlessHost host = new();

    public void Dispose() => host.Dispose();

    /// <summary>The games are 1, 2 and 3 here.</summary>
    /// <param name="order">The games that are switched on, in the study's order.</param>
    /// <param name="open">Those that were not played yet, and can be.</param>
    [Theory]
    [InlineData("123", 0, "", "123")]
    [InlineData("123", 2, "", "1")]
    [InlineData("123", 2, "1", "2")]
    [InlineData("123", 1, "1", "23")]
    [InlineData("123", 3, "12", "3")]
    [InlineData("123", 3, "123", "")]
    // The order has changed since, or the game that was played has been switched off.
    [InlineData("321", 2, "1", "3")]
    [InlineData("321", 3, "31", "2")]
    [InlineData("23", 2, "1", "2")]
    [InlineData("2", 3, "", "2")]
    [InlineData("2", 3, "2", "")]
    [InlineData("123", 2, "1", "23", true)]
    [InlineData("123", 2, "1", "23", false, false)]
    public void Games_open_in_the_order_of_the_study(
        string order, int inOrder, string played, string open, bool isDemo = false, bool isLockedAfterPlay = true)
    {
        // A digit n stands for games[n - 1], so '3' - '1' gives index 2. NumberOf turns a game
        // back into its digit.
        var games = GlobalSettings.Games;
        Store(new()
        {
            ["SubsetGames"] = Names(order),
            ["ActiveGames"] = Names(order),
            ["PlayInOrderUntil"] = inOrder,
            ["GamesLockedAfterPlay"] = isLockedAfterPlay,
        });
        // Demo mode lifts the order: with two in order and only 1 played, 3 is open beside 2.
        // Switching off the lock after play does the same.
        GlobalConfig.DemoMode = isDemo;
        var user = new User();
        // A score of 0 is enough for a game to count as played.
        foreach (var number in played) user.SetScoreForGame(games[number - '1'].Name, 0);

        Assert.Equal(order, string.Concat(GlobalConfig.ActiveGames.Select(NumberOf)));
        // This goes through the games by number, not in the study's order, so the expected digits
        // ascend. With order 321, two in order and 1 played, 3 comes first and is unplayed, so it
        // alone is open.
        Assert.Equal(open, string.Concat(
            from game in games
            where GlobalConfig.ActiveGames.Contains(game) && !user.HavePlayedGameForThisSession(game.Name) && !GlobalConfig.IsGameLocked(user, game)
            select NumberOf(game)));

        JsonArray Names(string numbers) => [.. numbers.Select(number => (JsonNode)games[number - '1'].Name)];
        int NumberOf(SuiteGame game) => games.ToList().IndexOf(game) + 1;
    }

    [Fact]
    public void What_cannot_be_right_counts_as_not_there()
    {
        // Unknown names, a number, a null and a second TNT are dropped from the list, and the
        // games it doesn't name follow TNT. ActiveGames names no known game, so all three stay
        // active.
        Store(new()
        {
            ["SubsetGames"] = new JsonArray("BRT", 3, null, "TNT", "TNT"),
            ["ActiveGames"] = new JsonArray("BRT"),
            ["PlayInOrderUntil"] = -1,
            ["MinimunStars"] = 6,
            ["ShowStars"] = "False",
        });
        PlayerData.GlobalData.SetInt("DaysBeforeClossingSession", 0);
        PlayerData.GlobalData.SetString("Language", "7");
        Assert.Equal(["TNT", "ZadiDaroro2", "ZAZA"], GlobalConfig.ActiveGames.Select(game => game.Name));
        // Each value that is out of range or of the wrong type gives way to its default: -1 to 0,
        // 6 stars to 3, the text "False" to true, 0 days to 9.
        Assert.Equal((0, 3, true, 9), (GlobalConfig.PlayInOrderUntil, GlobalConfig.MinimumStars, GlobalConfig.ShowStars, GlobalConfig.DaysBeforeClosingSession));
        Assert.Equal("English", GlobalConfig.Language.Name);
    }

    [Fact]
    public void A_studys_database_sets_the_map_and_a_mistake_there_changes_nothing()
    {
        // Numbers and booleans may also come as text, and a list as an object. TNT has the first
        // place but is switched off, and ZadiDaroro2 goes before it despite its 3 because it is
        // fixed.
        CloudConfig.Apply(JsonNode.Parse("""
            {
                "gamesList": [
                    null,
                    { "name": "BRT", "order": "1", "enabled": "true" },
                    { "Name": "ZAZA", "order": 2, "enabled": true },
                    { "name": "TNT", "order": "1", "enabled": "false" },
                    { "name": "ZadiDaroro2", "order": "3", "enabled": "TRUE" }
                ],
                "fixedGames": { "a": { "name": "ZadiDaroro2" } }, "playingInOrder": "1", "minimumStars": 4,
                "daysBeforeClossingSession": "5", "playBrt": "?"
            }
            """)!.AsObject());
        Check();
        Assert.Empty(host.Problems);

        // Each document holds one mistake: a word for a number, too many stars, an unknown name, a
        // number for a boolean, and one place given twice. Each adds one problem and leaves the
        // earlier values standing.
        string[] mistakes =
        [
            """{ "playingInOrder": "one" }""", """{ "minimumStars": 6 }""", """{ "gamesList": { "a": { "name": "TNTT", "order": 1, "enabled": true } } }""",
            """{ "gamesList": { "a": { "name": "TNT", "order": 1, "enabled": 1 } } }""",
            """{ "gamesList": { "a": { "name": "TNT", "order": 1, "enabled": true }, "b": { "name": "ZAZA", "order": 1, "enabled": true } } }""",
        ];
        foreach (var mistake in mistakes) CloudConfig.Apply(JsonNode.Parse(mistake)!.AsObject());
        Check();
        Assert.Equal(mistakes.Length, host.Problems.Count);

        static void Check()
        {
            Assert.Equal(["ZadiDaroro2", "ZAZA"], GlobalConfig.ActiveGames.Select(game => game.Name));
            Assert.Equal(["ZadiDaroro2", "TNT", "ZAZA"], GlobalConfig.Games.Select(game => game.Name));
            Assert.Equal((1, 4, 5), (GlobalConfig.PlayInOrderUntil, GlobalConfig.MinimumStars, GlobalConfig.DaysBeforeClosingSession));
        }
    }

    private static void Store(JsonObject config) => PlayerData.GlobalData.SetJsonValue("data.globalConfig", config);
}
