using Quarl.Audio;
using Quarl.Audio.Audiometry;
using Quarl.Mathematics;

namespace Brisel.Material;

/// <summary>
/// A noise in which tones of all frequencies are just heard at the same hearing level, so that one can tell where an ear has no working
/// hair cells: there, a tone must be much louder. A tone is heard when it stands in a certain proportion to the noise that its
/// auditory filter lets through. So the power in each filter follows the reference thresholds of the headphones.
/// </summary>
public static class ThresholdEqualizingNoise
{
    /// <summary>The band that matters for tones from 500 Hz to 4 kHz. More of it would only be louder.</summary>
    private const double LowestFrequency = 354, HighestFrequency = 6500;

    /// <summary>47.6 seconds.</summary>
    private const int Length = 1 << 21;

    /// <summary>Leaves room for the highest peaks.</summary>
    private const double RMS = 0.1;

    private static readonly TransducerProfile Headphones = new(
        "HDA 200",
        new(250, 18), new(500, 11), new(750, 6), new(1000, 5.5), new(1500, 5.5), new(2000, 4.5), new(3000, 2.5), new(4000, 9.5),
        new(6000, 17), new(8000, 17.5));

    public static Task Write(string folder, IProgress<float>? progress, CancellationToken abort) => Task.Run(() =>
    {
        var samples = Render();
        abort.ThrowIfCancellationRequested();
        progress?.Report(0.7f);
        if (!WaveEncoding.SaveFile(Path.Combine(folder, "TEN noise HDA-200.wav"), 1, IQuarlStream.StandardRate, samples))
        {
            throw new IOException("The noise couldn't be written.");
        }
    }, abort);

    internal static float[] Render()
    {
        // The same noise on every device.
        var random = new Random(200);
        var spectrum = new Complex64[Length];
        var power = 0.0;
        for (var i = Bin(LowestFrequency); i <= Bin(HighestFrequency); i++)
        {
            var magnitude = Math.Pow(10, GetDensity((double)i * IQuarlStream.StandardRate / Length) / 20)
                * CustomRandom.RayleighDistribution(random.NextDouble());
            spectrum[i] = Complex64.FromPolarCoordinates(magnitude, 2 * Math.PI * random.NextDouble());
            power += magnitude * magnitude / 2;
        }

        Fourier.Inverse(spectrum);
        var factor = RMS / Math.Sqrt(power);
        return Array.ConvertAll(spectrum, sample => (float)(factor * sample.Real));
    }

    /// <summary>The power within 1 Hz, in dB.</summary>
    private static double GetDensity(double frequency)
    {
        var filterWidth = 24.7 * (0.00437 * frequency + 1);
        return Headphones.GetRETSPL(frequency) - 10 * Math.Log10(filterWidth);
    }

    private static int Bin(double frequency) => (int)Math.Round(frequency * Length / IQuarlStream.StandardRate);
}
