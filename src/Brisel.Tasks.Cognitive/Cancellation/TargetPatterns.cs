using System.Numerics;
using Quarl.DataStructures.Generic;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// Where the targets stand in the rows of a cancellation task: three to five of them in a row, never three side by side.
/// </summary>
public static class TargetPatterns
{
    public const int Places = 8;

    private const int FewestTargets = 3;
    private const int MostTargets = 5;

    /// <summary>
    /// The patterns of a set of rows, in a random order. Together they have four targets a row: as many rows have five as have
    /// three. A pattern comes back only when all others with as many targets have been there.
    /// </summary>
    public static List<bool[]> ForRows(int rows)
    {
        var patterns = new DepletableBag<bool[]>[MostTargets + 1];
        for (var targets = FewestTargets; targets <= MostTargets; targets++) patterns[targets] = new(AllWith(targets), autoRefill: true);
        return [.. NumbersOfTargets(rows).Select(targets => patterns[targets].PopNext())];
    }

    /// <summary>Another pattern with as many targets, for whoever has seen this one.</summary>
    public static bool[] Replace(bool[] pattern)
    {
        bool[][] others = [.. AllWith(pattern.Count(isTarget => isTarget)).Where(other => !other.SequenceEqual(pattern))];
        return others[Chance.Shared.Next(others.Length)];
    }

    /// <summary>A row to begin with.</summary>
    public static bool[] WithOneTarget(int places = Places)
    {
        var pattern = new bool[places];
        pattern[Chance.Shared.Next(places)] = true;
        return pattern;
    }

    private static int[] NumbersOfTargets(int rows)
    {
        if (rows < 2) return [.. Enumerable.Repeat(FewestTargets, rows)];
        var pairs = Chance.Shared.Next(1, rows / 2 + 1);
        return Enumerable.Repeat(FewestTargets, pairs)
            .Concat(Enumerable.Repeat(MostTargets, pairs))
            .Concat(Enumerable.Repeat((FewestTargets + MostTargets) / 2, rows - 2 * pairs))
            .Shuffled();
    }

    /// <summary>Each bit of a number is a place.</summary>
    private static IEnumerable<bool[]> AllWith(int targets) =>
        from bits in Enumerable.Range(0, 1 << Places)
        where BitOperations.PopCount((uint)bits) == targets && (bits & bits >> 1 & bits >> 2) == 0
        select Enumerable.Range(0, Places).Select(place => (bits >> place & 1) == 1).ToArray();
}
