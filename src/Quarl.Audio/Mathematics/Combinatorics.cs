using Quarl.Host;

namespace Quarl.Mathematics;

public static class Combinatorics
{
    /// <summary>All lists of that length that can be made of the indexes, repetitions included, in random order.</summary>
    public static IEnumerable<List<int>> AllCombinationsGenerator(IReadOnlyList<int> indexes, int outputSize)
    {
        if (outputSize < 1) yield break;
        int[] shuffled = [.. indexes];
        Chance.Shared.Shuffle(shuffled);
        foreach (var last in shuffled)
        {
            if (outputSize == 1) yield return [last];
            foreach (var beginning in AllCombinationsGenerator(indexes, outputSize - 1)) yield return [.. beginning, last];
        }
    }
}
