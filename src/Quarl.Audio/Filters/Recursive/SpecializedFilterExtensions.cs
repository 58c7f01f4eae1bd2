namespace Quarl.Audio.Filters;

/// <summary>The second-order filters as steps of a chain.</summary>
public static class SpecializedFilterExtensions
{
    public static IQuarlStream BiQuadBandpassFilter(
        this IQuarlStream stream, double criticalFrequency, double qFactor = double.NaN,
        TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Recalculate) =>
        BiQuadFilter.BandpassFilter(stream, criticalFrequency, qFactor, rmsBehavior);

    public static IQuarlStream BiQuadHighpassFilter(
        this IQuarlStream stream, double criticalFrequency, double qFactor = double.NaN,
        TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Recalculate) =>
        BiQuadFilter.HighpassFilter(stream, criticalFrequency, qFactor, rmsBehavior);

    public static IQuarlStream BiQuadLowpassFilter(
        this IQuarlStream stream, double criticalFrequency, double qFactor = double.NaN,
        TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Recalculate) =>
        BiQuadFilter.LowpassFilter(stream, criticalFrequency, qFactor, rmsBehavior);

    public static IQuarlStream BiQuadNotchFilter(
        this IQuarlStream stream, double criticalFrequency, double qFactor = double.NaN,
        TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Recalculate) =>
        BiQuadFilter.NotchFilter(stream, criticalFrequency, qFactor, rmsBehavior);

    public static IQuarlStream BiQuadLowShelfFilter(
        this IQuarlStream stream, double criticalFrequency, double dbGain,
        TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Recalculate) =>
        BiQuadFilter.LowShelfFilter(stream, criticalFrequency, dbGain, rmsBehavior);

    public static IQuarlStream BiQuadHighShelfFilter(
        this IQuarlStream stream, double criticalFrequency, double dbGain,
        TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Recalculate) =>
        BiQuadFilter.HighShelfFilter(stream, criticalFrequency, dbGain, rmsBehavior);
}
