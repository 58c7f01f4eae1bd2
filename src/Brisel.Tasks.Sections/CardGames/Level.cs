namespace Brisel.Tasks.Sections;

/// <summary>How far somebody has got in a game. Right answers lead up, and two wrong ones lead down.</summary>
/// <param name="answersToRise">
/// How many right answers a level takes. Answers are counted from the last change on, so with 2, the best of three decide.
/// </param>
internal sealed class Level(int answersToRise)
{
    private const int AnswersToFall = 2;

    private int right;
    private int wrong;

    public int Current { get; private set; } = 1;

    /// <summary>The highest so far.</summary>
    public int Best { get; private set; } = 1;

    public void Count(bool isRight)
    {
        if (isRight ? ++right < answersToRise : ++wrong < AnswersToFall) return;
        (right, wrong) = (0, 0);
        Current = isRight ? Current + 1 : Math.Max(1, Current - 1);
        Best = Math.Max(Best, Current);
    }
}
