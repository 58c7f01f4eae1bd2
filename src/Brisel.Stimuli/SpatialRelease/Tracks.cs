/*
 * Describes the sentences that sound together and turns their settings into a choice of words and
 * voice. The renderer calls ChooseSentence on the target first, then on each masker, passing the
 * target and the other masker, because maskers may copy or avoid what those have chosen. It then
 * reads Place and applies Transforms to the recording. Tracks that name a colour and number
 * themselves derive from NamingCRMTrack; the pipes tracks leave both at MAX for their renderer to
 * fill in.
 */
using Brisel.Stimuli.Transforms;
using Quarl.Parameters;

namespace Brisel.Stimuli.SpatialRelease;

/// <summary>One of the sentences that are said at the same time: who says what, and what becomes of it on the way to the ears.</summary>
public abstract class CRMTrack : StimulusPropertyGroup
{
    /// <summary>
    /// Abstract, so that targets and maskers can each attach their own list of choices. For a
    /// target, the selection must implement ISpeaksLanguage, since maskers without a language cast
    /// it to that.
    /// </summary>
    public abstract ISelection<Talker> TalkerSelection { get; set; }

    public abstract ISelection<Callsign> CallsignSelection { get; set; }

    [AppendSelection(typeof(TransformCollection))]
    [OverrideDefaultOrdering(1)]
    public TransformCollection Transforms { get; set; } = null!;

    /// <summary>How loud the sentence is, in dB SPL at the louder ear, and how many degrees to the right. Where no transform says so, it is 0.</summary>
    internal (double Level, double Offset) Place
    {
        get
        {
            // With several level regulators, the last one counts. Without any, both ears are 0.
            var (left, right) = Transforms.Transforms.OfType<LevelRegulatorTransform>().LastOrDefault()?.StimulusLevel.GetStimulusLevels() ?? default;
            var offset = Transforms.Transforms.OfType<SpatializationTransform>().LastOrDefault()?.SpatialOffset.GetOffset() ?? 0;
            // For 55 on the left and 65 on the right, the level is 65. MaxNumber passes over NaN,
            // so an ear without a number doesn't hide the other's level.
            return (double.MaxNumber(left, right), offset);
        }
    }

    /// <param name="target">None for the target itself.</param>
    /// <param name="rival">The other masker; none without one.</param>
    internal virtual SpatialReleaseTrackInfo ChooseSentence(CRMTrack? target = null, CRMTrack? rival = null) => new(
        CallsignSelection.Choose(target?.CallsignSelection, rival?.CallsignSelection),
        SelectionNumber.MAX,
        SelectionColor.MAX,
        TalkerSelection.Choose(target?.TalkerSelection, rival?.TalkerSelection),
        (TalkerSelection as ISpeaksLanguage ?? (ISpeaksLanguage)target!.TalkerSelection).TalkerLanguage);
}

/// <summary>A track that decides itself which colour and number it names.</summary>
public abstract class NamingCRMTrack : CRMTrack
{
    public abstract ISelection<SelectionNumber> NumberSelection { get; set; }

    public abstract ISelection<SelectionColor> ColorSelection { get; set; }

    /// <summary>
    /// Callsign and talker are chosen by the base before number and colour. The four draws are
    /// independent, so a masker may share the target's colour yet differ in number.
    /// </summary>
    internal override SpatialReleaseTrackInfo ChooseSentence(CRMTrack? target = null, CRMTrack? rival = null)
    {
        // A missing target or rival stays null, but a track that names nothing itself would make
        // the cast throw. Naming tracks therefore can't be mixed with pipes tracks in one
        // stimulus.
        var (leader, other) = ((NamingCRMTrack?)target, (NamingCRMTrack?)rival);
        // The base leaves number and colour at MAX; the copy made here replaces both.
        return base.ChooseSentence(target, rival) with
        {
            Number = NumberSelection.Choose(leader?.NumberSelection, other?.NumberSelection),
            Color = ColorSelection.Choose(leader?.ColorSelection, other?.ColorSelection),
        };
    }
}

/// <summary>
/// Its selections are called without a target, so MatchTarget and those derived from
/// DrawFromTarget, which read the target, can't be offered here.
/// </summary>
public sealed class TargetCRMTrack : NamingCRMTrack
{
    [PropertyGroupTitle("Talker Selection")]
    [PropertyGroupInfo("The voice that says the sentence.")]
    [AppendSelection(typeof(CustomRandomTalker), typeof(RandomTalker), typeof(FixedTalker))]
    public override ISelection<Talker> TalkerSelection { get; set; } = null!;

    [PropertyGroupTitle("Callsign Selection")]
    [PropertyGroupInfo("The name that the sentence calls.")]
    [AppendSelection(typeof(FixedCallsign), typeof(RandomCallsign), typeof(CustomRandomCallsign))]
    public override ISelection<Callsign> CallsignSelection { get; set; } = null!;

    /// <summary>
    /// What is picked here also sets the range for maskers that draw from the target: all numbers,
    /// the fixed one, or those ticked.
    /// </summary>
    [PropertyGroupTitle("Number Selection")]
    [PropertyGroupInfo("The number that the sentence names.")]
    [AppendSelection(typeof(RandomNumberSelection), typeof(FixedNumberSelection), typeof(CustomRandomNumberSelection))]
    public override ISelection<SelectionNumber> NumberSelection { get; set; } = null!;

    [PropertyGroupTitle("Color Selection")]
    [PropertyGroupInfo("The colour that the sentence names.")]
    [AppendSelection(typeof(RandomColorSelection), typeof(FixedColorSelection), typeof(CustomRandomColorSelection))]
    public override ISelection<SelectionColor> ColorSelection { get; set; } = null!;
}

/// <summary>
/// Has no members. It lets one property hold either a speaking track or a disabled one, which the
/// stimulus and renderer tell apart by testing for CRMTrack.
/// </summary>
[PropertyGroupTitle("Masking Track")]
public interface IMaskingTrack : IPropertyGroup;

/// <summary>
/// Not being a CRMTrack, it counts as null in the renderer: its sentence is Silence, its place is 0
/// and 0, and it adds no stream to the mix.
/// </summary>
[PropertyChoiceTitle("Disabled")]
[PropertyChoiceInfo("Nobody talks here.")]
public sealed class DisabledMaskingTrack : StimulusPropertyGroup, IMaskingTrack;

[PropertyChoiceTitle("Enabled")]
[PropertyChoiceInfo("Somebody talks here, too.")]
public sealed class MaskingTrack : NamingCRMTrack, IMaskingTrack
{
    /// <summary>
    /// FixedTalker and CustomRandomMaskerTalker bring a language of their own; with the other
    /// three, the masker speaks the target's.
    /// </summary>
    [PropertyGroupTitle("Talker Selection")]
    [PropertyGroupInfo("The voice that says the sentence.")]
    [AppendSelection(
        typeof(DrawFromTargetTalker), typeof(MatchTarget<>), typeof(FixedTalker), typeof(RandomMaskerTalker), typeof(CustomRandomMaskerTalker))]
    public override ISelection<Talker> TalkerSelection { get; set; } = null!;

    [PropertyGroupTitle("Callsign Selection")]
    [PropertyGroupInfo("The name that the sentence calls.")]
    [AppendSelection(
        typeof(RandomMaskerCallsign), typeof(DrawFromTargetCallsign), typeof(MatchTarget<>), typeof(FixedCallsign),
        typeof(CustomRandomMaskerCallsign))]
    public override ISelection<Callsign> CallsignSelection { get; set; } = null!;

    /// <summary>
    /// Say the target can name 1, 2 or 3 and names 2. With both maskers drawing exclusively from
    /// its set, the first may get 1, which leaves 3 for the second.
    /// </summary>
    [PropertyGroupTitle("Number Selection")]
    [PropertyGroupInfo("The number that the sentence names.")]
    [AppendSelection(
        typeof(DrawFromTargetNumber), typeof(MatchTarget<>), typeof(FixedMaskerNumber), typeof(RandomMaskerNumber),
        typeof(CustomRandomMaskerNumber))]
    public override ISelection<SelectionNumber> NumberSelection { get; set; } = null!;

    [PropertyGroupTitle("Color Selection")]
    [PropertyGroupInfo("The colour that the sentence names.")]
    [AppendSelection(
        typeof(DrawFromTargetColor), typeof(MatchTarget<>), typeof(FixedMaskerColor), typeof(RandomMaskerColor),
        typeof(CustomRandomMaskerColor))]
    public override ISelection<SelectionColor> ColorSelection { get; set; } = null!;
}

/// <summary>A game decides which colour and number the sentence names.</summary>
public sealed class TargetCRMPipesTrack : CRMTrack
{
    /// <summary>
    /// The track has no number or colour to set. SpatialReleasePipesRenderer.Name puts in those
    /// from the game, or random ones where the game gave none.
    /// </summary>
    [PropertyGroupTitle("Talker Selection")]
    [AppendSelection(typeof(CustomRandomTalker), typeof(RandomTalker), typeof(FixedTalker))]
    [PropertyGroupInfo("The voice that says the sentence.")]
    public override ISelection<Talker> TalkerSelection { get; set; } = null!;

    [PropertyGroupTitle("Callsign Selection")]
    [AppendSelection(typeof(FixedCallsign), typeof(RandomCallsign), typeof(CustomRandomCallsign))]
    [PropertyGroupInfo("The name that the sentence calls.")]
    public override ISelection<Callsign> CallsignSelection { get; set; } = null!;
}

/// <inheritdoc cref="TargetCRMPipesTrack"/>
[PropertyChoiceTitle("Enabled")]
[PropertyChoiceInfo("Somebody talks here, too.")]
public sealed class MaskingPipesTrack : CRMTrack, IMaskingTrack
{
    /// <summary>
    /// The target must have chosen before this masker does: until then, a random target's Value is
    /// none, and MatchTarget would copy that.
    /// </summary>
    [PropertyGroupTitle("Talker Selection")]
    [AppendSelection(
        typeof(DrawFromTargetTalker), typeof(MatchTarget<>), typeof(FixedTalker), typeof(RandomMaskerTalker), typeof(CustomRandomMaskerTalker))]
    [PropertyGroupInfo("The voice that says the sentence.")]
    public override ISelection<Talker> TalkerSelection { get; set; } = null!;

    /// <summary>
    /// MatchTarget gives this sentence the target's callsign, so the name alone no longer tells the
    /// two apart.
    /// </summary>
    [PropertyGroupTitle("Callsign Selection")]
    [AppendSelection(
        typeof(RandomMaskerCallsign), typeof(DrawFromTargetCallsign), typeof(MatchTarget<>), typeof(FixedCallsign),
        typeof(CustomRandomMaskerCallsign))]
    [PropertyGroupInfo("The name that the sentence calls.")]
    public override ISelection<Callsign> CallsignSelection { get; set; } = null!;
}
