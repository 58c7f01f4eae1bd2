namespace Quarl.Audio.Filters;

/// <summary>Bands of frequencies.</summary>
internal static class FrequencyBands
{
    /// <summary>The edges of bands that are equally wide to the ear: each is the same multiple of the one before.</summary>
    public static IEnumerable<double> GetExponentialDistribution(double freqLowerBound, double freqUpperBound, int bandCount)
    {
        var ratio = Math.Pow(freqUpperBound / freqLowerBound, 1.0 / bandCount);
        if (!double.IsFinite(ratio)) ratio = 1;
        var frequency = freqLowerBound;
        for (var i = 0; i <= bandCount; i++, frequency *= ratio) yield return frequency;
    }
}
