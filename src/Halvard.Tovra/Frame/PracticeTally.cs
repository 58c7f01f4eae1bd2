namespace Halvard.Tovra;

/// <summary>Whether somebody has understood the game: four fifths of the trials were right, and each kind of them at least once.</summary>
internal sealed class PracticeTally
{
    private readonly List<(bool IsTarget, bool IsGood)> trials = [];
    private readonly List<int> responseTimes = [];

    public bool IsPassed =>
        5 * trials.Count(trial => trial.IsGood) >= 4 * trials.Count
        && trials.GroupBy(trial => trial.IsTarget).All(kind => kind.Any(trial => trial.IsGood));

    /// <summary>The median of all response times in milliseconds; null without any.</summary>
    public int? MedianTime
    {
        get
        {
            int[] sorted = [.. responseTimes.Order()];
            return sorted.Length == 0 ? null : (sorted[(sorted.Length - 1) / 2] + sorted[sorted.Length / 2]) / 2;
        }
    }

    /// <param name="responseTime">In milliseconds; null if nothing was pressed.</param>
    public void Add(AnswerResult result, int? responseTime, bool isTarget = true)
    {
        trials.Add((isTarget, result == AnswerResult.Correct));
        if (responseTime is { } time) responseTimes.Add(time);
    }
}
