using System.Numerics;
using Brisel.Shell;

namespace Halvard.Tovra;

/// <summary>A game that stands on the map.</summary>
/// <param name="Place">Where on the map, from its middle. It stays empty where a study doesn't offer the game.</param>
/// <param name="CreateStage">Makes the settings with which it is played from there.</param>
public sealed record SuiteGame(GameTitle Title, Vector2 Place, Func<BatteryStageInfo> CreateStage)
{
    public string Name => Title.Name;
}
