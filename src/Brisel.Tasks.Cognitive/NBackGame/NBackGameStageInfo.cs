using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

/// <summary>The game with gems. It has no settings of its own, and no battery offers it: people choose it in the hub.</summary>
[PropertyChoiceTitle("nBack Game", "nBackGame")]
[PropertyChoiceInfo("The same as a game with gems.")]
public sealed class NBackGameStageInfo : GeneralBatteryStageInfo, IIslandTask
{
    public string TaskTitle => "Gems";

    public void AddEmblem(Node island) => island.Image(NBackStimuli.LoadPicture("Diamond")).Node.Fill();
}
