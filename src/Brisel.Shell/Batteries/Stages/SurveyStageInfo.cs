/*
 * Holds the settings of a question on a scale, together with its answer. There is no logic here:
 * the attributes tell the editor how to present each text, and Response is tied to a variable
 * through ResponseVariable.
 */
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>A question that is answered on a scale.</summary>
[PropertyChoiceTitle("Likert Scale Survey", "Likert")]
[PropertyChoiceInfo("Participants answer a question on a scale.")]
[FoundBy("questionnaire, rating scale, self-report, opinion, mood, effort")]
[StringFieldDisplay("StageLabel", "Stage Label", "Likert")]
public sealed class SurveyStageInfo : GeneralBatteryStageInfo
{
    public override string DisplayStageTypeText => "Survey";

    [StringFieldDisplay("Header", "Header", "Survey")]
    [FieldInfo("The heading that participants read.")]
    public string HeaderText { get; set; } = "";

    [MultiLineStringFieldDisplay("Question", "Question", "")]
    [FieldInfo("What participants are asked.")]
    public string QuestionText { get; set; } = "";

    /// <summary>
    /// Words for the low end, such as "Not at all", and no number: neither bound limits Response in
    /// this class.
    /// </summary>
    [StringFieldDisplay("LowerBound", "Low Description", "")]
    [FieldInfo("What the low end of the scale means.")]
    public string LowerBoundText { get; set; } = "";

    [StringFieldDisplay("UpperBound", "High Description", "")]
    [FieldInfo("What the high end of the scale means.")]
    public string UpperBoundText { get; set; } = "";

    /// <summary>The answer, as a point on the scale.</summary>
    [OutputField(nameof(ResponseVariable))]
    public int Response { get; set; }

    /// <summary>
    /// The OutputField attribute of Response points here, so the two belong together: one holds the
    /// number, the other the name of its variable. BatteryVariables leaves out variables whose name
    /// is empty.
    /// </summary>
    [DisplayOutputFieldKey(nameof(ResponseVariable)), StringFieldDisplay("Response")]
    [FieldInfo("The point on the scale that was chosen.")]
    public string ResponseVariable { get; set; } = "";
}
