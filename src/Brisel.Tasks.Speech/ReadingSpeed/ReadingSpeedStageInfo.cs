using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Speech;

/// <summary>The settings of the reading speed task.</summary>
[PropertyChoiceTitle("Varnel: Reading Speed", "ReadingSpeed")]
[StringFieldDisplay("StageLabel", "Stage Label", "Reading Speed")]
public sealed class ReadingSpeedStageInfo : GeneralBatteryStageInfo
{
    public override string DisplayStageTypeText => "Reading Speed";

    [MultiLineStringFieldDisplay("Story", "")]
    public string Story { get; set; } = "";

    /// <summary>For so long the next words can't be asked for.</summary>
    [IntFieldDisplay("Delay", 250, 0, postfix: "ms")]
    public int Delay { get; set; }
}
