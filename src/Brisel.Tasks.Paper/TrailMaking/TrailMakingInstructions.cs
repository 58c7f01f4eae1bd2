/*
 * Shows a page of instructions before a trail and notes in the battery log that it was read.
 * `Play` lays out the page, waits in `Instruct`, and writes the record only when that wait is
 * over.
 */
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Utility;

namespace Brisel.Tasks.Paper;

[PropertyChoiceTitle("ACT: Trail Making Instructions", "TrailMakingInstructions")]
[PropertyChoiceInfo("Participants read how the trail goes.")]
[FoundBy("attention, processing speed, flexibility")]
public sealed class TrailMakingInstructionsStageInfo : PaperStageInfo
{
    public override string DisplayStageTypeText => "Trail Making Instructions";

    [MultiLineStringFieldDisplay("Instructions", "", IsMain = true)]
    [FieldInfo("What participants read.")]
    public string Instructions { get; set; } = "";
}

/// <summary>A page to read before a trail.</summary>
public sealed class TrailMakingInstructionsPanel : PaperPanel<TrailMakingInstructionsStageInfo>
{
    /// <summary>
    /// Takes the stage and not the panel, since the settings are all that is recorded besides the
    /// times.
    /// </summary>
    private static readonly LogRecord<TrailMakingInstructionsStageInfo> Record =
        new("BatteryLog", "`TrailMakingInstructions`: a page of instructions has been read.")
        {
            { "Parameters", "The stage's settings.", stage => stage.Serialize() },
        };

    protected override IEnumerator<Wait?> Play()
    {
        // Taken before the page is laid out, so the record covers the whole time that it was open.
        var startTime = Epoch.Time;
        var texts = BatteryManager.GetConfiguration<TrailMakingPanel.ConfigurationOptions>();
        LayOut(texts.ContinueButtonText, texts.TapArrowText);
        // The title comes from the texts of the battery and is shared by such pages; the body
        // belongs to this stage.
        yield return Instruct(texts.InstructionsTitleText, StageInfo.Instructions);
        LogManager.GetBatteryLog().Write("TrailMakingInstructions", startTime, Record, StageInfo);
    }
}
