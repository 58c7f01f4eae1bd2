using System.Diagnostics.CodeAnalysis;
using Quarl.Host;

namespace Quarl.Extensions;

public static class ListExtension
{
    /// <summary>An index at random, or -1 for an empty list.</summary>
    public static int RandomIndex<T>(this IReadOnlyList<T> list) => list.Count < 1 ? -1 : Chance.Shared.Next(0, list.Count);

    /// <summary>An element at random. An empty list is an error in the log and gives the default.</summary>
    public static T RandomValue<T>(this IReadOnlyList<T> list)
    {
        if (list.Count > 0) return list[list.RandomIndex()];
        Log.Error("Received list of length 0 which doesn't allow for random value, returning default value");
        return default!;
    }

    /// <summary>An element at random, but none whose index is excluded. An empty list is an error in the log and gives the default.</summary>
    public static T RandomValue<T>(this IReadOnlyList<T> list, int[] excludeIndices)
    {
        if (list.Count == 0) return list.RandomValue();
        var allowed = list.Indexes().Where(index => !excludeIndices.Contains(index)).ToList();
        if (allowed.Count > 0) return list[allowed.RandomValue()];
        Log.Error("Received array of excludedIndices that does not allow for any values to be returned, returning default value");
        return default!;
    }

    /// <summary>Shuffles in place.</summary>
    public static void Shuffle<T>(this IList<T> list) => Shuffle(list, Chance.Shared, list.Count - 1);

    /// <summary>
    /// Shuffles in place with a generator of the caller's. The last draw moves nothing, but what the generator gives
    /// afterwards depends on it.
    /// </summary>
    public static void Shuffle<T>(this IList<T> list, Random randomizer) => Shuffle(list, randomizer, list.Count);

    public static T[] Shuffled<T>(this IEnumerable<T> source)
    {
        T[] shuffled = [.. source];
        Shuffle(shuffled);
        return shuffled;
    }

    public static int LastIndex<T>(this IReadOnlyList<T> list) => list.Count - 1;

    public static T LastVal<T>(this IReadOnlyList<T> list) => list[list.LastIndex()];

    public static void Swap<T>(this IList<T> list, int indexA, int indexB) => (list[indexA], list[indexB]) = (list[indexB], list[indexA]);

    /// <summary>Whether both hold equal elements in the same order.</summary>
    public static bool ListsEquivalent<T>(this IReadOnlyList<T> a, IReadOnlyList<T> b) => a.SequenceEqual(b);

    /// <summary>A hash that depends on the order of the elements.</summary>
    public static int GetSequenceHashCode<T>(this IReadOnlyList<T> sequence) =>
        sequence.Aggregate(19, (hash, element) => unchecked(hash * 31 + (element?.GetHashCode() ?? 0)));

    public static int[] Indexes<T>(this IReadOnlyList<T> list) => [.. Enumerable.Range(0, list.Count)];

    /// <summary>Adds an item that the list doesn't hold yet, and tells whether it did.</summary>
    public static bool SetAdd<T>(this IList<T> list, T item)
    {
        if (list.Contains(item)) return false;
        list.Add(item);
        return true;
    }

    /// <summary>Removes every copy of an item, and tells whether there was one.</summary>
    public static bool SetSub<T>(this List<T> list, T item) =>
        list.RemoveAll(element => EqualityComparer<T>.Default.Equals(element, item)) > 0;

    /// <summary>The largest element; the default for an empty list.</summary>
    public static T Max<T>(this List<T> list, bool verbose = false) => IsEmpty(list, verbose) ? default! : Enumerable.Max(list)!;

    /// <summary>The smallest element; the default for an empty list.</summary>
    public static T Min<T>(this List<T> list, bool verbose = false) => IsEmpty(list, verbose) ? default! : Enumerable.Min(list)!;

    /// <summary>A new list with the same elements and capacity.</summary>
    public static List<T> ShallowClone<T>(this List<T> list)
    {
        var clone = new List<T>(list.Capacity);
        clone.AddRange(list);
        return clone;
    }

    /// <summary>Writes the elements to the log, a line each.</summary>
    public static void PrintSelf<T>(this IReadOnlyList<T> list)
    {
        for (var i = 0; i < list.Count; i++) Log.Info($"{i}) {list[i]}");
    }

    public static List<T> FindAllInstancesOf<T>(this List<T> list, T value) =>
        list.FindAll(element => EqualityComparer<T>.Default.Equals(element, value));

    public static string Join<T>(this List<T> list, string separator = ",") => string.Join(separator, list);

    public static string Join<T>(this T[] arr, string separator) => string.Join(separator, arr);

    public static bool TryGetElement<T>(this IReadOnlyList<T> list, int index, [MaybeNullWhen(false)] out T value)
    {
        var found = index >= 0 && index < list.Count;
        value = found ? list[index] : default;
        return found;
    }

    private static void Shuffle<T>(IList<T> list, Random randomizer, int draws)
    {
        for (var i = 0; i < draws; i++) list.Swap(i, randomizer.Next(i, list.Count));
    }

    private static bool IsEmpty<T>(List<T> list, bool verbose)
    {
        if (list.Count > 0) return false;
        if (verbose) Log.Error("List size is less than or equal to 0.");
        return true;
    }
}
