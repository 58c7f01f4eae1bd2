using Quarl.Audio.Envelopes;
using Quarl.Audio.Filters;

namespace Quarl.Audio;

public static partial class QuarlStreamExtensions
{
    /// <summary>Keeps what is read, so that every later pass comes from memory.</summary>
    public static IQuarlStream StreamCache(this IQuarlStream stream) => new StreamCacher(stream);

    /// <summary>Puts the sound in the middle of at least <paramref name="minimumDuration"/> seconds.</summary>
    public static IQuarlStream Center(this IQuarlStream stream, double minimumDuration = 0) =>
        new StreamCenterer(stream, Math.Max(stream.Duration(), minimumDuration));

    /// <summary>Surrounds the sound by frames of silence.</summary>
    public static IQuarlStream Center(this IQuarlStream stream, int preDelaySamples, int postDelaySamples) =>
        new StreamCenterer(stream, preDelaySamples, postDelaySamples);

    /// <summary>Adds silence up to a duration in seconds. With <c>Front</c>, the silence comes first.</summary>
    public static IQuarlStream PadTo(
        this IQuarlStream stream, double duration, StreamPadder.StimulusPlacement placement,
        TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Passthrough) =>
        new StreamPadder(stream, duration, placement, rmsBehavior);

    /// <summary>Adds seconds of silence.</summary>
    public static IQuarlStream PadBy(
        this IQuarlStream stream, double prependDuration, double appendDuration,
        TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Passthrough) =>
        new StreamPadder(stream, prependDuration, appendDuration, rmsBehavior);

    /// <summary>Adds frames of silence.</summary>
    public static IQuarlStream PadBy(
        this IQuarlStream stream, int prependSamples, int appendSamples,
        TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Passthrough) =>
        new StreamPadder(stream, prependSamples, appendSamples, rmsBehavior);

    /// <summary>Cuts the sound to seconds, from frame <paramref name="offset"/> on.</summary>
    public static IQuarlStream Truncate(
        this IQuarlStream stream, double totalDuration, int offset = 0,
        TransformRMSBehavior transformRMSBehavior = TransformRMSBehavior.Passthrough) =>
        new StreamTruncator(stream, totalDuration, offset, transformRMSBehavior);

    /// <summary>Cuts the sound to frames, from frame <paramref name="offset"/> on; -1 keeps all that follow.</summary>
    public static IQuarlStream Truncate(
        this IQuarlStream stream, int totalChannelSamples, int offset = 0,
        TransformRMSBehavior transformRMSBehavior = TransformRMSBehavior.Passthrough) =>
        new StreamTruncator(stream, totalChannelSamples, offset, transformRMSBehavior);

    /// <summary>Skips the first seconds, or delays the sound when <paramref name="timeShift"/> is negative.</summary>
    public static IQuarlStream TimeShift(this IQuarlStream stream, double timeShift) => new StreamTimeShiftFilter(stream, timeShift);

    /// <summary>Skips the first frames, or delays the sound when <paramref name="sampleShift"/> is negative.</summary>
    public static IQuarlStream SampleShift(this IQuarlStream stream, int sampleShift) => new StreamTimeShiftFilter(stream, sampleShift);

    /// <summary>Plays the sound over and over.</summary>
    public static IQuarlStream Loop(this IQuarlStream stream) => new StreamRepeater(stream);

    /// <summary>Starts at a frame, and plays what comes before it at the end.</summary>
    public static IQuarlStream CyclicalRotate(this IQuarlStream stream, int sampleRotation) =>
        new CyclicalRotatorFilter(stream, sampleRotation);

    /// <inheritdoc cref="CyclicalRotate(IQuarlStream, int)"/>
    public static IQuarlStream CyclicalRotate(this IQuarlStream stream, double timeRotation) =>
        new CyclicalRotatorFilter(stream, timeRotation);

    /// <summary>Starts at a fraction of the sound, and plays what comes before it at the end.</summary>
    public static IQuarlStream CyclicalRotateRatio(this IQuarlStream stream, double fractionalRotation) => fractionalRotation switch
    {
        0 or 1 => stream,
        > 0 and < 1 => new CyclicalRotatorFilter(stream, (int)(stream.ChannelSamples * fractionalRotation)),
        _ => throw new StreamCompositionException("CyclicalRotatorFilter requires fractionalRotation between 0 and 1"),
    };

    /// <summary>Cuts the sound to seconds and fades it in and out.</summary>
    public static IQuarlStream Window(
        this IQuarlStream stream, double totalDuration, Windowing.Function function = Windowing.Function.Hamming,
        int smoothingSamples = 1000) =>
        new StreamWindower(stream, function, totalDuration, smoothingSamples, 0, TransformRMSBehavior.Passthrough);

    /// <summary>Fades the sound in and out.</summary>
    public static IQuarlStream Window(
        this IQuarlStream stream, Windowing.Function function = Windowing.Function.Hamming, int smoothingSamples = 1000) =>
        stream.Window(double.NaN, function, smoothingSamples);

    /// <summary>
    /// Fades the sound in and out, each in its own way, from frame <paramref name="sampleShift"/> on; -1 keeps all that follow.
    /// </summary>
    public static IQuarlStream Window(
        this IQuarlStream stream, Windowing.Function openingFunction, Windowing.Function closingFunction,
        int openingSmoothingSamples = 1000, int closingSmoothingSamples = 1000, int sampleShift = 0, int totalChannelSamples = -1) =>
        new StreamWindower(
            stream, openingFunction, closingFunction, openingSmoothingSamples, closingSmoothingSamples, sampleShift, totalChannelSamples,
            TransformRMSBehavior.Passthrough);

    /// <summary>Multiplies every frame by the next value of an envelope.</summary>
    public static IQuarlStream ApplyEnvelope(
        this IQuarlStream stream, IQuarlEnvelopeStream envelope, TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Passthrough) =>
        new StreamEnveloper(stream, envelope, rmsBehavior);
}
