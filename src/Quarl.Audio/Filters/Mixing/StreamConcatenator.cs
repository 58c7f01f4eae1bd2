namespace Quarl.Audio.Filters;

/// <summary>Plays its streams one after the other. The same stream may come again.</summary>
public class StreamConcatenator : CombiningFilter
{
    public StreamConcatenator() { }

    public StreamConcatenator(params IQuarlStream[] streams) : base(streams) { }

    public StreamConcatenator(IEnumerable<IQuarlStream> streams) : base(streams) { }

    /// <summary>The stream that is being read.</summary>
    public int CurrentClipIndex { get; set; }

    /// <summary>The next frame to be read.</summary>
    public int Position { get; set; }

    public override int Read(float[] data, int offset, int count)
    {
        Initialize();
        var delivered = 0;
        while (delivered < count && CurrentClipIndex < streams.Count)
        {
            var read = streams[CurrentClipIndex].Read(data, offset + delivered, count - delivered);
            if (read == 0 && ++CurrentClipIndex < streams.Count) streams[CurrentClipIndex].Reset();
            delivered += read;
        }

        Position += delivered / Channels;
        return delivered;
    }

    public override void Reset() => Seek(0);

    public override void Seek(int position)
    {
        Position = Math.Max(0, position);
        CurrentClipIndex = 0;
        var left = Position;
        while (CurrentClipIndex < streams.Count && streams[CurrentClipIndex].ChannelSamples < left)
        {
            left -= streams[CurrentClipIndex++].ChannelSamples;
        }

        // Those that follow are reset when their turn comes.
        if (CurrentClipIndex == streams.Count) return;
        if (left == 0) streams[CurrentClipIndex].Reset();
        else streams[CurrentClipIndex].Seek(left);
    }

    protected override IReadOnlyList<double> FindChannelRMS() => this.CalculateRMS();

    protected override (int Channels, float SamplingRate, int ChannelSamples) Combine() => (
        Common(stream => stream.Channels, "StreamConcatenator requires all streams have the same channel count."),
        Common(stream => stream.SamplingRate, "StreamConcatenator requires all streams have the same samplingRate."),
        (int)Math.Min(IQuarlStream.Endless, streams.Sum(stream => (long)stream.ChannelSamples)));
}
