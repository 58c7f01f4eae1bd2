namespace Quarl.Audio.Filters;

/// <summary>Cuts a stream to a length, with or without its beginning.</summary>
public class StreamTruncator : PlacementFilter
{
    /// <summary>Keeps <paramref name="totalChannelSamples"/> frames from <paramref name="sampleShift"/> on; -1 keeps all.</summary>
    public StreamTruncator(IQuarlStream stream, int totalChannelSamples, int sampleShift, TransformRMSBehavior rmsBehavior)
        : base(stream, Cut(stream, totalChannelSamples, sampleShift), rmsBehavior) { }

    /// <summary>Keeps <paramref name="totalDuration"/> seconds; not a number keeps all.</summary>
    public StreamTruncator(IQuarlStream stream, double totalDuration, int sampleShift, TransformRMSBehavior rmsBehavior)
        : base(stream, Cut(stream, totalDuration, sampleShift), rmsBehavior) { }
}
