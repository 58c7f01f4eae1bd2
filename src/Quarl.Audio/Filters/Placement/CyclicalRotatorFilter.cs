/*
 * Plays the inner stream from sampleOffset to its end, then resets it and plays the part that was
 * skipped. With 100 frames and an offset of 30, frames 30 to 99 come first and 0 to 29 follow.
 * currentSample counts frames of the rotated sound, not of the inner stream, and stops Read after
 * one full turn.
 */
using Quarl.Host;

namespace Quarl.Audio.Filters;

/// <summary>Plays a finite stream from the middle on, and then its beginning.</summary>
public class CyclicalRotatorFilter : ReshapingFilter
{
    private readonly int sampleOffset;
    private int currentSample;

    public CyclicalRotatorFilter(IQuarlStream stream, double timeOffset)
        : this(stream, (int)Math.Round(stream.SamplingRate * timeOffset)) { }

    public CyclicalRotatorFilter(IQuarlStream stream, int sampleOffset) : base(stream, TransformRMSBehavior.Passthrough)
    {
        // The offset must lie inside the stream, so an empty stream is refused even with an offset
        // of 0.
        if (sampleOffset >= stream.ChannelSamples)
        {
            throw new StreamCompositionException(
                "CyclicalRotatorFilter cannot use a sample offset greater than the number of per-channel samples in the input stream. "
                + $"Received {sampleOffset}, Stream samples-per-channel {stream.ChannelSamples}");
        }

        this.sampleOffset = sampleOffset;
        Reset();
    }

    public override int Read(float[] data, int offset, int count)
    {
        // The product is taken as long because channels times remaining frames can exceed an int.
        // At the end it is 0, so nothing more is read.
        count = (int)Math.Min(count, (long)Channels * (ChannelSamples - currentSample));
        var read = stream.Read(data, offset, count);
        if (read < count)
        {
            // A short read is expected where the inner stream ends: at frame 60 with offset 30,
            // reading 10 frames reaches 100 of 100. Elsewhere it is logged, and reading still goes
            // on from the beginning.
            if (currentSample + sampleOffset + read / Channels != ChannelSamples)
            {
                Log.Warning("CyclicalRotatorFilter reset early.  Possible filter error.");
            }

            stream.Reset();
            read += stream.Read(data, offset + read, count - read);
        }

        currentSample += read / Channels;
        return read;
    }

    public override void Reset()
    {
        currentSample = 0;
        stream.Reset();
        stream.Seek(sampleOffset);
    }

    public override void Seek(int position)
    {
        currentSample = Math.Clamp(position, 0, ChannelSamples);
        // Positions past the inner end wrap round: with 100 frames and offset 30, position 80
        // gives 110 and so inner frame 10.
        var target = currentSample + sampleOffset;
        stream.Seek(target < ChannelSamples ? target : target - ChannelSamples);
    }

    protected override void SeekAgain() => Seek(currentSample);
}
