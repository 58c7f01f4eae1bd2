using Quarl.Audio.Envelopes;
using Quarl.Audio.Filters;
using Quarl.Mathematics;

namespace Quarl.Audio;

public static partial class QuarlStreamExtensions
{
    /// <summary>Convolves every channel with an impulse response.</summary>
    public static IQuarlStream Convolve(
        this IQuarlStream stream, double[] filter, TransformRMSBehavior transformRMSBehavior = TransformRMSBehavior.Recalculate) =>
        new ConvolutionFilter(stream, filter, transformRMSBehavior);

    /// <summary>Convolves a mono sound with each channel of an impulse response.</summary>
    public static IQuarlStream MultiConvolve(
        this IQuarlStream stream, IQuarlStream filter, TransformRMSBehavior transformRMSBehavior = TransformRMSBehavior.Passthrough) =>
        new MultiConvolutionFilter(stream, filter, transformRMSBehavior);

    /// <summary>Convolves a mono sound with an impulse response for each ear.</summary>
    public static IQuarlStream MultiConvolve(
        this IQuarlStream stream, float[] filter1, float[] filter2,
        TransformRMSBehavior transformRMSBehavior = TransformRMSBehavior.Passthrough) =>
        new MultiConvolutionFilter(stream, filter1, filter2, transformRMSBehavior);

    /// <inheritdoc cref="MultiConvolve(IQuarlStream, float[], float[], TransformRMSBehavior)"/>
    public static IQuarlStream MultiConvolve(
        this IQuarlStream stream, double[] filter1, double[] filter2,
        TransformRMSBehavior transformRMSBehavior = TransformRMSBehavior.Passthrough) =>
        new MultiConvolutionFilter(stream, filter1, filter2, transformRMSBehavior);

    /// <summary>
    /// Filters a mono sound at a frequency that follows an envelope, from <paramref name="freqLB"/> at -1 to
    /// <paramref name="freqUB"/> at +1.
    /// </summary>
    public static IQuarlStream ContinuousFilter(
        this IQuarlStream stream, IQuarlEnvelopeStream envelopeStream, ContinuousFilter.FilterType filterType, double freqLB, double freqUB,
        double qFactor = double.NaN, TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Recalculate) =>
        new ContinuousFilter(stream, envelopeStream, filterType, freqLB, freqUB, qFactor, rmsBehavior);

    /// <summary>Shifts the phases of a mono sound.</summary>
    public static IQuarlStream AllPass(
        this IQuarlStream stream, Complex64 coefficient, int delay, TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Passthrough) =>
        new AllPassFilter(stream, coefficient, delay, rmsBehavior);

    /// <summary>Plays the sound faster or slower at the same pitch.</summary>
    public static IQuarlStream PhaseVocode(
        this IQuarlStream stream, double speed, TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Passthrough) =>
        new PhaseVocoder(stream, speed, rmsBehavior);

    /// <summary>Shifts each band of a mono sound by a random time.</summary>
    public static IQuarlStream CarlileShuffle(
        this IQuarlStream stream, double freqLowerBound = 20, double freqUpperBound = 16000, int bandCount = 22,
        TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Passthrough, Random? randomizer = null) =>
        new CarlileShuffler(stream, freqLowerBound, freqUpperBound, bandCount, rmsBehavior, randomizer);

    /// <inheritdoc cref="CarlileShuffle(IQuarlStream, double, double, int, TransformRMSBehavior, Random?)"/>
    /// <param name="frequencyDistribution">The edges of the bands, in Hz, from low to high.</param>
    public static IQuarlStream CarlileShuffle(
        this IQuarlStream stream, IEnumerable<double> frequencyDistribution,
        TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Passthrough, Random? randomizer = null) =>
        new CarlileShuffler(stream, frequencyDistribution, rmsBehavior, randomizer);

    /// <summary>Replaces each band of a mono sound by noise that is as loud at every moment.</summary>
    public static IQuarlStream NoiseVocode(
        this IQuarlStream stream, double freqLowerBound = 20, double freqUpperBound = 16000, int bandCount = 22, int fftSize = 4096,
        int overlapRatio = 4, TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Passthrough, Random? randomizer = null) =>
        new NoiseVocoder(stream, freqLowerBound, freqUpperBound, bandCount, fftSize, overlapRatio, rmsBehavior, randomizer);

    /// <summary>Lets the frequencies of a mono sound swing up and down, by <paramref name="modulationDepth"/> Hz at most.</summary>
    public static IQuarlStream FrequencyModulation(this IQuarlStream stream, double modulationRate, double modulationDepth) =>
        new FrequencyModulationFilter(stream, modulationRate, modulationDepth);

    /// <summary>Delays what each ear hears, by seconds.</summary>
    public static IQuarlStream SinglePassPhaseReencode(this IQuarlStream stream, double leftTimeShift, double rightTimeShift) =>
        new SinglePassPhaseReencoder(stream, leftTimeShift, rightTimeShift);
}
