using Quarl.Mathematics;

namespace Quarl.Audio.Synthesis;

/// <summary>A clip of one channel whose samples are all made ahead of the first read.</summary>
public abstract class RenderedClip(int channelSamples) : QuarlAudioClip
{
    private float[] samples = [];
    private int position;
    private double[]? measuredRMS;

    protected RenderedClip(double duration) : this(FramesOf(duration))
    {
    }

    public override int Channels => 1;

    public override int TotalSamples => channelSamples;

    public override int ChannelSamples => channelSamples;

    /// <summary>The frames of a duration in seconds, a part of a frame counting as a whole one.</summary>
    protected static int FramesOf(double duration) => (int)Math.Ceiling(44100 * duration);

    /// <summary>Makes the samples: <see cref="ChannelSamples"/> of them.</summary>
    protected abstract float[] Render();

    protected sealed override void _Initialize() => samples = Render();

    public override int Read(float[] data, int offset, int count)
    {
        Initialize();
        var read = Math.Min(count, samples.Length - position);
        Array.Copy(samples, position, data, offset, read);
        position += read;
        return read;
    }

    /// <summary>The measured RMS, unless a clip knows it beforehand.</summary>
    public override IReadOnlyList<double> GetChannelRMS()
    {
        Initialize();
        return measuredRMS ??= [RootMeanSquare(samples)];
    }

    private static double RootMeanSquare(float[] samples) =>
        samples.Length == 0 ? 0 : Math.Sqrt(samples.Sum(sample => (double)sample * sample) / samples.Length);

    /// <summary>Brings samples to an RMS; silence stays silent.</summary>
    protected static void Normalize(float[] samples, double rms)
    {
        var factor = rms / RootMeanSquare(samples);
        if (double.IsFinite(factor)) foreach (ref var sample in samples.AsSpan()) sample = (float)(factor * sample);
    }

    /// <summary>The sum of the tones, as long as the clip.</summary>
    protected float[] RenderTones(ReadOnlySpan<ComplexCarrierTone> tones)
    {
        var sum = new float[ChannelSamples];
        new ToneSum(ChannelSamples).Render(tones, sum);
        return sum;
    }

    public override void Reset() => position = 0;

    public override void Seek(int position) => this.position = GeneralMath.Clamp(position, 0, ChannelSamples);
}
