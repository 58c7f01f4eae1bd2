using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

[PropertyChoiceTitle("Question: Multi", "QuestionMulti")]
[PropertyChoiceInfo("Ask multiple questions all with the same answer choices.")]
[StringFieldDisplay("StageLabel", "Stage Label", "Question: Multi")]
public sealed class QuestionMultiStageInfo : QuestionBaseStageInfo
{
    public override string DisplayStageTypeText => "Multiple Question";

    [StringFieldDisplay("Grid Instructions", "")]
    public string GridInstructions { get; set; } = "";

    /// <summary>Whether all questions stand on one sheet, where the window is wide enough. Otherwise one follows the other.</summary>
    [BoolDisplay("Use Grid Layout", initial: true)]
    public bool GridLayout { get; set; }

    [OutputField(nameof(QuestionsVariable))] public List<string> QuestionTexts { get; internal set; } = [];
    [DisplayOutputFieldKey(nameof(QuestionsVariable)), StringFieldDisplay("Questions Variable", "")] public string QuestionsVariable { get; set; } = "";

    /// <summary>The text of the answer to each question.</summary>
    [OutputField(nameof(AnswersVariable))] public List<string> AnswerTexts { get; internal set; } = [];
    [DisplayOutputFieldKey(nameof(AnswersVariable)), StringFieldDisplay("Answers Variable", "")] public string AnswersVariable { get; set; } = "";

    [PropertyGroupList("Questions")]
    [AppendAddition(typeof(MultiQuestionStageElement), typeof(MultiAnswerStageElement))]
    public List<CommonPropertyGroup> QuestionsAndAnswers { get; set; } = [];
}

[PropertyGroupTitle("Question Stage Element")]
[PropertyChoiceTitle("Question Choice")]
[PropertyChoiceInfo("One question with its answers.")]
public sealed class MultiQuestionStageElement : CommonPropertyGroup
{
    /// <summary>A short name, for logs.</summary>
    [PropertyGroupItemTitle("ItemTitle")]
    public string QuestionTitle { get; set; } = "";

    [StringFieldDisplay("Question Text", "")]
    public string QuestionText { get; set; } = "";
}

/// <summary>An answer that can be given to each of the questions.</summary>
[PropertyGroupTitle("Answer Stage Element")]
[PropertyChoiceTitle("Answer Choice")]
[PropertyChoiceInfo("One answer to choose from.")]
public sealed class MultiAnswerStageElement : CommonPropertyGroup
{
    /// <summary>A short name, for logs and for the buttons of the grid.</summary>
    [PropertyGroupItemTitle("ItemTitle")]
    public string AnswerTitle { get; set; } = "";

    [StringFieldDisplay("Answer Text", "")]
    public string AnswerText { get; set; } = "";
}
