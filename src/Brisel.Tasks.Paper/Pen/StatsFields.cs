using Brisel.Shell;
using Quarl.Mathematics;

namespace Brisel.Tasks.Paper;

internal static class StatsFields
{
    /// <summary>Adds mean, spread and number of what was measured.</summary>
    /// <param name="name">What the fields' names begin with.</param>
    /// <param name="what">What each value is, for the sentence "Mean of …".</param>
    public static void Add<T>(this LogRecord<T> record, string name, string unit, string what, Func<T, StatsAccumulator> stats)
    {
        record.Add($"{name}Avg", unit, $"Mean of {what}.", source => stats(source).Mean, source => stats(source).Count > 0);
        record.Add($"{name}StdDev", unit, "Its standard deviation.", source => stats(source).StdDev, source => stats(source).Count > 1);
        record.Add($"{name}Count", "How many there were.", source => stats(source).Count);
    }

    /// <summary>Adds mean, spread and number of what lasted longer or shorter, and counts accordingly.</summary>
    /// <param name="isMeasured">Where a mean of 0 is none.</param>
    public static void Add<T>(
        this LogRecord<T> record, string name, string unit, string what, Func<T, WeightedStatsAccumulator> stats,
        Func<WeightedStatsAccumulator, bool>? isMeasured = null)
    {
        record.Add($"{name}Avg", unit, $"Mean of {what}, over time.", source => stats(source).Mean, IsMeasured);
        record.Add($"{name}StdDev", unit, "Its standard deviation.", source => stats(source).StdDev, IsMeasured);
        record.Add($"{name}Time", "s", "For how long it was measured.", source => stats(source).Weight);

        bool IsMeasured(T source) => stats(source).Weight > 0 && isMeasured?.Invoke(stats(source)) != false;
    }
}
