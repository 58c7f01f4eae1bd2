using Quarl.Host;
using Quarl.Mathematics;

namespace Quarl.Audio.Synthesis;

/// <summary>A noise between two frequencies, made of tones that lie evenly on a logarithmic scale.</summary>
public sealed class NoiseAudioClip(
    double duration, double rms, double freqLB, double freqUB, int frequencyCount, NoiseAudioClip.AmplitudeDistribution distribution,
    Random? randomizer = null) : MemoryClip(1, FramesOf(duration))
{
    private readonly Random randomizer = randomizer ?? CustomRandom.Spawn();

    /// <summary>The colour: how power falls or rises with frequency, from f² (violet) over equal (white) to 1/f² (brown).</summary>
    public enum AmplitudeDistribution { Violet, Blue, White, Pink, Brown, MAX }

    protected override float[] Render()
    {
        var samples = ToneSum.Render([.. CreateSideBands(freqLB, freqUB, frequencyCount, distribution, randomizer)], ChannelSamples);
        Normalize(samples, rms);
        return samples;
    }

    public override IReadOnlyList<double> GetChannelRMS() => [Math.Abs(rms)];

    /// <summary>The components of a noise. Each is a complex Gaussian draw: together they are what white noise has in a band.</summary>
    internal static IEnumerable<ComplexCarrierTone> CreateSideBands(
        double freqLB, double freqUB, int count, AmplitudeDistribution distribution, Random randomizer)
    {
        foreach (var frequency in FrequencyBands.GetExponentialDistribution(freqLB, freqUB, count - 1))
        {
            var magnitude = GetFactor(distribution, frequency) * CustomRandom.RayleighDistribution(randomizer.NextDouble());
            yield return new(frequency, Complex64.FromPolarCoordinates(magnitude, 2 * Math.PI * randomizer.NextDouble()));
        }
    }

    /// <summary>The weight of one component. There are fewer of them in a Hertz the higher it lies: equal ones make pink noise.</summary>
    public static double GetFactor(AmplitudeDistribution amplitudeDistribution, double frequency)
    {
        switch (amplitudeDistribution)
        {
            case AmplitudeDistribution.Violet: return frequency * Math.Sqrt(frequency);
            case AmplitudeDistribution.Blue: return frequency;
            case AmplitudeDistribution.White: return Math.Sqrt(frequency);
            case AmplitudeDistribution.Pink: return 1;
            case AmplitudeDistribution.Brown: return 1 / Math.Sqrt(frequency);
            default:
                Log.Error($"Unexpected AmplitudeFactor: {amplitudeDistribution}");
                return 1;
        }
    }
}
