namespace Quarl.Audio.Filters;

/// <summary>
/// Lets two readers hear the same source, each at its own pace. The source is read once: what only one of them has heard
/// so far is kept for the other.
/// </summary>
internal sealed class SharedSource<T>(ISampleSource<T> source, int channels)
{
    private readonly int[] positions = new int[2];

    // What is kept lies between head and tail; the first of it belongs to frame start.
    private T[] kept = new T[2048];
    private int head;
    private int tail;
    private int start;

    /// <summary>The frame at which the source stands.</summary>
    private int End => start + (tail - head) / channels;

    /// <summary>Moves one reader. The source itself moves when that reader reads, and then only if it has to.</summary>
    public void Seek(int reader, int position) => positions[reader] = Math.Max(0, position);

    /// <summary>Returns the source to where it was, when something else has moved it.</summary>
    public void SeekAgain() => source.Seek(End);

    public int Read(int reader, T[] data, int offset, int count)
    {
        var position = positions[reader];
        var earliest = Math.Min(position, positions[1 - reader]);
        if (position < start || earliest > End) Restart(earliest);

        var known = (position - start) * channels;
        while (tail - head < known + count && Keep(known + count - (tail - head))) { }
        var read = Math.Clamp(tail - head - known, 0, count);
        Array.Copy(kept, head + known, data, offset, read);
        positions[reader] += read / channels;
        ForgetBefore(Math.Min(positions[0], positions[1]));
        return read;
    }

    private void Restart(int frame)
    {
        if (frame == 0) source.Reset();
        else source.Seek(frame);
        start = frame;
        head = tail = 0;
    }

    private bool Keep(int count)
    {
        if (tail + count > kept.Length)
        {
            var roomier = tail - head + count > kept.Length / 2 ? new T[2 * (tail - head + count)] : kept;
            Array.Copy(kept, head, roomier, 0, tail - head);
            (kept, head, tail) = (roomier, 0, tail - head);
        }

        var read = source.Read(kept, tail, count);
        tail += read;
        return read > 0;
    }

    private void ForgetBefore(int frame)
    {
        if (frame <= start) return;
        head += (frame - start) * channels;
        start = frame;
    }
}
