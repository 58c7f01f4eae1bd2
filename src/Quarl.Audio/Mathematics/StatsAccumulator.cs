using Quarl.Host;

namespace Quarl.Mathematics;

/// <summary>The mean and spread of values as they come in, without keeping them.</summary>
public sealed class StatsAccumulator
{
    private bool isBadValueReported;

    public double Mean { get; set; }

    /// <summary>The sum of squared deviations from the mean.</summary>
    public double Mean2 { get; set; }

    public int Count { get; set; }

    /// <summary>Of the population that the values are a sample of.</summary>
    public double Variance => Count < 2 ? 0 : Mean2 / (Count - 1);

    public double StdDev => Math.Sqrt(Variance);

    /// <summary>Adds a value. One that is not a number is left out, and reported once.</summary>
    public void Append(double v)
    {
        if (!double.IsFinite(v))
        {
            if (!isBadValueReported) Log.Error($"Invalid Value submitted to StatsAccumulator.Append: {v}");
            isBadValueReported = true;
            return;
        }

        var deviation = v - Mean;
        Count++;
        Mean += deviation / Count;
        Mean2 += deviation * (v - Mean);
    }
}

/// <summary>The mean and spread of values that count more or less, for instance by the time that they lasted.</summary>
public sealed class WeightedStatsAccumulator
{
    private bool isBadValueReported;
    private bool isBadWeightReported;

    public double Mean { get; set; }

    /// <summary>The weighted sum of squared deviations from the mean.</summary>
    public double Mean2 { get; set; }

    public double Weight { get; set; }

    public double Variance => Weight > 0 ? Mean2 / Weight : 0;

    public double StdDev => Math.Sqrt(Variance);

    /// <summary>Adds a value. One that is not a number, or has no weight to speak of, is left out and reported once.</summary>
    public void Append(double v, double w)
    {
        if (!double.IsFinite(v))
        {
            if (!isBadValueReported) Log.Error($"Invalid Value submitted to WeightedStatsAccumulator.Append: {v}");
            isBadValueReported = true;
            return;
        }

        if (!double.IsFinite(w) || w < 0)
        {
            if (!isBadWeightReported) Log.Error($"Invalid Weight submitted to WeightedStatsAccumulator.Append: {w}");
            isBadWeightReported = true;
            return;
        }

        if (w == 0) return;
        var deviation = v - Mean;
        Weight += w;
        Mean += w / Weight * deviation;
        Mean2 += w * deviation * (v - Mean);
    }
}
