/*
 * Synthesizes one loop of noise in the frequency domain and then plays it round and round.
 * Initialize fills a spectrum with tones, transforms it back and scales it to the wanted RMS; Read
 * and Seek call it themselves, so the loop is there whichever comes first. After that only the
 * position in the loop changes.
 */
using Quarl.Audio.Synthesis;
using Quarl.Mathematics;

namespace Quarl.Audio.AnalyticStreams;

/// <summary>
/// An endless noise of tones that lie evenly on a logarithmic scale. It repeats itself, after ten periods of the lowest tone
/// or a little more.
/// </summary>
public sealed class AnalyticNoiseStream : IAnalyticStream
{
    /// <inheritdoc cref="NoiseAudioClip.AmplitudeDistribution"/>
    public enum AmplitudeDistribution { Violet, Blue, White, Pink, Brown, MAX }

    private readonly double rms;
    private readonly double freqLB;
    private readonly double freqUB;
    private readonly int frequencyCount;
    private readonly AmplitudeDistribution distribution;
    private readonly Random randomizer;
    /// <summary>
    /// Empty until Initialize has built it; its length is also the sign that the work is done.
    /// </summary>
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
        // The generator is first used in Initialize, so with a shared one the noise depends on
        // what was drawn before that moment, not before construction.
        this.randomizer = randomizer ?? CustomRandom.Spawn();
    }

    public int Samples => IQuarlStream.Endless;

    public double SamplingRate => IQuarlStream.StandardRate;

    public void Initialize()
    {
        if (loop.Length > 0) return;
        // Rounded up to a power of two: if ten periods of the lowest tone take 4410 samples, the
        // loop gets 8192.
        loop = new Complex64[GeneralMath.CeilingToPowerOfTwo((int)Math.Ceiling(10 * SamplingRate / freqLB))];
        // The cast goes by number, so the members of both enums have to keep the same order.
        var colour = (NoiseAudioClip.AmplitudeDistribution)distribution;
        foreach (var tone in NoiseAudioClip.CreateSideBands(freqLB, freqUB, frequencyCount, colour, randomizer))
        {
            FrequencyDomain.Populate(loop, tone);
        }

        Fourier.Inverse(loop);
        // Measured on the real part only, but applied to whole samples, so the imaginary part
        // stays in proportion and phases are kept.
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
        // Wraps rather than clamps: in a loop of 8192, position 10000 becomes 1808.
        this.position = GeneralMath.Mod(position, loop.Length);
    }

    public double GetRMS() => Math.Abs(rms);

    public PresentationConstraints? GetPresentationConstraints() => null;

    public void Dispose() { }
}
