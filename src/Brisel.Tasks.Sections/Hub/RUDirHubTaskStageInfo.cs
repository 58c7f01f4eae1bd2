using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

/// <summary>A stage in which the participants themselves choose what they do. It has no settings.</summary>
[PropertyChoiceTitle("RUDir Hub Task", "RUDirHubTask")]
[PropertyChoiceInfo("A map of islands, from which participants choose their games.")]
[FoundBy("menu")]
public sealed class RUDirHubTaskStageInfo : GeneralBatteryStageInfo;
