namespace Quarl.Audio.Visualization;

/// <summary>How the spectrum of a sound changes: the spectra of windows that are spread evenly over it.</summary>
/// <param name="Levels">For each window and frequency, ten times the decadic logarithm of the amplitude.</param>
/// <param name="Frequencies">Hertz, evenly spaced.</param>
public sealed record Spectrogram(double[,] Levels, double[] Frequencies)
{
    /// <summary>The level of what has no amplitude at all.</summary>
    public const double Silence = -300;

    /// <summary>32 samples: shorter windows tell nothing about frequencies.</summary>
    private const int LowestOrder = 5;

    public int Windows => Levels.GetLength(0);

    /// <summary>Analyses one channel. A sound that is too short for all the windows gets fewer and shorter ones.</summary>
    /// <param name="windowOrder">A window has 2^windowOrder samples.</param>
    /// <exception cref="ArgumentException">The sound is shorter than any window.</exception>
    public static Spectrogram Decompose(
        ReadOnlySpan<float> samples, int windowCount = 400, int windowOrder = 12, double minFreq = 0,
        double maxFreq = double.PositiveInfinity)
    {
        while (Step(samples.Length, windowCount, windowOrder) <= 0)
        {
            if (--windowOrder < LowestOrder) throw new ArgumentException("Clip too short to evaluate");
            windowCount /= 2;
        }

        var (size, step) = (1 << windowOrder, Step(samples.Length, windowCount, windowOrder));
        var first = Math.Max(1, FrequencyDomain.GetComplexFrequencyBin(size, minFreq));
        var end = (int)Math.Min(size / 2, FrequencyDomain.GetComplexFrequencySample(size, maxFreq) + 2);
        var levels = new double[windowCount, end - first];
        var transform = new WindowedTransform(size);
        for (var window = 0; window < windowCount; window++)
        {
            var spectrum = transform.At(samples, window * step);
            for (var i = first; i < end; i++) levels[window, i - first] = Math.Max(Silence, 10 * Math.Log10(spectrum[i].Magnitude));
        }

        return new(levels, [.. Enumerable.Range(first, end - first).Select(bin => FrequencyDomain.GetComplexSampleFrequency(size, bin))]);
    }

    /// <summary>The level of a window at any frequency, between those that are known or at the nearest of them.</summary>
    public double LevelAt(int window, double frequency)
    {
        var last = Frequencies.Length - 1;
        var place = Math.Clamp((frequency - Frequencies[0]) / (Frequencies[last] - Frequencies[0]) * last, 0, last);
        var below = Math.Min((int)place, last - 1);
        return double.Lerp(Levels[window, below], Levels[window, below + 1], place - below);
    }

    private static int Step(int samples, int windowCount, int windowOrder) =>
        (int)((samples - (1 << windowOrder)) / (windowCount - 1.0));
}
