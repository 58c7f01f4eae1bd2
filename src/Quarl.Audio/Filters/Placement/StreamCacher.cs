namespace Quarl.Audio.Filters;

/// <summary>Keeps what it reads: the stream is read once, and every later pass comes from memory.</summary>
public class StreamCacher : ReshapingFilter
{
    private readonly float[] sampleCache;
    private int cachePosition;
    private int position;

    public StreamCacher(IQuarlStream stream) : base(stream, TransformRMSBehavior.Passthrough)
    {
        if (stream.TotalSamples == IQuarlStream.Endless) throw new StreamCompositionException("Can't cache unlimited samples");
        sampleCache = new float[stream.TotalSamples];
    }

    public override int Read(float[] data, int offset, int count)
    {
        CacheUpTo(position + count);
        var read = Math.Min(count, cachePosition - position);
        Array.Copy(sampleCache, position, data, offset, read);
        position += read;
        return read;
    }

    public override void Reset() => position = 0;

    public override void Seek(int position)
    {
        var target = Channels * Math.Clamp(position, 0, ChannelSamples);
        CacheUpTo(target);
        this.position = Math.Min(target, cachePosition);
    }

    /// <summary>
    /// A source that is measured is read from its beginning. One that has been begun is read to its end before: most filters can't go
    /// on in the middle as if they had come that way.
    /// </summary>
    public override IReadOnlyList<double> GetChannelRMS()
    {
        if (cachePosition > 0) CacheUpTo(sampleCache.Length);
        return base.GetChannelRMS();
    }

    private void CacheUpTo(int end)
    {
        end = Math.Min(end, sampleCache.Length);
        while (cachePosition < end)
        {
            var read = stream.Read(sampleCache, cachePosition, end - cachePosition);
            if (read == 0) break;
            cachePosition += read;
        }
    }
}
