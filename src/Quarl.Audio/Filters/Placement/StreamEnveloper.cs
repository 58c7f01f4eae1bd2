/*
 * Scales a stream in place, block by block, with gains from an envelope that holds one value per
 * frame for all channels. Stream, envelope and position, which counts the frames delivered, must
 * move together, so Reset and Seek set all three. An RMS request may move the source, after which
 * the base class calls SeekAgain to line them up.
 */
using Quarl.Audio.Envelopes;

namespace Quarl.Audio.Filters;

/// <summary>Multiplies every frame of a stream by the next value of an envelope; the shorter of the two ends it.</summary>
public class StreamEnveloper(IQuarlStream stream, IQuarlEnvelopeStream envelopeStream, TransformRMSBehavior rmsBehavior)
    : ReshapingFilter(stream, rmsBehavior)
{
    private readonly float[] gains = new float[512];
    private int position;

    public override int ChannelSamples { get; } = Math.Min(envelopeStream.Samples, stream.ChannelSamples);

    protected override void OnInitialize() => envelopeStream.Initialize();

    public override int Read(float[] data, int offset, int count)
    {
        var channels = Channels;
        // The limit is in whole frames, so a request for 7 samples in stereo yields at most 3
        // frames, or 6 samples.
        var frames = stream.Read(data, offset, channels * Math.Min(ChannelSamples - position, count / channels)) / channels;
        var shaped = 0;
        while (shaped < frames)
        {
            var read = envelopeStream.Read(gains, 0, Math.Min(gains.Length, frames - shaped));
            // An envelope that ends early ends the read: only the frames scaled so far are
            // counted.
            if (read == 0) break;
            for (var i = 0; i < read; i++)
            {
                foreach (ref var sample in data.AsSpan(offset + (shaped + i) * channels, channels)) sample *= gains[i];
            }

            shaped += read;
        }

        position += shaped;
        return shaped * channels;
    }

    public override void Reset()
    {
        position = 0;
        stream.Reset();
        envelopeStream.Reset();
    }

    public override void Seek(int position)
    {
        this.position = Math.Clamp(position, 0, ChannelSamples);
        stream.Seek(this.position);
        envelopeStream.Seek(this.position);
    }

    protected override void SeekAgain() => Seek(position);
}
