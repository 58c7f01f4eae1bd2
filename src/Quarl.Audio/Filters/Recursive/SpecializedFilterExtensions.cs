/*
 * Builds second-order filters from a frequency in Hz: Angle relates it to the sampling rate,
 * BiQuadCoefficients turns the angle into numbers that stay fixed from then on, and BiQuadFilter
 * applies them.
 */
namespace Quarl.Audio.Filters;

/// <summary>Second-order filters of mono sounds.</summary>
public static class SpecializedFilterExtensions
{
    /// <summary>
    /// The level at criticalFrequency is kept and falls off to both sides. A quality that is not
    /// finite, like the default, becomes 0.7071; a negative one throws.
    /// </summary>
    public static IQuarlStream BiQuadBandpassFilter(
        this IQuarlStream stream, double criticalFrequency, double qFactor = double.NaN,
        TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Recalculate) =>
        new BiQuadFilter(stream, BiQuadCoefficients.BandPass(Angle(stream, criticalFrequency), qFactor), rmsBehavior);

    public static IQuarlStream BiQuadHighpassFilter(
        this IQuarlStream stream, double criticalFrequency, double qFactor = double.NaN,
        TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Recalculate) =>
        new BiQuadFilter(stream, BiQuadCoefficients.HighPass(Angle(stream, criticalFrequency), qFactor), rmsBehavior);

    /// <summary>
    /// At criticalFrequency the gain equals the quality, so the default gives 0.7071, about 3 dB
    /// down.
    /// </summary>
    public static IQuarlStream BiQuadLowpassFilter(
        this IQuarlStream stream, double criticalFrequency, double qFactor = double.NaN,
        TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Recalculate) =>
        new BiQuadFilter(stream, BiQuadCoefficients.LowPass(Angle(stream, criticalFrequency), qFactor), rmsBehavior);

    /// <summary>
    /// A higher quality makes the gap around criticalFrequency narrower.
    /// </summary>
    public static IQuarlStream BiQuadNotchFilter(
        this IQuarlStream stream, double criticalFrequency, double qFactor = double.NaN,
        TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Recalculate) =>
        new BiQuadFilter(stream, BiQuadCoefficients.Notch(Angle(stream, criticalFrequency), qFactor), rmsBehavior);

    /// <summary>
    /// The level well below criticalFrequency changes by dbGain: 20 dB is a factor of 10, and -20
    /// dB uses the inverse filter for a factor of 0.1.
    /// </summary>
    public static IQuarlStream BiQuadLowShelfFilter(
        this IQuarlStream stream, double criticalFrequency, double dbGain,
        TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Recalculate) =>
        new BiQuadFilter(stream, BiQuadCoefficients.LowShelf(Angle(stream, criticalFrequency), dbGain), rmsBehavior);

    public static IQuarlStream BiQuadHighShelfFilter(
        this IQuarlStream stream, double criticalFrequency, double dbGain,
        TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Recalculate) =>
        new BiQuadFilter(stream, BiQuadCoefficients.HighShelf(Angle(stream, criticalFrequency), dbGain), rmsBehavior);

    /// <summary>
    /// 12000 Hz at a rate of 48000 gives π/4. Half the rate would give π/2, where the tangent has
    /// no bound, so BiQuadCoefficients limits the angle to just below it.
    /// </summary>
    private static double Angle(IQuarlStream stream, double frequency) => Math.PI * frequency / stream.SamplingRate;
}
