/*
 * Hands BlockConvolver a single impulse response, so the result keeps the channel count of the
 * source and grows by the taps less one: 1000 samples through 100 taps give 1099.
 */
namespace Quarl.Audio.Filters;

/// <summary>Convolves every channel of a stream with one impulse response.</summary>
public class ConvolutionFilter : BlockConvolver
{
    public ConvolutionFilter(IQuarlStream stream, double[] filter, TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Recalculate)
        : base(stream, [filter], rmsBehavior) { }

    public ConvolutionFilter(IQuarlStream stream, float[] filter, TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Recalculate)
        : this(stream, Array.ConvertAll(filter, tap => (double)tap), rmsBehavior) { }

    /// <summary>
    /// Require runs before ReadImpulses, so a filter with several channels throws before its
    /// samples are read.
    /// </summary>
    public ConvolutionFilter(IQuarlStream stream, IQuarlStream filter, TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Recalculate)
        : base(stream, ReadImpulses(
            Require(1, filter, "ConvolutionFilter expects a single-channel filter."),
            "ConvolutionFilter cannot use an infinite-duration filter."), rmsBehavior)
    { }
}
