using System.Numerics;
using Quarl.Host;

namespace Quarl.Extensions;

public static class ArrayExtensions
{
    public static int RandomIndex<T>(this T[] array) => Chance.Shared.Next(0, array.Length);

    public static T RandomValue<T>(this T[] array) => array[array.RandomIndex()];

    public static bool Contains<T>(this T[] array, T target) => Array.IndexOf(array, target) >= 0;

    /// <summary>A new array with one more item.</summary>
    public static T[] Add<T>(this T[] array, T item) => [.. array, item];

    /// <summary>The elements before <paramref name="endIndex"/>; -1 stands for the end.</summary>
    public static T[] GetRange<T>(this T[] array, int startIndex, int endIndex = -1) =>
        array[startIndex..(endIndex == -1 ? array.Length : endIndex)];

    public static int[] Indexes<T>(this T[] arr) => [.. Enumerable.Range(0, arr.Length)];

    /// <summary>
    /// Where the last element that is not above the value stands in an ascending array; -1 when all are above. Among
    /// equal elements it is the one that the search meets first.
    /// </summary>
    public static int BinarySearchLowerBound<T>(this T[] array, T value) where T : IFloatingPoint<T>
    {
        if (array[0] > value) return -1;
        var low = 0;
        var high = array.Length;
        while (true)
        {
            var middle = (low + high) / 2;
            if (middle == low || array[middle] == value) return middle;
            if (array[middle] < value) low = middle;
            else high = middle;
        }
    }
}
