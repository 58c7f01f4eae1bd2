/*
 * Turns a total duration, or two counts of silent frames, into the padding that StreamPadder
 * performs: the duration path works out both counts and joins the path for counts, where an
 * endless stream is refused before the base constructor runs.
 */
namespace Quarl.Audio.Filters;

/// <summary>Puts a stream in the middle of a longer silence.</summary>
public class StreamCenterer : StreamPadder
{
    /// <summary>The result lasts <paramref name="totalDuration"/> seconds, rounded up; an odd frame goes before the sound.</summary>
    public StreamCenterer(IQuarlStream stream, double totalDuration) : this(stream, SilenceAround(stream, totalDuration)) { }

    public StreamCenterer(IQuarlStream stream, int preDelaySamples, int postDelaySamples)
        : base(RequireFinite(stream), preDelaySamples, postDelaySamples, TransformRMSBehavior.Passthrough) { }

    private StreamCenterer(IQuarlStream stream, (int Before, int After) silence) : this(stream, silence.Before, silence.After) { }

    private static (int Before, int After) SilenceAround(IQuarlStream stream, double totalDuration)
    {
        if (totalDuration < stream.Duration())
        {
            throw new StreamCompositionException("StreamCenterer cannot center a stream inside a window of greater duration.");
        }

        // At 1000 frames a second, 0.0105 seconds round up to 11 frames; a sound of 4 leaves 7,
        // split into 4 before and 3 after.
        var silence = (int)Math.Ceiling(stream.SamplingRate * totalDuration) - stream.ChannelSamples;
        return (silence - silence / 2, silence / 2);
    }

    private static IQuarlStream RequireFinite(IQuarlStream stream) => stream.ChannelSamples == IQuarlStream.Endless
        ? throw new StreamCompositionException("StreamCenterer cannot operate on infinite streams.")
        : stream;
}
