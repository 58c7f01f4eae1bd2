namespace Quarl.Audio.Filters;

/// <summary>Fades a stream in and out, so that it starts and stops without a click.</summary>
public class StreamWindower : PlacementFilter
{
    private readonly Ramps ramps;

    /// <summary>
    /// The same ramp at both ends of <paramref name="totalDuration"/> seconds from frame <paramref name="sampleShift"/> on;
    /// not a number keeps all.
    /// </summary>
    public StreamWindower(
        IQuarlStream stream, Windowing.Function function, double totalDuration, int smoothingSamples, int sampleShift,
        TransformRMSBehavior rmsBehavior)
        : base(stream, Cut(stream, totalDuration, sampleShift), rmsBehavior) =>
        ramps = Ramps.Symmetric(function, smoothingSamples, ChannelSamples);

    /// <summary>A ramp for each end; -1 as <paramref name="totalChannelSamples"/> keeps all frames.</summary>
    public StreamWindower(
        IQuarlStream stream, Windowing.Function openingFunction, Windowing.Function closingFunction,
        int openingSmoothingSamples, int closingSmoothingSamples, int sampleShift, int totalChannelSamples,
        TransformRMSBehavior rmsBehavior)
        : base(stream, Cut(stream, totalChannelSamples, sampleShift), rmsBehavior)
    {
        var (opening, closing) = (openingSmoothingSamples, closingSmoothingSamples);
        var missing = (long)opening + closing - ChannelSamples;
        if (missing > 0)
        {
            // Too short for both: each gives way in proportion to its length.
            opening -= (int)Math.Round((double)opening / ((long)opening + closing) * missing);
            closing = ChannelSamples - opening;
        }

        ramps = new(
            Windowing.GetHalfWindow64(openingFunction, opening), Windowing.GetHalfWindow64(closingFunction, closing), ChannelSamples);
    }

    public override int Read(float[] data, int offset, int count)
    {
        var position = Position;
        var read = base.Read(data, offset, count);
        ramps.Apply(position, data.AsSpan(offset, read), Channels);
        return read;
    }
}
