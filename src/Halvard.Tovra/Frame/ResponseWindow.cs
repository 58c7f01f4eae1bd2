namespace Halvard.Tovra;

/// <summary>
/// The time that an answer may take. Who answers in time gets less and less, who doesn't gets more: so the game is as hard for
/// everybody.
/// </summary>
/// <param name="milliseconds">How long it is at first.</param>
internal sealed class ResponseWindow(int milliseconds)
{
    public const int Usual = 800;
    public const int Shortest = 150;
    public const int StepAfterCorrect = 10;
    public const int StepAfterOthers = 40;

    /// <summary>Added to the time that people took in practice.</summary>
    public const int Allowance = 100;

    private int step;

    public int Milliseconds { get; private set; } = milliseconds;

    /// <summary>The steps grow as long as they lead the same way.</summary>
    public void Adapt(AnswerResult result)
    {
        step = result == AnswerResult.Correct ? Math.Min(step, 0) - StepAfterCorrect : Math.Max(step, 0) + StepAfterOthers;
        Milliseconds = Math.Max(Shortest, Milliseconds + step);
    }

    /// <param name="responseTime">In milliseconds, from the press itself.</param>
    public AnswerResult Judge(bool isRight, double responseTime) =>
        !isRight ? AnswerResult.Wrong : responseTime < Milliseconds ? AnswerResult.Correct : AnswerResult.LateAnswer;
}
