using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

/// <summary>What questions and question sets share.</summary>
public abstract class QuestionBaseStageInfo : PaperStageInfo
{
    [StringFieldDisplay("Title", "Question")]
    [FieldInfo("Stands beside the question.")]
    public string TitleText { get; set; } = "";

    protected abstract bool CanBeAnswered { get; }

    public override SettingsFault? FindFault() =>
        CanBeAnswered ? null : Unseen("Please add a question, and the answers to choose from.");
}

[PropertyChoiceTitle("Question: Single", "QuestionSingle")]
[PropertyChoiceInfo("Ask a single question with multiple answer choices.")]
[FoundBy("questionnaire, survey, quiz, yes/no, consent")]
[StringFieldDisplay("StageLabel", "Stage Label", "Question: Single")]
public sealed class QuestionSingleStageInfo : QuestionBaseStageInfo
{
    public override string DisplayStageTypeText => "Single Question";

    [StringFieldDisplay("Question", "")]
    [FieldInfo("What participants are asked.")]
    public string QuestionText { get; set; } = "";

    /// <summary>The title of the answer that was chosen.</summary>
    [OutputField(nameof(AnswerVariable))] public string Answer { get; internal set; } = "";
    [DisplayOutputFieldKey(nameof(AnswerVariable)), StringFieldDisplay("Answer Variable", "")]
    [FieldInfo("The name of the answer that was chosen.")]
    public string AnswerVariable { get; set; } = "";

    [OutputField(nameof(QuestionVariable))] public string Question => QuestionText;
    [DisplayOutputFieldKey(nameof(QuestionVariable)), StringFieldDisplay("Question Variable", "")]
    [FieldInfo("The question itself.")]
    public string QuestionVariable { get; set; } = "";

    [PropertyGroupList("Answers")]
    [AppendAddition(typeof(AnswerStageElement))]
    [PropertyGroupInfo("What people can choose from.")]
    public List<AnswerStageElement> Answers { get; set; } = [];

    [AppendSelection(typeof(NoAnswerCheckType), typeof(CorrectAnswerCheckType))]
    public IAnswerCheckType AnswerCheckType { get; set; } = null!;

    protected override bool CanBeAnswered => Answers.Count > 0;

    public override IEnumerable<string>? GetPossibleTexts(string variable) =>
        variable == AnswerVariable ? Answers.Select(answer => answer.AnswerTitle) : variable == QuestionVariable ? [QuestionText] : null;
}

[PropertyGroupTitle("Answer Stage Element")]
[PropertyChoiceTitle("Answer Choice")]
[PropertyChoiceInfo("One answer to choose from.")]
public sealed class AnswerStageElement : CommonPropertyGroup, IVerifiedGroup
{
    [PropertyGroupItemTitle("ItemTitle")]
    [FieldInfo("A short name for logs. Participants don't see it.")]
    public string AnswerTitle { get; set; } = "";

    [NamesItem]
    [StringFieldDisplay("Answer Text", "")]
    [FieldInfo("What participants read on the button.")]
    public string AnswerText { get; set; } = "";

    public SettingsFault? FindFault() => FindBlank(this, nameof(AnswerText));

    internal static SettingsFault? FindBlank(IPropertyGroup answer, string field)
    {
        var property = answer.GetType().GetProperty(field)!;
        return string.IsNullOrWhiteSpace((string?)property.GetValue(answer))
            ? new("Without a text, participants see an empty button.") { Field = property, LetsRun = true }
            : null;
    }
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
public sealed class CorrectAnswerCheckType : CommonPropertyGroup, IAnswerCheckType, IVerifiedGroup
{
    [NameOfItem]
    [StringFieldDisplay("Correct Answer", "")]
    [FieldInfo("The name of the right answer, as the log has it.")]
    public string CorrectAnswerTitle { get; set; } = "";

    public SettingsFault? FindFault()
    {
        if (GetParent() is not QuestionSingleStageInfo { Answers: { Count: > 0 } answers }) return null;
        string[] names = [.. answers.Select(answer => answer.AnswerTitle)];
        var lack = CorrectAnswerTitle == "" ? "the right answer isn't named" : $"no answer has the name \"{CorrectAnswerTitle}\"";
        return names.Contains(CorrectAnswerTitle) ? null
            : new($"Everybody is told that they were wrong, since {lack}. There are \"{string.Join("\", \"", names)}\".")
            {
                Field = GetType().GetProperty(nameof(CorrectAnswerTitle)),
                LetsRun = true,
            };
    }
}
