using Quarl.Mathematics;

namespace Quarl.Audio.Filters;

/// <summary>
/// Replaces each band of a sound by noise that is as loud as the band was at every moment: the rhythm of speech remains, its
/// fine structure doesn't.
/// </summary>
public class NoiseVocoder : FrameFilter
{
    private readonly Random randomizer;
    private readonly int step;
    private readonly double[] window;
    private readonly double gain;
    private readonly double[] noise;
    private readonly Complex64[] soundSpectrum;
    private readonly Complex64[] noiseSpectrum;
    private readonly Band[] bands;

    public NoiseVocoder(
        IQuarlStream stream, double freqLowerBound = 20, double freqUpperBound = 16000, int bandCount = 22, int fftSize = 4096,
        int overlapRatio = 4, TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Passthrough, Random? randomizer = null)
        : base(
            Require(1, stream, $"Noise Vocoder requires a mono input stream. Input stream has {stream.Channels} channels."),
            overlapRatio, fftSize / overlapRatio, fftSize / overlapRatio, rmsBehavior)
    {
        this.randomizer = randomizer ?? CustomRandom.Spawn();
        step = fftSize / overlapRatio;
        var size = step * overlapRatio;
        var rise = Windowing.GetHalfWindow64(Windowing.Function.BlackmanHarris, (size + 1) / 2);
        window = new double[size];
        for (var i = 0; i < rise.Length; i++) window[i] = window[size - 1 - i] = rise[i];
        gain = Math.Sqrt(step / Enumerable.Range(0, step).Sum(i => Math.Pow(SumOfSquares(i), 2)));
        noise = new double[size];
        soundSpectrum = new Complex64[size];
        noiseSpectrum = new Complex64[size];
        var edges = FrequencyBands.GetExponentialDistribution(freqLowerBound, freqUpperBound, bandCount)
            .Select(frequency => FrequencyDomain.GetComplexFrequencyBin(size, frequency)).ToArray();
        bands = [.. edges.Zip(edges.Skip(1), (low, high) => new Band(this, low, Math.Min(high, size / 2)))];
    }

    protected override void Transform(float[][] frames, int number, double[][] results)
    {
        // The first frame is all new, and each later one as far as it has moved on.
        var fresh = number == 0 ? noise.Length : step;
        Array.Copy(noise, fresh, noise, 0, noise.Length - fresh);
        for (var i = noise.Length - fresh; i < noise.Length; i++) noise[i] = (1 - 2 * randomizer.NextDouble()) * Math.Sqrt(3);

        for (var i = 0; i < window.Length; i++)
        {
            soundSpectrum[i] = window[i] * frames[0][i];
            noiseSpectrum[i] = noise[i];
        }

        Fourier.Forward(soundSpectrum);
        Fourier.Forward(noiseSpectrum);
        Parallel.ForEach(bands, band => band.Vocode());
        for (var i = 0; i < window.Length; i++)
        {
            var sum = 0.0;
            foreach (var band in bands) sum += band.Result[i];
            results[0][i] = gain * window[i] * sum;
        }
    }

    /// <summary>
    /// How much of a sample all frames together keep. Each has its window twice: before it is taken apart, and when it is put
    /// together.
    /// </summary>
    private double SumOfSquares(int sample)
    {
        var sum = 0.0;
        for (var i = sample; i < window.Length; i += step) sum += window[i] * window[i];
        return sum;
    }

    /// <summary>The bins of a spectrum from one edge up to the next.</summary>
    private sealed class Band(NoiseVocoder vocoder, int low, int high)
    {
        private readonly Complex64[] sound = new Complex64[vocoder.window.Length];
        private readonly Complex64[] noise = new Complex64[vocoder.window.Length];

        /// <summary>Makes noise of this band as loud as a sine of amplitude 1, however wide the band is.</summary>
        private readonly double noiseLevel = Math.Sqrt((double)vocoder.window.Length / Math.Max(1, high - low)) / 2;

        public double[] Result { get; } = new double[vocoder.window.Length];

        public void Vocode()
        {
            Isolate(vocoder.soundSpectrum, sound);
            Isolate(vocoder.noiseSpectrum, noise);
            // Of positive frequencies alone, the magnitude is the envelope and the real part the sound itself.
            for (var i = 0; i < Result.Length; i++)
            {
                Result[i] = noiseLevel * Math.Sqrt(sound[i].MagnitudeSquared) * noise[i].Real;
            }
        }

        private void Isolate(Complex64[] spectrum, Complex64[] band)
        {
            Array.Clear(band);
            for (var k = low; k < high; k++) band[k] = spectrum[k] * 2;
            Fourier.Inverse(band);
        }
    }
}
