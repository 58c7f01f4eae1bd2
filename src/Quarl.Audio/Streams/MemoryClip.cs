using Quarl.Mathematics;

namespace Quarl.Audio;

/// <summary>A clip whose samples are all in memory, made there at the first read at the latest.</summary>
public abstract class MemoryClip(int channels, int channelSamples) : QuarlAudioClip
{
    private float[] samples = [];
    private int position;
    private double[]? channelRMS;

    public override int Channels => channels;

    public override int TotalSamples => channels * channelSamples;

    public override int ChannelSamples => channelSamples;

    /// <summary>The frames of a duration in seconds, a part of a frame counting as a whole one.</summary>
    protected static int FramesOf(double duration) => (int)Math.Ceiling(IQuarlStream.StandardRate * duration);

    /// <summary>All samples, interleaved.</summary>
    protected abstract float[] Render();

    protected sealed override void OnInitialize() => samples = Render();

    public override int Read(float[] data, int offset, int count)
    {
        Initialize();
        var read = Math.Clamp(samples.Length - position, 0, count);
        Array.Copy(samples, position, data, offset, read);
        position += read;
        return read;
    }

    public override void Reset() => position = 0;

    public override void Seek(int position) => this.position = GeneralMath.Clamp(position, 0, ChannelSamples) * Channels;

    /// <summary>What the samples have, unless a clip knows it beforehand.</summary>
    public override IReadOnlyList<double> GetChannelRMS()
    {
        Initialize();
        return channelRMS ??= [.. Enumerable.Range(0, Channels).Select(channel => RootMeanSquare(samples, channel, Channels))];
    }

    /// <summary>Brings mono samples to an RMS; silence stays silent.</summary>
    protected static void Normalize(float[] samples, double rms)
    {
        if (RootMeanSquare(samples, 0, 1) is not (var present and not 0)) return;
        var factor = ScalingFactors.Factor(rms, present);
        foreach (ref var sample in samples.AsSpan()) sample = (float)(factor * sample);
    }

    /// <summary>The RMS of one channel of interleaved samples, over all whole frames.</summary>
    internal static double RootMeanSquare(ReadOnlySpan<float> samples, int channel, int channels)
    {
        var frames = samples.Length / channels;
        var sum = 0.0;
        for (var i = channel; i < frames * channels; i += channels) sum += (double)samples[i] * samples[i];
        return frames == 0 ? 0 : Math.Sqrt(sum / frames);
    }
}
