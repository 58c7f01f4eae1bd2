/*
 * Turns a set of sine components into one stream, by a single frequency domain frame, by adding
 * wave streams or by overlapping frames. Callers hand over the tones and, if their sound has a
 * length of its own, the seconds it needs; the single frame takes its size from that, while the
 * other two techniques ignore it. One tone alone goes through the same path as a list of one,
 * unless a technique has a shorter way. The checks on the settings are separate from the building
 * of the sound and also look at the stimuli around the technique.
 */
using Brisel.Stimuli.Transforms;
using Quarl.Audio;
using Quarl.Audio.Filters;
using Quarl.Audio.Synthesis;
using Quarl.Parameters;
using Quarl.Parameters.Exceptions;

namespace Brisel.Stimuli.Synthesized;

[PropertyGroupTitle("Compositional Technique")]
[PropertyGroupInfo("How the sine components are combined to generate the signal.")]
public interface ICompositionalTechnique : IPropertyGroup
{
    /// <param name="seconds">How much of the sound a stimulus needs that has a length of its own.</param>
    IQuarlStream GetStream(IEnumerable<ComplexCarrierTone> components, double seconds = 0);

    /// <summary>
    /// A default for techniques that treat one tone like many. As it lives on the interface, it is
    /// reached through a reference of type ICompositionalTechnique, not through one of the class.
    /// </summary>
    IQuarlStream GetStream(ComplexCarrierTone component, double seconds = 0) => GetStream([component], seconds);
}

[PropertyChoiceTitle("Frequency Domain (Single)")]
[PropertyChoiceInfo(
    "A single Frequency Domain frame is used.  The maximum duration must be specified.  This is used to determine the required size of the "
    + "Frequency Domain buffer.  Greater duration control can be achieved with a trucator.")]
public sealed class FrequencyDomainSingle : StimulusPropertyGroup, ICompositionalTechnique, IVerifiedGroup, IQualifiedGroup
{
    [DoubleFieldDisplay("Duration", 1000, 0, 60000, "ms")]
    [FieldInfo("How long a \"Waveform Composition\" can be at most. Usually 1000 ms. All other sounds have their own length.")]
    public double Duration { get; set; }
    [DisplayInputFieldKey] public string DurationKey { get; set; } = "";

    /// <summary>
    /// Duration is in milliseconds and seconds is not, hence the division. The longer of the two
    /// wins: 1000 ms and 1.5 seconds give a buffer of 1.5 seconds, and without seconds Duration
    /// alone decides.
    /// </summary>
    public IQuarlStream GetStream(IEnumerable<ComplexCarrierTone> components, double seconds = 0) =>
        new SingleFrequencyDomainToneComposer(components, Math.Max(Duration / 1000, seconds));

    public SettingsFault? FindFault() => this.FindEmptiness("Duration", Duration);

    /// <summary>
    /// Compares the longest cut of the truncators that act on this sound with the length of the
    /// frame, and returns null when there is nothing to tell.
    /// </summary>
    public string? FindReservation()
    {
        // Outside a waveform composition Duration is not compared with truncators, and without
        // known values there is nothing to compare.
        if (!this.IsKnown() || this.GetAbove<WaveformCompositionStimulus>() is not { } stimulus) return null;
        // A truncator can belong to the stimulus itself or to the collection around it. Either may
        // be missing, so the array can hold nulls, which OfType drops in the next step.
        TransformCollection?[] transforms = [stimulus.TransformCollection, stimulus.GetAbove<StimulusCollection>()?.TransformCollection];
        // DefaultIfEmpty keeps Max from throwing when there is no truncator. The default it
        // supplies does not exceed Duration, so the result is then null.
        var wanted = transforms.OfType<TransformCollection>().SelectMany(collection => collection.Transforms).OfType<TruncatorTransform>()
            .Select(truncator => truncator.LongestDuration).DefaultIfEmpty().Max();
        // Both are milliseconds. A cut at 1500 with a Duration of 1000 gives the message, a cut at
        // exactly 1000 does not.
        return wanted > Duration
            ? $"The sound ends after {Duration} ms, before the \"Truncator\" cuts it at {wanted} ms. Raise \"Duration\" to hear all of it."
            : null;
    }
}

[PropertyChoiceTitle("Additive Synthesis")]
[PropertyChoiceInfo(
    "Every sine component is calculated and added.  The duration is unlimited and should be controlled with a truncator.  This method is "
    + "the most accurate, but doesn't scale well with large numbers of components.")]
public sealed class AdditiveSynthesisTechnique : StimulusPropertyGroup, ICompositionalTechnique
{
    /// <summary>
    /// Each tone becomes a stream of its own and the adder sums them, so the work grows with the
    /// number of tones. No buffer has to be sized, so seconds is not used.
    /// </summary>
    public IQuarlStream GetStream(IEnumerable<ComplexCarrierTone> components, double seconds = 0) =>
        new StreamAdder(components.Join().Select(tone => tone.ToWaveStream()));

    /// <summary>
    /// Takes the place of the interface's default, so that a single tone is played directly,
    /// without an adder around it.
    /// </summary>
    public IQuarlStream GetStream(ComplexCarrierTone component, double seconds = 0) => component.ToWaveStream();
}

[PropertyChoiceTitle("Frequency Domain (Continuous)")]
[PropertyChoiceInfo(
    "Progressive, overlapping Frequency Domain frames are calculated.  The duration is unlimited and should be controlled with a truncator."
    + "  The Frame Sample Order specifies the number of samples in each frame, as a power of two.  Thus a Frame Sample Order of 11 is "
    + "2^11, or 2048 samples per frame.  The Frame Overlap Factor determines how much each successive frame is advanced from the prior.  "
    + "A factor of 8 means the 2nd frame is 1/8th the number of Frame Samples advanced from the 1st.  Overlap helps eliminate frame edge "
    + "artifacts.")]
public sealed class FrequencyDomainContinuous : StimulusPropertyGroup, ICompositionalTechnique, IVerifiedGroup
{
    /// <summary>24 seconds. Longer frames are a slip, and nobody would wait for them.</summary>
    private const int HighestOrder = 20;

    /// <summary>
    /// The field takes orders up to 64, but only those up to HighestOrder run. The attribute and
    /// the check in GetStream share the constant, so they change together.
    /// </summary>
    [RunsWith(atMost: HighestOrder)]
    [IntFieldDisplay("Frame Sample Order (2^N)", 11, 2, 64)]
    [FieldInfo("How long the pieces are from which the sound is made. Usually 11: 2048 samples.")]
    public int FrameOrder { get; set; }
    [DisplayInputFieldKey] public string FrameOrderKey { get; set; } = "";

    [IntFieldDisplay("Frame Overlap Factor", 8, 1, 64)]
    [FieldInfo("How many of these pieces overlap at a time. Usually 8.")]
    public int OverlapFactor { get; set; }
    /// <summary>
    /// The name of the variable that FindFault quotes when it makes the factor 0.
    /// </summary>
    [DisplayInputFieldKey] public string OverlapFactorKey { get; set; } = "";

    /// <summary>
    /// The order is checked before the shift, because the shift count of an int wraps at 32: an
    /// order of 33 would quietly give frames of 2 samples. Order 11 gives 2048 samples, and the
    /// highest, 20, gives 1048576.
    /// </summary>
    public IQuarlStream GetStream(IEnumerable<ComplexCarrierTone> components, double seconds = 0) => FrameOrder <= HighestOrder
        ? new ContinuousFrequencyDomainToneComposer(components, 1 << FrameOrder, OverlapFactor)
        : throw new ParameterizedCompositionException(
            $"The Frame Sample Order can't be higher than {HighestOrder}, but is {FrameOrder}.", this.GetGroupPath(false));

    /// <summary>A glide needs no frames. What somebody has typed is within the limits of the field.</summary>
    public SettingsFault? FindFault() => OverlapFactor == 0 && this.TakesVariables() && this.GetAbove<GlideStimulus>() is null
        ? $"Frame Overlap Factor must be at least 1, but the variable \"{OverlapFactorKey}\" makes it 0."
        : null;
}
