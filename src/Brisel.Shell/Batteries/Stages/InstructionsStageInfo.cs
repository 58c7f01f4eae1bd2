/*
 * Holds a heading and a body of text for participants to read. The class has only settings;
 * conditions and running are left to its base class.
 */
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>Shows a text.</summary>
[PropertyChoiceTitle("Instructions", "Instruction")]
[PropertyChoiceInfo("Participants read a text, and go on when they are ready.")]
[FoundBy("consent, explanation, page, information sheet, welcome, debriefing")]
[StringFieldDisplay("StageLabel", "Stage Label", "Instructions")]
public sealed class InstructionsStageInfo : GeneralBatteryStageInfo
{
    public InstructionsStageInfo()
    {
    }

    /// <summary>
    /// Makes a stage in code with its texts in place. They are assigned before
    /// BuildPartialPropertyGroup is called, the same order as in the other stages that are built
    /// from arguments.
    /// </summary>
    public InstructionsStageInfo(string header, string body)
    {
        HeaderText = header;
        InstructionsText = body;
        this.BuildPartialPropertyGroup();
    }

    public override string DisplayStageTypeText => "Instructions";

    [StringFieldDisplay("Header", "Header", "Instructions")]
    [FieldInfo("The heading that participants read.")]
    public string HeaderText { get; set; } = "";

    [MultiLineStringFieldDisplay("Body", IsMain = true)]
    [FieldInfo("The text that participants read.")]
    public string InstructionsText { get; set; } = "";
}
