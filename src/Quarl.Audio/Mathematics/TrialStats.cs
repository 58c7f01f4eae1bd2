using System.Text.Json.Nodes;

namespace Quarl.Mathematics;

/// <summary>How the trials of one kind went.</summary>
public sealed class TrialStats(string name)
{
    private StatsAccumulator reactionTimes = new();
    private StatsAccumulator hitReactionTimes = new();
    private StatsAccumulator missReactionTimes = new();

    /// <summary>What the keys of the summary begin with.</summary>
    public string Name { get; } = name;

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

    public void Reset()
    {
        (Hits, Misses, NoResponses) = (0, 0, 0);
        (reactionTimes, hitReactionTimes, missReactionTimes) = (new(), new(), new());
    }

    public void AddSummary(JsonObject obj)
    {
        obj.Add(Name + "Hits", Hits);
        obj.Add(Name + "Misses", Misses);
        obj.Add(Name + "NoResponses", NoResponses);
        obj.Add(Name + "Accuracy", HitAccuracy);
        obj.Add(Name + "AverageReactionTime", AverageReactionTime);
        obj.Add(Name + "HitAverageReactionTime", HitAverageReactionTime);
        obj.Add(Name + "MissAverageReactionTime", MissAverageReactionTime);
    }
}
