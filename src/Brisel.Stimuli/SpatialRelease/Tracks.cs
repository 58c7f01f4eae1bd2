using Brisel.Stimuli.Transforms;
using Quarl.Parameters;

namespace Brisel.Stimuli.SpatialRelease;

/// <summary>One of the sentences that are said at the same time: who says what, and what becomes of it on the way to the ears.</summary>
public abstract class CRMTrack : StimulusPropertyGroup
{
    public abstract ISelection<Talker> TalkerSelection { get; set; }

    public abstract ISelection<Callsign> CallsignSelection { get; set; }

    public abstract ISelection<SelectionNumber> NumberSelection { get; set; }

    public abstract ISelection<SelectionColor> ColorSelection { get; set; }

    [AppendSelection(typeof(TransformCollection))]
    [OverrideDefaultOrdering(1)]
    public TransformCollection Transforms { get; set; } = null!;

    /// <param name="target">None for the target itself.</param>
    /// <param name="rival">The other masker; none without one.</param>
    internal SpatialReleaseTrackInfo ChooseSentence(CRMTrack? target = null, CRMTrack? rival = null) => new(
        CallsignSelection.Choose(target?.CallsignSelection, rival?.CallsignSelection),
        NumberSelection.Choose(target?.NumberSelection, rival?.NumberSelection),
        ColorSelection.Choose(target?.ColorSelection, rival?.ColorSelection),
        TalkerSelection.Choose(target?.TalkerSelection, rival?.TalkerSelection),
        (TalkerSelection as ISpeaksLanguage ?? (ISpeaksLanguage)target!.TalkerSelection).TalkerLanguage);
}

public sealed class TargetCRMTrack : CRMTrack
{
    [PropertyGroupTitle("Talker Selection")]
    [AppendSelection(typeof(CustomRandomTalker), typeof(RandomTalker), typeof(FixedTalker))]
    public override ISelection<Talker> TalkerSelection { get; set; } = null!;

    [PropertyGroupTitle("Callsign Selection")]
    [AppendSelection(typeof(FixedCallsign), typeof(RandomCallsign), typeof(CustomRandomCallsign))]
    public override ISelection<Callsign> CallsignSelection { get; set; } = null!;

    [PropertyGroupTitle("Number Selection")]
    [AppendSelection(typeof(RandomNumberSelection), typeof(FixedNumberSelection), typeof(CustomRandomNumberSelection))]
    public override ISelection<SelectionNumber> NumberSelection { get; set; } = null!;

    [PropertyGroupTitle("Color Selection")]
    [AppendSelection(typeof(RandomColorSelection), typeof(FixedColorSelection), typeof(CustomRandomColorSelection))]
    public override ISelection<SelectionColor> ColorSelection { get; set; } = null!;
}

[PropertyGroupTitle("Masking Track")]
public interface IMaskingTrack : IPropertyGroup;

[PropertyChoiceTitle("Disabled")]
public sealed class DisabledMaskingTrack : StimulusPropertyGroup, IMaskingTrack;

[PropertyChoiceTitle("Enabled")]
public sealed class MaskingTrack : CRMTrack, IMaskingTrack
{
    [PropertyGroupTitle("Talker Selection")]
    [AppendSelection(
        typeof(DrawFromTargetTalker), typeof(MatchTarget<>), typeof(FixedTalker), typeof(RandomMaskerTalker), typeof(CustomRandomMaskerTalker))]
    public override ISelection<Talker> TalkerSelection { get; set; } = null!;

    [PropertyGroupTitle("Callsign Selection")]
    [AppendSelection(
        typeof(RandomMaskerCallsign), typeof(DrawFromTargetCallsign), typeof(MatchTarget<>), typeof(FixedCallsign),
        typeof(CustomRandomMaskerCallsign))]
    public override ISelection<Callsign> CallsignSelection { get; set; } = null!;

    [PropertyGroupTitle("Number Selection")]
    [AppendSelection(
        typeof(DrawFromTargetNumber), typeof(MatchTarget<>), typeof(FixedMaskerNumber), typeof(RandomMaskerNumber),
        typeof(CustomRandomMaskerNumber))]
    public override ISelection<SelectionNumber> NumberSelection { get; set; } = null!;

    [PropertyGroupTitle("Color Selection")]
    [AppendSelection(
        typeof(DrawFromTargetColor), typeof(MatchTarget<>), typeof(FixedMaskerColor), typeof(RandomMaskerColor),
        typeof(CustomRandomMaskerColor))]
    public override ISelection<SelectionColor> ColorSelection { get; set; } = null!;
}
