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
        var transform = new WindowedTransform(size);
        var spectrum = new double[size / 2];
        for (var frame = 0; frame < count; frame++)
        {
            var stretch = transform.At(samples, frame * (size - shared));
            for (var i = 0; i < spectrum.Length; i++) spectrum[i] += stretch[i].MagnitudeSquared / size / count;
        }
        return Array.ConvertAll(spectrum, power => 10 * Math.Log10(power));
    }
}
