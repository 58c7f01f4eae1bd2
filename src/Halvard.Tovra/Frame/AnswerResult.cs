namespace Halvard.Tovra;

internal enum AnswerResult
{
    Unanswered,

    /// <summary>The right answer, after the time for it.</summary>
    LateAnswer,

    Correct,
    Wrong,
}
