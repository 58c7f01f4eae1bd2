using Quarl.Mathematics;

namespace Quarl.Audio.Synthesis;

/// <summary>White noise without end or repetition, uniform around 0.</summary>
public sealed class ContinuousWhiteNoiseStream(double rms, Random? randomizer = null) : EndlessWave
{
    private readonly Random randomizer = randomizer ?? CustomRandom.Spawn();
    private readonly double peak = rms * Math.Sqrt(3);

    /// <summary>Noise that reaches from -1 to 1.</summary>
    public ContinuousWhiteNoiseStream(Random? randomizer = null) : this(1 / Math.Sqrt(3), randomizer)
    {
    }

    public override float ReadNextSample() => (float)(peak * (1 - 2 * randomizer.NextDouble()));

    public override void Reset() { }

    public override void Seek(int position) { }

    public override IReadOnlyList<double> GetChannelRMS() => [Math.Abs(rms)];
}

/// <summary>Random values between 0 and a peak: white noise on top of a constant, which has its share in the RMS.</summary>
public sealed class WhiteNoiseStream(double duration, double rms, Random? randomizer = null) : MemoryClip(1, FramesOf(duration))
{
    private readonly Random randomizer = randomizer ?? CustomRandom.Spawn();

    protected override float[] Render()
    {
        var samples = new float[ChannelSamples];
        foreach (ref var sample in samples.AsSpan()) sample = CustomRandom.NextFloat(randomizer);
        Normalize(samples, rms);
        return samples;
    }

    public override IReadOnlyList<double> GetChannelRMS() => [Math.Abs(rms)];
}
