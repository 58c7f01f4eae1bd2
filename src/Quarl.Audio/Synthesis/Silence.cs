/*
 * Silence in two shapes: a wave that yields zeros without end and needs no position, and a stream
 * of a given number of frames, which may be endless. The stream's block reads, single reads and
 * seeks share one position, counted in frames.
 */
using Quarl.Audio.Envelopes;
using Quarl.Mathematics;

namespace Quarl.Audio.Synthesis;

/// <summary>Silence without end.</summary>
public sealed class PerpetualSilence : EndlessWave
{
    public override float ReadNextSample() => 0;

    public override void Reset() { }

    public override void Seek(int position) { }

    public override IReadOnlyList<double> GetChannelRMS() => [0];
}

/// <summary>Silence of a given length.</summary>
public sealed class SilenceStream(int channels, int channelSamples) : QuarlStream, IQuarlEnvelopeStream
{
    private int position;

    public override int Channels => channels;

    public override int ChannelSamples => channelSamples;

    public override int TotalSamples => channelSamples == IQuarlStream.Endless ? IQuarlStream.Endless : channels * channelSamples;

    public int Samples => channelSamples;

    public override float SamplingRate => IQuarlStream.StandardRate;

    public override int Read(float[] data, int offset, int count)
    {
        // Multiplied as long, since channels times frames can outgrow an int. Stereo with 10
        // frames left and a count of 64 gives 20 zeros and moves on 10 frames.
        var read = (int)Math.Min(count, (long)channels * (channelSamples - position));
        data.AsSpan(offset, read).Clear();
        // Reading leaves an endless stream where it is, so its remaining frames don't shrink.
        if (channelSamples != IQuarlStream.Endless) position += read / channels;
        return read;
    }

    public bool HasMoreSamples() => position < channelSamples;

    public float ReadNextSample()
    {
        if (HasMoreSamples() && channelSamples != IQuarlStream.Endless) position++;
        return 0;
    }

    public override void Reset() => position = 0;

    public override void Seek(int position) => this.position = GeneralMath.Clamp(position, 0, channelSamples);

    public override IReadOnlyList<double> GetChannelRMS() => new double[channels];
}
