/*
 * Passes samples through unchanged, but answers GetPresentationConstraints from its own list
 * instead of asking the inner stream. The list has one entry per channel, which the constructor
 * enforces.
 */
using Quarl.Audio.Audiometry;

namespace Quarl.Audio.Filters;

/// <summary>Says which calibration the level of a sound refers to, whatever the sound itself says.</summary>
public class PresentationConstraintOverrideFilter : SimpleQuarlFilter
{
    private readonly IReadOnlyList<PresentationConstraints?> presentationConstraints;

    public PresentationConstraintOverrideFilter(IQuarlStream stream, IEnumerable<PresentationConstraints?> presentationConstraints)
        : base(stream)
    {
        // The copy enumerates the argument once and keeps later changes to the caller's collection
        // from upsetting the count checked below.
        this.presentationConstraints = [.. presentationConstraints];
        if (this.presentationConstraints.Count != stream.Channels)
        {
            throw new StreamCompositionException("Cannot override stream PresentationConstraints with mismatched channel count.");
        }
    }

    /// <summary>
    /// Repeats the same constraint once per channel, so the count matches however many channels the
    /// stream has.
    /// </summary>
    public PresentationConstraintOverrideFilter(IQuarlStream stream, AudiometricCalibration.CalibrationSet calibrationSet, double frequency)
        : this(stream, Enumerable.Repeat(new PresentationConstraints(calibrationSet, frequency, false), stream.Channels)) { }

    public override int Read(float[] data, int offset, int count) => stream.Read(data, offset, count);

    public override IReadOnlyList<PresentationConstraints?> GetPresentationConstraints() => presentationConstraints;
}
