/*
 * Shows a page of instructions, waits until it has been read, and then writes one record to the
 * battery's log. Its button text, arrow text and orientation come from the options of the copy
 * task, so a change there shows here too.
 */
using Brisel.Shell;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Paper;

/// <summary>A page to read before a drawing.</summary>
public sealed class DrawingInstructionsPanel : PaperPanel<DrawingInstructionsStageInfo>
{
    private static readonly LogRecord<DrawingInstructionsStageInfo> Record =
        new("BatteryLog", "`DrawingInstructions`: a page of instructions has been read.")
        {
            { "Parameters", "The stage's settings.", stage => stage.Serialize() },
        };

    protected override IEnumerator<Wait?> Play()
    {
        // Taken before the page is laid out, so that the record starts when the page does.
        var startTime = Epoch.Time;
        var texts = BatteryManager.GetConfiguration<DrawingCopyPanel.ConfigurationOptions>();
        LayOut(texts.ContinueButtonText, texts.TapArrowText, texts.Landscape);
        yield return Instruct(texts.InstructionsTitleText, StageInfo.Instructions);
        LogManager.GetBatteryLog().Write("DrawingInstructions", startTime, Record, StageInfo);
    }
}
