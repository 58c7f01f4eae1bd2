using System.Runtime.CompilerServices;
using Brisel.Shell;
using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>
/// Plays games from the map. Each is a battery of one stage, like any other; only these count on the map, and not those that a study's
/// batteries hold.
/// </summary>
internal static class MapVisit
{
    /// <summary>Children up to this age aren't asked with which finger they have played.</summary>
    private const int OldestNotAsked = 12;

    private static readonly PerHost<StrongBox<bool>> Playing = new(() => new());

    /// <summary>Whether the game that runs was begun on the map.</summary>
    public static bool IsPlaying => Playing.Value.Value;

    public static bool ShowsStats => IsPlaying && GlobalConfig.ActiveStats;

    public static bool AsksForFinger => IsPlaying && User.Load().Age > OldestNotAsked;

    /// <summary>Whether the game that runs was begun on the map by somebody who has played it there before.</summary>
    public static bool Knows(GameTitle game) => IsPlaying && User.Load().GetPlayCountForGame(game.Name) > 0;

    public static void Play(SuiteGame game)
    {
        Playing.Value.Value = true;
        BatteryManager.RunBattery(new BatteryInfo(game.Name, game.CreateStage()), _ => Playing.Value.Value = false, atLowVolume: true);
    }

    /// <summary>Somebody has come to the end of a game.</summary>
    public static void Finish(GameTitle game, int score)
    {
        if (!IsPlaying) return;
        var user = User.Load();
        user.SetScoreForGame(game.Name, score);
        user.Save();
    }
}
