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
        record.Add($"{name}Avg", unit, $"Mean of {what}.", source => stats(source).Mean);
        record.Add($"{name}StdDev", unit, "Its standard deviation.", source => stats(source).StdDev);
        record.Add($"{name}Count", "How many there were.", source => stats(source).Count);
    }

    /// <summary>The same for what lasted longer or shorter, and counts accordingly.</summary>
    public static void Add<T>(this LogRecord<T> record, string name, string unit, string what, Func<T, WeightedStatsAccumulator> stats)
    {
        record.Add($"{name}Avg", unit, $"Mean of {what}, over time.", source => stats(source).Mean);
        record.Add($"{name}StdDev", unit, "Its standard deviation.", source => stats(source).StdDev);
        record.Add($"{name}Time", "s", "For how long it was measured.", source => stats(source).Weight);
    }
}
