namespace Brisel.Tasks.Cognitive;

/// <summary>What was right and wrong in a row of a cancellation task, or in several together.</summary>
/// <param name="FalseAlarms">Tapped, though they were no targets.</param>
/// <param name="CorrectRejections">Rightly left alone.</param>
/// <param name="PerfectRows">Rows in which every target was tapped and nothing else.</param>
public readonly record struct CancellationScore(
    int Hits, int Misses, int FalseAlarms, int CorrectRejections, int Rows, int PerfectRows)
{
    /// <summary>From 0 to 1. The accuracy of nothing is 0.</summary>
    public double HitAccuracy => Hits == 0 ? 0 : (double)Hits / (Hits + Misses + FalseAlarms);

    /// <summary>Whether there was anything to be right or wrong about.</summary>
    public bool HasAccuracy => Hits + Misses + FalseAlarms > 0;

    public int ConcentrationPerformance => Hits - FalseAlarms;

    public int Pictures => TargetPatterns.Places * Rows;

    public int TotalPerformance => Pictures - Misses - FalseAlarms;

    public static CancellationScore operator +(CancellationScore one, CancellationScore other) => new(
        one.Hits + other.Hits, one.Misses + other.Misses, one.FalseAlarms + other.FalseAlarms,
        one.CorrectRejections + other.CorrectRejections, one.Rows + other.Rows, one.PerfectRows + other.PerfectRows);

    /// <param name="targets">For each place whether a target stands there.</param>
    /// <param name="tapped">The places that were tapped.</param>
    public static CancellationScore OfRow(IReadOnlyList<bool> targets, IReadOnlyCollection<int> tapped)
    {
        var hits = tapped.Count(place => targets[place]);
        var misses = targets.Count(isTarget => isTarget) - hits;
        var falseAlarms = tapped.Count - hits;
        return new(hits, misses, falseAlarms, targets.Count - hits - misses - falseAlarms, 1, misses + falseAlarms == 0 ? 1 : 0);
    }
}
