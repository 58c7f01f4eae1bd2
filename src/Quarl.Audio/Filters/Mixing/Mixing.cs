using System.Numerics;

namespace Quarl.Audio.Filters;

internal static class Mixing
{
    /// <summary>Sums the next samples of all sources. One that ends adds silence; the longest decides how many samples there are.</summary>
    /// <param name="block">Room to work in.</param>
    public static int Read<T>(IReadOnlyList<ISampleSource<T>> sources, T[] block, T[] data, int offset, int count)
        where T : IAdditionOperators<T, T, T>
    {
        Array.Clear(data, offset, count);
        var longest = 0;
        for (var i = 0; i < sources.Count; i++)
        {
            var added = 0;
            while (added < count && sources[i].Read(block, 0, Math.Min(block.Length, count - added)) is > 0 and var read)
            {
                var sums = data.AsSpan(offset + added, read);
                for (var j = 0; j < sums.Length; j++) sums[j] += block[j];
                added += read;
            }

            longest = Math.Max(longest, added);
        }

        return longest;
    }
}
