using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

[PropertyChoiceTitle("Question: Multi", "QuestionMulti")]
[PropertyChoiceInfo("Ask multiple questions all with the same answer choices.")]
[FoundBy("questionnaire, survey, inventory, items, self-report, grid, matrix")]
[StringFieldDisplay("StageLabel", "Stage Label", "Question: Multi")]
public sealed class QuestionMultiStageInfo : QuestionBaseStageInfo
{
    public override string DisplayStageTypeText => "Multiple Question";

    [StringFieldDisplay("Grid Instructions", "")]
    [FieldInfo("Stands above all questions.")]
    public string GridInstructions { get; set; } = "";

    [BoolDisplay("Use Grid Layout", initial: true)]
    [FieldInfo("On: all questions stand on one sheet, if the window is wide enough. Off: they come one after another.")]
    public bool GridLayout { get; set; }

    [OutputField(nameof(QuestionsVariable))] public List<string> QuestionTexts { get; internal set; } = [];
    [DisplayOutputFieldKey(nameof(QuestionsVariable)), StringFieldDisplay("Questions Variable", "")]
    [FieldInfo("The texts of all questions, as a list.")]
    public string QuestionsVariable { get; set; } = "";

    /// <summary>The text of the answer to each question.</summary>
    [OutputField(nameof(AnswersVariable))] public List<string> AnswerTexts { get; internal set; } = [];
    [DisplayOutputFieldKey(nameof(AnswersVariable)), StringFieldDisplay("Answers Variable", "")]
    [FieldInfo("The text of the answer to each question, as a list.")]
    public string AnswersVariable { get; set; } = "";

    [PropertyGroupList("Questions")]
    [AppendAddition(typeof(MultiQuestionStageElement), typeof(MultiAnswerStageElement))]
    [PropertyGroupInfo("All questions, and the answers that can be given to each of them.")]
    public List<CommonPropertyGroup> QuestionsAndAnswers { get; set; } = [];

    protected override bool CanBeAnswered =>
        QuestionsAndAnswers.Exists(element => element is MultiQuestionStageElement) && QuestionsAndAnswers.Exists(element => element is MultiAnswerStageElement);

    public override IEnumerable<string>? GetPossibleTexts(string variable) =>
        variable == AnswersVariable ? QuestionsAndAnswers.OfType<MultiAnswerStageElement>().Select(answer => answer.AnswerText)
        : variable == QuestionsVariable ? QuestionsAndAnswers.OfType<MultiQuestionStageElement>().Select(question => question.QuestionText)
        : null;
}

[PropertyGroupTitle("Question Stage Element")]
[PropertyChoiceTitle("Question Choice")]
[PropertyChoiceInfo("One question. Its answers are those of all questions: add each as an \"Answer Choice\".")]
public sealed class MultiQuestionStageElement : CommonPropertyGroup
{
    [PropertyGroupItemTitle("ItemTitle")]
    [FieldInfo("A short name for logs. Participants don't see it.")]
    public string QuestionTitle { get; set; } = "";

    [StringFieldDisplay("Question Text", "")]
    [FieldInfo("What participants are asked.")]
    public string QuestionText { get; set; } = "";
}

/// <summary>An answer that can be given to each of the questions.</summary>
[PropertyGroupTitle("Answer Stage Element")]
[PropertyChoiceTitle("Answer Choice")]
[PropertyChoiceInfo("One answer that can be given to each question.")]
public sealed class MultiAnswerStageElement : CommonPropertyGroup, IVerifiedGroup
{
    [PropertyGroupItemTitle("ItemTitle")]
    [FieldInfo("For logs, and in short on the sheet with all questions.")]
    public string AnswerTitle { get; set; } = "";

    [NamesItem]
    [StringFieldDisplay("Answer Text", "")]
    [FieldInfo("What participants read.")]
    public string AnswerText { get; set; } = "";

    public SettingsFault? FindFault() => AnswerStageElement.FindBlank(this, nameof(AnswerText));
}
