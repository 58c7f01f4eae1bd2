using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

/// <summary>What questions and question sets share.</summary>
public abstract class QuestionBaseStageInfo : PaperStageInfo
{
    [StringFieldDisplay("Title", "Question")]
    public string TitleText { get; set; } = "";
}

[PropertyChoiceTitle("Question: Single", "QuestionSingle")]
[PropertyChoiceInfo("Ask a single question with multiple answer choices.")]
[StringFieldDisplay("StageLabel", "Stage Label", "Question: Single")]
public sealed class QuestionSingleStageInfo : QuestionBaseStageInfo
{
    public override string DisplayStageTypeText => "Single Question";

    [StringFieldDisplay("Question", "")]
    public string QuestionText { get; set; } = "";

    /// <summary>The title of the answer that was chosen.</summary>
    [OutputField(nameof(AnswerVariable))] public string Answer { get; internal set; } = "";
    [DisplayOutputFieldKey(nameof(AnswerVariable)), StringFieldDisplay("Answer Variable", "")] public string AnswerVariable { get; set; } = "";

    [OutputField(nameof(QuestionVariable))] public string Question => QuestionText;
    [DisplayOutputFieldKey(nameof(QuestionVariable)), StringFieldDisplay("Question Variable", "")] public string QuestionVariable { get; set; } = "";

    /// <summary>Without any, there is nothing to ask, and the battery goes on.</summary>
    [PropertyGroupList("Answers")]
    [AppendAddition(typeof(AnswerStageElement))]
    public List<AnswerStageElement> Answers { get; set; } = [];

    [AppendSelection(typeof(NoAnswerCheckType), typeof(CorrectAnswerCheckType))]
    public IAnswerCheckType AnswerCheckType { get; set; } = null!;
}

[PropertyGroupTitle("Answer Stage Element")]
[PropertyChoiceTitle("Answer Choice")]
[PropertyChoiceInfo("One answer to choose from.")]
public sealed class AnswerStageElement : CommonPropertyGroup
{
    /// <summary>A short name, for logs and scripts.</summary>
    [PropertyGroupItemTitle("ItemTitle")]
    public string AnswerTitle { get; set; } = "";

    [StringFieldDisplay("Answer Text", "")]
    public string AnswerText { get; set; } = "";
}

[PropertyGroupTitle("Answer Check Type", "AnswerCheckType")]
[PropertyGroupInfo("How answers are checked.")]
public interface IAnswerCheckType : IPropertyGroup;

[PropertyChoiceTitle("No answer check", "NoAnswerCheck")]
[PropertyChoiceInfo("Participants learn nothing about their answers.")]
public sealed class NoAnswerCheckType : CommonPropertyGroup, IAnswerCheckType;

/// <summary>The participant learns whether their answer was right.</summary>
[PropertyChoiceTitle("Correct answer check", "CorrectAnswerCheck")]
[PropertyChoiceInfo("Participants learn whether they were right.")]
public sealed class CorrectAnswerCheckType : CommonPropertyGroup, IAnswerCheckType
{
    /// <summary>The title of the right answer.</summary>
    [StringFieldDisplay("Correct Answer", "")]
    public string CorrectAnswerTitle { get; set; } = "";
}
