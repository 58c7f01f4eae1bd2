using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>A question that is answered on a scale.</summary>
[PropertyChoiceTitle("Likert Scale Survey", "Likert")]
[PropertyChoiceInfo("Participants answer a question on a scale.")]
[StringFieldDisplay("StageLabel", "Stage Label", "Likert")]
public sealed class SurveyStageInfo : GeneralBatteryStageInfo
{
    public override string DisplayStageTypeText => "Survey";

    [StringFieldDisplay("Header", "Header", "Survey")]
    public string HeaderText { get; set; } = "";

    [MultiLineStringFieldDisplay("Question", "Question", "")]
    public string QuestionText { get; set; } = "";

    [StringFieldDisplay("LowerBound", "Low Description", "")]
    public string LowerBoundText { get; set; } = "";

    [StringFieldDisplay("UpperBound", "High Description", "")]
    public string UpperBoundText { get; set; } = "";

    /// <summary>The answer, as a point on the scale.</summary>
    [OutputField(nameof(ResponseVariable))]
    public int Response { get; set; }

    [DisplayOutputFieldKey(nameof(ResponseVariable)), StringFieldDisplay("Response")]
    public string ResponseVariable { get; set; } = "";
}
