using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Speech;

/// <summary>
/// A game as a stage of its own. Old batteries have such stages, without settings, and nothing ever began there: the games are assessments.
/// So they are passed over.
/// </summary>
public abstract class GameStageInfo(string task) : GeneralBatteryStageInfo
{
    public override bool IsTestable => false;

    public override SettingsFault? FindFault() =>
        Unseen($"This game is a hearing task. Take a new assessment with the task \"{task}\" in place of this stage.");

    public override bool Run(BaseBatteryStageRunner runner)
    {
        Log.Error($"Unimplemented BatteryStageInfo Support: {DisplayText}");
        LogManager.GetBatteryLog().WriteSkipped("Such a stage begins nothing: the game is a hearing task.");
        return false;
    }
}

[PropertyChoiceTitle("Pipes")]
[PropertyChoiceInfo("Spatial release pipes game.")]
public sealed class PipesStageInfo() : GameStageInfo(typeof(CRMPipes).GetSelectionTitle());

[PropertyChoiceTitle("Duvuz Uded", "SpaceRace")]
[PropertyChoiceInfo("Spatial release pipes game.")]
public sealed class SpaceRaceStageInfo() : GameStageInfo(typeof(SpaceRacePipes).GetSelectionTitle())
{
    public override string DisplayStageTypeText => "Duvuz Uded Pipes";
}
