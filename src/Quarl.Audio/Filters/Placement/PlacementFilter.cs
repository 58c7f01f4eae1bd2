namespace Quarl.Audio.Filters;

/// <summary>A filter that moves its source in time: with silence around it, or without some of it.</summary>
public abstract class PlacementFilter : ReshapingFilter
{
    private readonly PlacedSource<float> source;

    private protected PlacementFilter(IQuarlStream stream, Placement placement, TransformRMSBehavior rmsBehavior)
        : base(stream, rmsBehavior)
    {
        source = new(stream, stream.Channels, placement);
        source.Reset();
    }

    /// <summary>The next frame to be read.</summary>
    public int Position
    {
        get => source.Position;
        set => source.Position = value;
    }

    public override int ChannelSamples => source.Placement.Length;

    public override int Read(float[] data, int offset, int count) => source.Read(data, offset, count);

    public override void Reset() => source.Reset();

    public override void Seek(int position) => source.Seek(position);

    protected override void SeekAgain() => Seek(Position);

    /// <summary>What a limit in frames leaves of a stream; -1 is no limit.</summary>
    private protected static Placement Cut(IQuarlStream stream, int limit, int skip) =>
        Placement.Cut(stream.ChannelSamples, skip, limit == -1 ? IQuarlStream.Endless : limit);

    /// <summary>What a limit in seconds leaves of a stream; not a number is no limit.</summary>
    private protected static Placement Cut(IQuarlStream stream, double limit, int skip) =>
        Placement.Cut(stream.ChannelSamples, skip, double.IsNaN(limit) ? IQuarlStream.Endless : ToFrames(stream, limit));

    /// <summary>A duration in frames, halves to even.</summary>
    private protected static int ToFrames(IQuarlStream stream, double duration) =>
        (int)Math.Round(stream.SamplingRate * duration);
}
