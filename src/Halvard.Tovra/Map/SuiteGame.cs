using Brisel.Shell;

namespace Halvard.Tovra;

/// <summary>A game that stands on the map.</summary>
/// <param name="CreateStage">Makes the settings with which it is played from there.</param>
public sealed record SuiteGame(GameTitle Title, Func<BatteryStageInfo> CreateStage)
{
    public string Name => Title.Name;
}
