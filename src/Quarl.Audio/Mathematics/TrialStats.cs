/*
 * Tallies trials by outcome and keeps running means of their reaction times. Each response feeds
 * both the joint accumulator and that of its outcome, so the joint mean weighs responses equally:
 * one hit at 300 and three misses at 500 give 450, not 400.
 */
namespace Quarl.Mathematics;

/// <summary>How the trials of one kind went.</summary>
public sealed class TrialStats
{
    private readonly StatsAccumulator reactionTimes = new();
    private readonly StatsAccumulator hitReactionTimes = new();
    private readonly StatsAccumulator missReactionTimes = new();

    public int Hits { get; private set; }

    public int Misses { get; private set; }

    public int NoResponses { get; private set; }

    public int Trials => Hits + Misses + NoResponses;

    public double HitAccuracy => GeneralMath.Accuracy(Hits, Trials);

    /// <summary>Of hits and misses, in the unit that the times came in; 0 without any.</summary>
    public double AverageReactionTime => reactionTimes.Mean;

    public double HitAverageReactionTime => hitReactionTimes.Mean;

    public double MissAverageReactionTime => missReactionTimes.Mean;

    public void Hit(double reactionTime)
    {
        // Counts even when the time is not finite. The accumulators leave such a time out, so a
        // mean can rest on fewer values than this count.
        Hits++;
        reactionTimes.Append(reactionTime);
        hitReactionTimes.Append(reactionTime);
    }

    public void Miss(double reactionTime)
    {
        Misses++;
        reactionTimes.Append(reactionTime);
        missReactionTimes.Append(reactionTime);
    }

    public void NoResponse() => NoResponses++;
}
