/*
 * Lengthens a sound with silence, as one step of a TransformCollection. PadderTransform hands the
 * stream and the RMS behavior to its chosen strategy: PadByStrategy adds a length before and one
 * after, while PadToStrategy fills up to a total length and places the sound in it. Lengths are
 * entered in milliseconds and reach PadBy and PadTo in seconds. The strategy and duration
 * properties start as null and must be chosen before the transform is applied.
 */
using Quarl.Audio;
using Quarl.Audio.Filters;
using Quarl.Parameters;

namespace Brisel.Stimuli.Transforms;

[PropertyChoiceTitle("Padder")]
[PropertyChoiceInfo("Puts silence before or after the sound.")]
public sealed class PadderTransform : TransformBase
{
    [AppendSelection(typeof(PadByStrategy), typeof(PadToStrategy))]
    public IPaddingStrategy PaddingStrategy { get; set; } = null!;

    /// <summary>
    /// Silence lowers the mean power of the whole: as much silence as sound halves it, which is
    /// about 3 dB less. With Passthrough a level set by a later transform still counts for the
    /// sound alone; with Recalculate the silence counts, too.
    /// </summary>
    [EnumDropdownDisplay("RMS Behavior", TransformRMSBehavior.Passthrough, nameof(SetupMethods.GetRMSBehaviorChoices))]
    [FieldInfo(Explained.RmsBehavior)]
    public TransformRMSBehavior RMSBehavior { get; set; }

    public override IQuarlStream ApplyTransform(IQuarlStream inputStream) => PaddingStrategy.ApplyPadding(inputStream, RMSBehavior);
}

/// <summary>Where silence goes, and how much of it.</summary>
[PropertyGroupTitle("Padding Strategy")]
[PropertyGroupInfo("Where silence goes, and how much of it.")]
public interface IPaddingStrategy : IPropertyGroup
{
    IQuarlStream ApplyPadding(IQuarlStream inputStream, TransformRMSBehavior rmsBehavior);
}

[PropertyChoiceTitle("By Duration", "PadBy")]
[PropertyChoiceInfo("Adds so much silence.")]
public sealed class PadByStrategy : StimulusPropertyGroup, IPaddingStrategy
{
    [PropertyGroupTitle("Leading Padding Duration")]
    [PropertyGroupInfo("The silence before the sound.")]
    [AppendSelection(
        typeof(FixedPaddingDuration), typeof(DisabledPaddingDuration), typeof(RovingPaddingDuration), typeof(ControlledPaddingDuration))]
    public IPaddingDuration LeadingPaddingDuration { get; set; } = null!;

    [PropertyGroupTitle("Trailing Padding Duration")]
    [PropertyGroupInfo("The silence after the sound.")]
    [AppendSelection(
        typeof(FixedPaddingDuration), typeof(DisabledPaddingDuration), typeof(RovingPaddingDuration), typeof(ControlledPaddingDuration))]
    public IPaddingDuration TrailingPaddingDuration { get; set; } = null!;

    /// <summary>
    /// The leading length is asked for first and is the first argument of PadBy: 500 ms before and
    /// 200 ms after arrive as 0.5 and 0.2.
    /// </summary>
    public IQuarlStream ApplyPadding(IQuarlStream inputStream, TransformRMSBehavior rmsBehavior) =>
        inputStream.PadBy(LeadingPaddingDuration.GetDuration(), TrailingPaddingDuration.GetDuration(), rmsBehavior);
}

[PropertyChoiceTitle("To Duration", "PadTo")]
[PropertyChoiceInfo("Adds silence until the whole is so long.")]
public sealed class PadToStrategy : StimulusPropertyGroup, IPaddingStrategy
{
    [AppendSelection(typeof(FixedSimpleStimulusDuration), typeof(RovingStimulusDuration), typeof(ControlledSimpleStimulusDuration))]
    public IStimulusDuration StimulusDuration { get; set; } = null!;

    [EnumDropdownDisplay("Stimulus Placement", "Stimulus Placement", StreamPadder.StimulusPlacement.Center, nameof(Placements))]
    [FieldInfo("Where the sound lies in the silence.")]
    public StreamPadder.StimulusPlacement StimulusPlacement { get; set; }

    /// <summary>
    /// The argument true makes no difference here: the three kinds of duration on offer ignore
    /// whether the interval is the target.
    /// </summary>
    public IQuarlStream ApplyPadding(IQuarlStream inputStream, TransformRMSBehavior rmsBehavior) =>
        inputStream.PadTo(StimulusDuration.GetStimulusDuration(true), StimulusPlacement, rmsBehavior);

    // The stored value says where the silence goes; "Pad Back" moves the sound back, so its silence comes first.
    private static List<ValueNamePair> Placements() =>
    [
        new(StreamPadder.StimulusPlacement.Front, "Pad Back"),
        new(StreamPadder.StimulusPlacement.Center, "Center Stimulus"),
        new(StreamPadder.StimulusPlacement.Back, "Pad Front"),
    ];
}

/// <summary>How much silence. People enter milliseconds.</summary>
[PropertyGroupTitle("Padding Duration")]
[PropertyGroupInfo("How much silence there is.")]
public interface IPaddingDuration : IPropertyGroup
{
    /// <summary>Seconds.</summary>
    double GetDuration();
}

[DoubleFieldDisplay("Value", "Duration", 500, 0, 10000, "ms")]
public sealed class FixedPaddingDuration : SimpleValueStore<double>, IPaddingDuration
{
    public double GetDuration() => Value * 0.001;
}

/// <summary>
/// Lets one side go without silence while the other has some, since PadByStrategy calls GetDuration
/// on both sides and needs an object for each.
/// </summary>
[PropertyChoiceTitle("Disabled")]
[PropertyChoiceInfo("No silence here.")]
public sealed class DisabledPaddingDuration : StimulusPropertyGroup, IPaddingDuration
{
    public double GetDuration() => 0;
}

/// <summary>
/// The draw is in milliseconds. The defaults, 500 with a radius of 200, span 300 to 700, hence 0.3
/// to 0.7 s.
/// </summary>
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq023))]
[RovingDisplay("Duration", 500, radius: 200, lower: 300, upper: 700, minimum: 0, maximum: 10000, "ms")]
public sealed class RovingPaddingDuration : RandomizingDoubleProperty, IPaddingDuration
{
    public double GetDuration() => this.GetDrawnDuration() * 0.001;
}

/// <summary>
/// Steps may lead down to 0, as no silence is a valid padding; ControlledSimpleStimulusDuration, by
/// contrast, keeps to a shortest length.
/// </summary>
[ControlledDisplay("Duration", 500, lowest: 0, highest: 1000, step: 2, towards: 0, minimum: 0, maximum: 10000, "ms")]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 10000)]
public sealed class ControlledPaddingDuration : ControlledSimpleDoubleProperty, IPaddingDuration
{
    public double GetDuration() => GetValue() * 0.001;
}
