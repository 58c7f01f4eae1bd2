/*
 * Works out how many silent frames go on either side of a stream and leaves the delivery to
 * PlacementFilter. The constructors compute a Placement before the base constructor runs, so a
 * request that can't be met throws before there is a filter. Durations for the two sides become
 * frames first and then take the path for frame counts.
 */
using Quarl.Host;

namespace Quarl.Audio.Filters;

/// <summary>Puts silence before and after a stream.</summary>
public class StreamPadder : PlacementFilter
{
    /// <summary>Where the silence goes: before the sound, around it, or after it.</summary>
    public enum StimulusPlacement { Front, Center, Back }

    /// <summary>Pads to a total duration in seconds.</summary>
    public StreamPadder(IQuarlStream stream, double totalDuration, StimulusPlacement stimPlacement, TransformRMSBehavior rmsBehavior)
        : base(stream, Fill(stream, totalDuration, stimPlacement), rmsBehavior) { }

    /// <summary>Pads by durations in seconds.</summary>
    public StreamPadder(IQuarlStream stream, double prependDuration, double appendDuration, TransformRMSBehavior rmsBehavior)
        : this(stream, ToFrames(stream, prependDuration), ToFrames(stream, appendDuration), rmsBehavior) { }

    /// <summary>Pads by numbers of frames.</summary>
    public StreamPadder(IQuarlStream stream, int prependSamples, int appendSamples, TransformRMSBehavior rmsBehavior)
        : base(stream, Surround(stream, prependSamples, appendSamples), rmsBehavior) { }

    public override int Read(float[] data, int offset, int count)
    {
        var read = base.Read(data, offset, count);
        // A short read is expected at the end of the padded length, so only a shortfall before it
        // is logged; the caller still gets the true count.
        if (read < count && Position < ChannelSamples) Log.Warning("Didn't finish reading expected samples and hit the end.");
        return read;
    }

    private static Placement Fill(IQuarlStream stream, double totalDuration, StimulusPlacement placement)
    {
        // The padding is what the total leaves beside the sound, so the sound needs a known
        // length.
        if (stream.ChannelSamples == IQuarlStream.Endless)
        {
            throw new StreamCompositionException("Cannot pad infinite stream using stimPlacement");
        }
        var padding = ToFrames(stream, totalDuration) - stream.ChannelSamples;
        if (padding < 0) throw new StreamCompositionException("Stimulus exceeds targeted padding length");
        // Only the silence after the sound is chosen; the rest goes before it. A padding of 5
        // frames, centred, gives 2 after and 3 before.
        var after = placement switch
        {
            StimulusPlacement.Front => 0,
            StimulusPlacement.Center => padding / 2,
            StimulusPlacement.Back => padding,
            _ => throw new NotSupportedException($"Stimulus Placement not supported: {placement}"),
        };
        return new(padding - after, 0, stream.ChannelSamples, after);
    }

    private static Placement Surround(IQuarlStream stream, int before, int after)
    {
        if (before < 0) throw new StreamCompositionException("Cannot prepend negative durations");
        if (after < 0) throw new StreamCompositionException("Cannot append negative durations");
        // Silence before an endless stream is allowed, as the sound still comes; silence after it
        // would never be reached.
        if (after > 0 && stream.ChannelSamples == IQuarlStream.Endless)
        {
            throw new StreamCompositionException("Cannot append padding to an infinite stream");
        }

        return new(before, 0, stream.ChannelSamples, after);
    }
}
