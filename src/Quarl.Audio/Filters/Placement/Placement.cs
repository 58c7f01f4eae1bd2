using Quarl.Host;

namespace Quarl.Audio.Filters;

/// <summary>
/// Where a sound lies in time, in frames: silence, then the source without its first <paramref name="Skip"/> frames, then
/// silence again.
/// </summary>
internal readonly record struct Placement(int Lead, int Skip, int SourceFrames, int Trail)
{
    public int SourceEnd => IQuarlStream.Length((long)Lead + SourceFrames);

    public int Length => IQuarlStream.Length((long)Lead + SourceFrames + Trail);

    /// <summary>At most <paramref name="frames"/> frames of a source, from frame <paramref name="skip"/> on.</summary>
    public static Placement Cut(int sourceFrames, int skip, int frames)
    {
        if (sourceFrames < skip)
        {
            Log.Error("Requested a sampleOffset larger than clip length");
            skip = 0;
        }

        skip = Math.Max(skip, 0);
        return new(0, skip, Math.Clamp(frames, 0, Remaining(sourceFrames, skip)), 0);
    }

    /// <summary>The frames of a source from <paramref name="skip"/> on.</summary>
    public static int Remaining(int sourceFrames, int skip) =>
        sourceFrames == IQuarlStream.Endless ? IQuarlStream.Endless : Math.Max(0, sourceFrames - skip);
}

/// <summary>Reads a source at its place in time.</summary>
internal sealed class PlacedSource<T>(ISampleSource<T> source, int channels, Placement placement)
{
    /// <summary>The next frame to be read, counted from the first silence on.</summary>
    public int Position { get; set; }

    public Placement Placement => placement;

    /// <summary>Reads on until there is enough, the end is reached, or the source gives less than it promised.</summary>
    public int Read(T[] data, int offset, int count)
    {
        var delivered = 0;
        while (delivered < count && Position < placement.Length)
        {
            var sounds = Position >= placement.Lead && Position < placement.SourceEnd;
            var end = sounds ? placement.SourceEnd : Position < placement.Lead ? placement.Lead : placement.Length;
            var read = (int)Math.Min(count - delivered, (long)channels * (end - Position));
            if (sounds) read = source.Read(data, offset + delivered, read);
            else Array.Clear(data, offset + delivered, read);
            if (read == 0) break;
            Position += read / channels;
            delivered += read;
        }

        return delivered;
    }

    public void Reset()
    {
        Position = 0;
        source.Reset();
        if (placement.Skip > 0) source.Seek(placement.Skip);
    }

    public void Seek(int position)
    {
        Position = Math.Clamp(position, 0, placement.Length);
        source.Seek(Math.Max(0, Position - placement.Lead) + placement.Skip);
    }
}
