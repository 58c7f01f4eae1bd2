/*
 * Holds a heading, a body and a list of lines, each pairing a label with the script variable whose
 * value it shows. UpdateStateVarRectifier lists these variables as needed, so that a battery can
 * tell which ones nothing provides, and FindFault checks that each line is filled in.
 */
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>Shows the values of script variables.</summary>
[PropertyChoiceTitle("Report")]
[PropertyChoiceInfo("Participants read results of earlier stages.")]
[FoundBy("score, feedback, thanks")]
[StringFieldDisplay("StageLabel", "Stage Label", "Report")]
public sealed class ReportStageInfo : GeneralBatteryStageInfo
{
    public override string DisplayStageTypeText => "Report";

    [StringFieldDisplay("Header", "Header", "Report")]
    [FieldInfo("The heading that participants read.")]
    public string HeaderText { get; set; } = "";

    [MultiLineStringFieldDisplay("Body", "Body", "")]
    [FieldInfo("More words above the results.")]
    public string BodyText { get; set; } = "";

    [PropertyGroupList("Elements")]
    [AppendAddition(typeof(ReportStageElement))]
    [PropertyGroupInfo("The results that participants read.")]
    public List<ReportStageElement> Elements { get; set; } = [];

    public override void UpdateStateVarRectifier(InputRectificationContainer rectifier)
    {
        // Two lines may show the same variable, and the check keeps its name from being listed
        // twice. InputStageInfo makes one question for each listed name, and its keys must differ.
        // Only the name is added here, so a report says nothing about the type.
        foreach (var element in Elements)
            if (!rectifier.UnsatisfiedVariables.Contains(element.Key)) rectifier.UnsatisfiedVariables.Add(element.Key);
        StagePrecursor.UpdateStateVarRectifier(rectifier);
    }

    /// <summary>
    /// Unlike the input form, this allows the same key on several lines. A report without lines
    /// passes, and LetsRun is set, so the fault doesn't stop the battery.
    /// </summary>
    public override SettingsFault? FindFault() => Elements.TrueForAll(element => element is { Key.Length: > 0, LabelText.Length: > 0 })
        ? null
        : new("Every element needs a text and, as its key, the name of a variable.") { LetsRun = true, HoldsForm = true };
}

/// <summary>One line of the report.</summary>
[PropertyGroupTitle("Report Stage Element")]
[PropertyChoiceTitle("Report Value")]
[PropertyChoiceInfo("One line of the report.")]
public sealed class ReportStageElement : CommonPropertyGroup
{
    [PropertyGroupItemTitle("ItemTitle")]
    [FieldInfo("What participants read before the result.")]
    public string LabelText { get; set; } = "";

    /// <summary>
    /// Marked as read, since the report shows the variable and doesn't fill it.
    /// </summary>
    [StringFieldDisplay("Key")]
    [VariableName(IsRead = true)]
    [FieldInfo("The name of the result that the line shows.")]
    public string Key { get; set; } = "";
}
