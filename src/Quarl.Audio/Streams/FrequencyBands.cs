namespace Quarl.Audio;

public static class FrequencyBands
{
    /// <summary>
    /// The edges of neighbouring bands that are equally wide to the ear: frequencies from the lower bound to the upper one, each the
    /// same multiple of the one before.
    /// </summary>
    public static IEnumerable<double> GetExponentialDistribution(double freqLowerBound, double freqUpperBound, int bandCount)
    {
        var ratio = Math.Pow(freqUpperBound / freqLowerBound, 1.0 / bandCount);
        if (!double.IsFinite(ratio)) ratio = 1;
        var frequency = freqLowerBound;
        for (var i = 0; i <= bandCount; i++, frequency *= ratio) yield return frequency;
    }
}
