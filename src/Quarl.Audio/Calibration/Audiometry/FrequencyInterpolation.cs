using Quarl.Mathematics;

namespace Quarl.Audio.Audiometry;

internal static class FrequencyInterpolation
{
    /// <summary>
    /// The value between those of the neighbouring frequencies, straight over the logarithm of frequency. Beyond the
    /// ends, the value there holds on.
    /// </summary>
    public static double At<T>(double frequency, IReadOnlyList<T> points, Func<T, double> frequencyOf, Func<T, double> valueOf)
    {
        if (points.Count == 0 || double.IsNaN(frequency)) return double.NaN;
        var upper = 0;
        while (upper < points.Count && frequencyOf(points[upper]) <= frequency) upper++;
        if (upper == 0) return valueOf(points[0]);
        var lower = points[upper - 1];
        if (upper == points.Count || frequencyOf(lower) == frequency) return valueOf(lower);
        var share = Math.Log(frequency / frequencyOf(lower)) / Math.Log(frequencyOf(points[upper]) / frequencyOf(lower));
        return GeneralMath.Lerp(valueOf(lower), valueOf(points[upper]), share);
    }
}
