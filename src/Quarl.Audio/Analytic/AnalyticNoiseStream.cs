using Quarl.Host;
using Quarl.Mathematics;

namespace Quarl.Audio.AnalyticStreams;

/// <summary>An endless noise of random partials, evenly spread over the octaves. It repeats after ten periods of the lowest, or a little more.</summary>
public sealed class AnalyticNoiseStream : IAnalyticStream
{
    /// <summary>How the spectrum falls or rises: white noise is equally loud in each Hz, pink noise in each octave.</summary>
    public enum AmplitudeDistribution { Violet, Blue, White, Pink, Brown, MAX }

    private readonly double rms;
    private readonly double freqLB;
    private readonly double freqUB;
    private readonly int frequencyCount;
    private readonly AmplitudeDistribution distribution;
    private readonly Random randomizer;
    private Complex64[] loop = [];
    private int position;

    public AnalyticNoiseStream(
        double rms, double freqLB, double freqUB, int frequencyCount, AmplitudeDistribution distribution, Random? randomizer = null)
    {
        this.rms = rms;
        this.freqLB = freqLB;
        this.freqUB = freqUB;
        this.frequencyCount = frequencyCount;
        this.distribution = distribution;
        this.randomizer = randomizer ?? CustomRandom.Spawn();
    }

    public int Samples => IQuarlStream.Endless;

    public double SamplingRate => 44100;

    public void Initialize()
    {
        if (loop.Length > 0) return;
        loop = new Complex64[GeneralMath.CeilingToPowerOfTwo((int)Math.Ceiling(10 * SamplingRate / freqLB))];
        foreach (var tone in CreateSideBands()) FrequencyDomain.Populate(loop, tone);
        Fourier.Inverse(loop);
        var factor = rms / Math.Sqrt(loop.Sum(sample => sample.Real * sample.Real) / loop.Length);
        foreach (ref var sample in loop.AsSpan()) sample *= factor;
    }

    public int Read(Complex64[] data, int offset, int count)
    {
        Initialize();
        for (var i = offset; i < offset + count; i++)
        {
            data[i] = loop[position];
            position = (position + 1) % loop.Length;
        }

        return count;
    }

    public void Reset() => position = 0;

    public void Seek(int position)
    {
        Initialize();
        this.position = GeneralMath.Mod(position, loop.Length);
    }

    public double GetRMS() => rms;

    public PresentationConstraints? GetPresentationConstraints() => null;

    public void Dispose() { }

    private IEnumerable<ComplexCarrierTone> CreateSideBands()
    {
        var ratio = Math.Pow(freqUB / freqLB, 1.0 / (frequencyCount - 1));
        if (!double.IsFinite(ratio)) ratio = 1;
        var frequency = freqLB;
        for (var i = 0; i < frequencyCount; i++, frequency *= ratio)
        {
            var magnitude = GetFactor(frequency) * CustomRandom.RayleighDistribution(randomizer.NextDouble());
            yield return new(frequency, Complex64.FromPolarCoordinates(magnitude, 2 * Math.PI * randomizer.NextDouble()));
        }
    }

    /// <summary>The partials crowd together at low frequencies, which alone makes a noise pink.</summary>
    private double GetFactor(double frequency)
    {
        switch (distribution)
        {
            case AmplitudeDistribution.Violet: return frequency * Math.Sqrt(frequency);
            case AmplitudeDistribution.Blue: return frequency;
            case AmplitudeDistribution.White: return Math.Sqrt(frequency);
            case AmplitudeDistribution.Pink: return 1;
            case AmplitudeDistribution.Brown: return 1 / Math.Sqrt(frequency);
            default:
                Log.Error($"Unexpected AmplitudeFactor: {distribution}");
                return 1;
        }
    }
}
