using Quarl.Audio.Envelopes;
using Quarl.Mathematics;

namespace Quarl.Audio.Visualization;

/// <summary>How the power of a sound is spread over its frequencies.</summary>
public static class PowerSpectralDensity
{
    /// <summary>
    /// The mean spectrum of overlapping windows, in dB, for 2^<paramref name="windowOrder"/> / 2 frequencies from 0 up to half the
    /// sampling rate. A frequency without any power has -∞ dB.
    /// </summary>
    /// <param name="samples">One channel.</param>
    /// <param name="overlap">In percent of a window.</param>
    public static double[] Decompose(ReadOnlySpan<float> samples, int windowOrder = 12, int overlap = 50)
    {
        var size = 1 << windowOrder;
        var shared = size * overlap / 100;
        var count = Math.Max(1, (samples.Length - shared) / (size - shared));
        var window = new float[size];
        new BlackmanHarrisEnvelope(size).Read(window, 0, size);

        var spectrum = new double[size / 2];
        var buffer = new Complex64[size];
        for (var frame = 0; frame < count; frame++)
        {
            var left = samples[Math.Min(frame * (size - shared), samples.Length)..];
            for (var i = 0; i < size; i++) buffer[i] = new(i < left.Length ? (double)left[i] * window[i] : 0, 0);
            Fourier.Forward(buffer);
            for (var i = 0; i < spectrum.Length; i++) spectrum[i] += buffer[i].MagnitudeSquared / size / count;
        }
        return Array.ConvertAll(spectrum, power => 10 * Math.Log10(power));
    }
}
