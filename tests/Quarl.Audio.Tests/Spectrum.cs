using Quarl.Mathematics;

namespace Quarl.Audio.Tests;

/// <summary>The power of a mono sound at 44100 Hz, by frequency.</summary>
internal sealed class Spectrum
{
    private readonly double[] power;

    public Spectrum(float[] samples)
    {
        var bins = Array.ConvertAll(samples, sample => (Complex64)sample);
        Fourier.Forward(bins);
        power = Array.ConvertAll(bins, bin => bin.MagnitudeSquared);
    }

    /// <summary>Mean power of the bins of a band, in dB.</summary>
    public double Level(double from, double to) => 10 * Math.Log10(power[Bin(from)..Bin(to)].Average());

    /// <summary>The strongest frequency within a band.</summary>
    public double Peak(double from, double to) =>
        (Bin(from) + power[Bin(from)..Bin(to)].Index().MaxBy(bin => bin.Item).Index) * 44100.0 / power.Length;

    private int Bin(double frequency) => (int)Math.Round(frequency * power.Length / 44100);
}
