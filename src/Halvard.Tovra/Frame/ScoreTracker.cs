namespace Halvard.Tovra;

/// <summary>Counts the points of one section, and how many right answers follow each other.</summary>
/// <param name="events">How many answers can earn points.</param>
internal sealed class ScoreTracker(int events)
{
    private const int FullScore = 10000;
    private const int Loss = 500;

    // In milliseconds.
    private const int SlowAnswer = 1000;
    private const int LeastBonus = 200;

    private readonly int pointsForEach = events == 0 ? 0 : FullScore / events;

    public int Total { get; private set; }

    public int Streak { get; private set; }

    /// <summary>The points that a trial has brought.</summary>
    /// <param name="isTarget">Whether there was something to press for. To leave the rest alone is right, but earns nothing.</param>
    public int Count(AnswerResult result, int responseTime, bool isTarget = true)
    {
        if (result != AnswerResult.Correct) Streak = 0;
        else if (isTarget) Streak++;
        return Add(result switch
        {
            AnswerResult.Correct when isTarget => pointsForEach + Math.Max(SlowAnswer - responseTime, LeastBonus) * (Streak - 1),
            AnswerResult.Correct or AnswerResult.LateAnswer => 0,
            _ => -Loss,
        });
    }

    /// <summary>Each part of a section has streaks of its own.</summary>
    public void BeginPart() => Streak = 0;

    /// <summary>Something was done right that has no part in the streak.</summary>
    public int CountApart() => Add(pointsForEach);

    private int Add(int points)
    {
        points = points / 10 * 10;
        Total += points;
        return points;
    }
}
