/*
 * Turns answered questions into one `Questionnaire` record of the battery log. A caller makes an
 * AnsweredQuestion for each question and hands them to Write with the stage and its start time.
 * Battery lays out the record, and its Answers field sends each question through Describe, which
 * fills in Entry and drops what doesn't apply.
 */
using Quarl.Utility;
using System.Text.Json.Nodes;
using Brisel.Shell;

namespace Brisel.Tasks.Paper;

/// <summary>A question with what was answered. Without an answer its place is -1.</summary>
/// <param name="Title">Only questions of a set have one.</param>
internal sealed record AnsweredQuestion(int Index, string? Title, string Text, int AnswerIndex, string AnswerTitle, string AnswerText)
{
    private const string NoAnswer = "n/a";

    /// <summary>
    /// For a question left unanswered: the place becomes -1 and both answer texts "n/a".
    /// </summary>
    public AnsweredQuestion(int index, string? title, string text) : this(index, title, text, -1, NoAnswer, NoAnswer)
    {
    }

    /// <summary>Null where answers aren't checked.</summary>
    public bool? IsCorrect { get; init; }
}

/// <summary>What questions and question sets write down.</summary>
internal static class QuestionLog
{
    private static readonly LogRecord<(QuestionBaseStageInfo Stage, IEnumerable<AnsweredQuestion> Answers)> Battery =
        new("BatteryLog", "`Questionnaire`: a question, or a set of questions, has been answered.")
        {
            { "Parameters", "The stage's settings.", end => end.Stage.Serialize() },
            { "Answers", "One for each question: see below.", end => new JsonArray([.. end.Answers.Select(Describe)]) },
        };

    /// <summary>
    /// Describe removes two of these fields by name, so a new name for QuestionTitle or IsCorrect
    /// must be changed there too.
    /// </summary>
    private static readonly LogRecord<AnsweredQuestion> Entry =
        new("BatteryLog", "In a record of `Questionnaire`, each of the `Answers` holds:")
        {
            { "QuestionIndex", "The question's place, from 0.", answer => answer.Index },
            { "QuestionTitle", "Its short name, in a set of questions.", answer => answer.Title },
            { "QuestionText", "What was asked.", answer => answer.Text },
            { "AnswerIndex", "The answer's place, from 0; -1 without one.", answer => answer.AnswerIndex, answer => answer.AnswerIndex >= 0 },
            { "AnswerTitle", "Its short name, or \"n/a\".", answer => answer.AnswerTitle },
            { "AnswerText", "What the participant read there, or \"n/a\".", answer => answer.AnswerText },
            { "IsCorrect", "Whether it was right, where answers are checked.", answer => answer.IsCorrect },
        };

    /// <summary>
    /// The entries keep the order in which the caller gives them; Index is written but sorts
    /// nothing.
    /// </summary>
    public static void Write(QuestionBaseStageInfo stage, Moment startTime, IEnumerable<AnsweredQuestion> answers) =>
        LogManager.GetBatteryLog().Write("Questionnaire", startTime, Battery, (stage, answers));

    /// <summary>
    /// A lone question without a check yields neither QuestionTitle nor IsCorrect, rather than
    /// fields that are null.
    /// </summary>
    private static JsonNode Describe(AnsweredQuestion answer)
    {
        var record = Entry.Of(answer);
        if (answer.Title is null) record.Remove("QuestionTitle");
        // Only null drops the field; a wrong answer keeps its false.
        if (answer.IsCorrect is null) record.Remove("IsCorrect");
        return record;
    }
}
