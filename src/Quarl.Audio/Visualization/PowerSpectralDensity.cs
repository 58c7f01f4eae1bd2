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

    /// <summary>The mean spectrum with its peak at 0 dB. What has no power at all is as faint as the faintest of the others.</summary>
    /// <returns>Also how many dB were taken from all of it.</returns>
    public static (double[] Spectrum, double Shift) DecomposeAndShift(ReadOnlySpan<float> samples, int windowOrder = 12)
    {
        var spectrum = Decompose(samples, windowOrder);
        double[] finite = [.. spectrum.Where(double.IsFinite).DefaultIfEmpty()];
        var (faintest, peak) = (finite.Min(), finite.Max());
        return (Array.ConvertAll(spectrum, power => (double.IsFinite(power) ? power : faintest) - peak), peak);
    }

    /// <summary>Whether so much of a recording lies at the limit that it must have been cut off there.</summary>
    /// <param name="share">From which share of its samples on.</param>
    public static bool IsClipped(ReadOnlySpan<float> samples, double limit = 0.95, double share = 0.25)
    {
        var atLimit = 0;
        foreach (var sample in samples)
        {
            if (Math.Abs(sample) >= (float)limit) atLimit++;
        }
        return atLimit >= samples.Length * share;
    }
}
