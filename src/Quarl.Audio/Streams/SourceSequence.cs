namespace Quarl.Audio;

/// <summary>Sources that are read one after the other. Each is reset when its turn comes, so the same one may come again.</summary>
/// <param name="sources">They may grow in number.</param>
/// <param name="lengthOf">The frames of a source.</param>
internal sealed class SourceSequence<TSource, T>(IReadOnlyList<TSource> sources, Func<TSource, int> lengthOf) where TSource : ISampleSource<T>
{
    /// <summary>The index of the source that is being read.</summary>
    public int Current { get; set; }

    public int Read(T[] data, int offset, int count)
    {
        var delivered = 0;
        while (delivered < count && Current < sources.Count)
        {
            var read = sources[Current].Read(data, offset + delivered, count - delivered);
            if (read == 0 && ++Current < sources.Count) sources[Current].Reset();
            delivered += read;
        }

        return delivered;
    }

    public void Seek(int position)
    {
        Current = 0;
        for (var left = Math.Max(0, position); Current < sources.Count; left -= lengthOf(sources[Current++]))
        {
            if (lengthOf(sources[Current]) < left) continue;
            if (left == 0) sources[Current].Reset();
            else sources[Current].Seek(left);
            return;
        }
    }
}
