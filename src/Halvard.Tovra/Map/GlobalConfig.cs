using Quarl.Data;

namespace Halvard.Tovra;

/// <summary>What a study has made of the map, on this device.</summary>
public static class GlobalConfig
{
    private const int UsualDaysBeforeClosingSession = 9;

    /// <summary>Whether the first screen offers the map.</summary>
    public static bool IsOn
    {
        get => Device.GetBool("GamesMap", false);
        set => Set(() => Device.SetBool("GamesMap", value));
    }

    /// <summary>The games that can be played, in the order in which the map offers them.</summary>
    public static IReadOnlyList<SuiteGame> ActiveGames => GlobalSettings.Games;

    /// <summary>So many games of a playthrough open one after the other. Then all are open at once.</summary>
    public static int PlayInOrderUntil => 0;

    /// <summary>Whether a game that was played stays closed until the next playthrough.</summary>
    public static bool GamesLockedAfterPlay => true;

    /// <summary>Whether all games are open, to show them to somebody.</summary>
    public static bool DemoMode => false;

    /// <summary>Whoever stays away for so many days begins anew.</summary>
    public static int DaysBeforeClosingSession => UsualDaysBeforeClosingSession;

    private static GlobalData Device => PlayerData.GlobalData;

    /// <summary>Whether a game can't be played yet, because another comes first.</summary>
    public static bool IsGameLocked(User user, SuiteGame game)
    {
        var open = ActiveGames.Where(active => !user.HavePlayedGameForThisSession(active.Name)).ToArray();
        return GamesLockedAfterPlay && !DemoMode && open.Length > 0 && ActiveGames.Count - open.Length < PlayInOrderUntil && open[0] != game;
    }

    private static void Set(Action change)
    {
        change();
        Device.Serialize();
    }
}
