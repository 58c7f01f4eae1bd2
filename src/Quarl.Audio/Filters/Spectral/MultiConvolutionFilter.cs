/*
 * Hands BlockConvolver one source channel and several impulse responses, which become the channels
 * of the result in the order given; the constructors check the source and gather the responses
 * before the base class sizes its buffers.
 */
namespace Quarl.Audio.Filters;

/// <summary>Convolves a mono sound with an impulse response for each channel of the result.</summary>
public class MultiConvolutionFilter : BlockConvolver
{
    public MultiConvolutionFilter(
        IQuarlStream stream, double[] filterL, double[] filterR, TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Passthrough)
        : base(Mono(stream), Pair(filterL, filterR), rmsBehavior) { }

    public MultiConvolutionFilter(
        IQuarlStream stream, float[] filterL, float[] filterR, TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Passthrough)
        : this(stream, Array.ConvertAll(filterL, tap => (double)tap), Array.ConvertAll(filterR, tap => (double)tap), rmsBehavior) { }

    /// <summary>
    /// The filter's channel count sets that of the result: three channels in it give three.
    /// </summary>
    public MultiConvolutionFilter(
        IQuarlStream stream, IQuarlStream filter, TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Passthrough)
        : base(Mono(stream), ReadImpulses(filter, "MultiConvolutionFilter cannot use an infinite-duration filter."), rmsBehavior) { }

    /// <summary>
    /// BlockConvolver multiplies source channels by responses, so a stereo source with two
    /// responses would come out with four channels.
    /// </summary>
    private static IQuarlStream Mono(IQuarlStream stream) =>
        Require(1, stream, $"MultiConvolutionFilter expects a mono input stream. Input stream had {stream.Channels} channels.");

    /// <summary>
    /// BlockConvolver takes the tap count from the first response alone: a longer second one would
    /// lose its tail, a shorter one would be read past its end.
    /// </summary>
    private static double[][] Pair(double[] left, double[] right) => left.Length == right.Length
        ? [left, right]
        : throw new StreamCompositionException(
            $"MultiConvolutionFilter expects filterL and filterR lengths match. Filter lengths: {left.Length} {right.Length}.");
}
