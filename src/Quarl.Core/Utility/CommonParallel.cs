using System.Collections.Concurrent;

namespace Quarl.Utility.Compute;

/// <summary>Loops for heavy arithmetic on at most four threads. Every call returns when all is done.</summary>
public static class CommonParallel
{
    private const int Workers = 4;

    public static ParallelOptions CreateParallelOptions() => new() { MaxDegreeOfParallelism = Workers };

    /// <summary>Covers a range with about as many calls as there are workers.</summary>
    public static void For(int fromInclusive, int toExclusive, Action<int, int> body) =>
        For(fromInclusive, toExclusive, Math.Max(1, (toExclusive - fromInclusive) / Workers), body);

    /// <summary>
    /// Covers a range with calls of <paramref name="body"/> for parts of <paramref name="rangeSize"/> indices, or with
    /// one call on this thread when there aren't two full parts.
    /// </summary>
    public static void For(int fromInclusive, int toExclusive, int rangeSize, Action<int, int> body)
    {
        ArgumentNullException.ThrowIfNull(body);
        ArgumentOutOfRangeException.ThrowIfNegative(fromInclusive);
        ArgumentOutOfRangeException.ThrowIfLessThan(toExclusive, fromInclusive);
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(rangeSize);
        var length = toExclusive - fromInclusive;
        if (length == 0) return;
        if (length / 2 < rangeSize)
        {
            body(fromInclusive, toExclusive);
            return;
        }
        Parallel.ForEach(
            Partitioner.Create(fromInclusive, toExclusive, rangeSize), CreateParallelOptions(), range => body(range.Item1, range.Item2));
    }

    public static void Invoke(params Action[] actions)
    {
        if (actions.Length == 1) actions[0]();
        else if (actions.Length > 1) Parallel.Invoke(CreateParallelOptions(), actions);
    }
}
