namespace Quarl.Audio.Filters;

/// <summary>Skips the beginning of a stream (positive shifts) or delays it by silence (negative ones).</summary>
public class StreamTimeShiftFilter : PlacementFilter
{
    /// <summary>Shifts by seconds.</summary>
    public StreamTimeShiftFilter(IQuarlStream stream, double timeShift) : this(stream, ToFrames(stream, timeShift)) { }

    /// <summary>Shifts by frames.</summary>
    public StreamTimeShiftFilter(IQuarlStream stream, int sampleShift)
        : base(stream, Shift(stream.ChannelSamples, sampleShift), TransformRMSBehavior.Passthrough) { }

    private static Placement Shift(int frames, int shift) =>
        shift > 0 ? new(0, shift, Placement.Remaining(frames, shift), 0) : new(-shift, 0, frames, 0);
}
