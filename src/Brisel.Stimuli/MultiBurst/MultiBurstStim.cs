/*
 * Gathers the settings of a MultiBurst stimulus as property groups, each with the versions to
 * choose from, and hands itself to a MultiBurstRenderer, which reads them while it builds. The
 * groups have no value at first, so they must be filled in before a sound is built.
 * HasLevelRegulation tells from the three groups of transforms, besides the base class, whether
 * the level is regulated.
 */
using Brisel.Stimuli.Synthesized;
using Brisel.Stimuli.Transforms;
using Quarl.Parameters;

namespace Brisel.Stimuli.MultiBurst;

/// <summary>A train of short chords. In targets some tones go on from chord to chord, while all others change.</summary>
[PropertyChoiceTitle("MultiBurst")]
[PropertyChoiceInfo(
    "Auditory Scene Analysis stimulus, based on identifying the target interval by the presence of a target series of bursts in the context "
    + "of a larger field of masking bursts.  Target bursts can be identified by several different characteristics, such as ITD, temporal "
    + "coherence, etc.")]
public sealed class MultiBurstStim : StimulusBase
{
    /// <summary>
    /// Settled once for the whole interval, while durations and gaps are asked for chord by chord.
    /// </summary>
    [AppendSelection(typeof(FixedChordCount), typeof(RovingChordCount))]
    public IChordCount ChordCount { get; set; } = null!;

    [AppendSelection(typeof(FixedInterChordInterval), typeof(RovingInterChordInterval))]
    public IInterChordInterval InterChordInterval { get; set; } = null!;

    [AppendSelection(typeof(FixedChordDuration), typeof(RovingChordDuration))]
    public IChordDuration ChordDuration { get; set; } = null!;

    /// <summary>
    /// These run on the targets alone, before the maskers are mixed in, and only in target
    /// intervals.
    /// </summary>
    [PropertyGroupTitle("Chord Transforms (Targets)")]
    [PropertyGroupInfo("Transforms applied to the collection of target tones prior to windowing.")]
    [AppendSelection(typeof(TransformCollection))]
    public TransformCollection TargetChordTransforms { get; set; } = null!;

    /// <summary>
    /// These run in target and other intervals alike, on the maskers alone.
    /// </summary>
    [PropertyGroupTitle("Chord Transforms (Maskers)")]
    [PropertyGroupInfo("Transforms applied to the collection of masking tones prior to windowing.")]
    [AppendSelection(typeof(TransformCollection))]
    public TransformCollection MaskerChordTransforms { get; set; } = null!;

    /// <summary>
    /// These run on the mixture once it is cut to its length and before the gap is added, so they
    /// don't touch the silence between chords.
    /// </summary>
    [PropertyGroupTitle("Chord Transforms (Combined)")]
    [PropertyGroupInfo("Transforms applied to each chord after windowing.")]
    [AppendSelection(typeof(TransformCollection))]
    public TransformCollection CombinedChordTransforms { get; set; } = null!;

    [AppendSelection(typeof(FixedChordToneCount), typeof(RovingChordToneCount))]
    public IChordToneCount ChordToneCount { get; set; } = null!;

    /// <summary>
    /// Its DiscreteToneCount sets the width of the grid and must be at least 2.
    /// </summary>
    [AppendSelection(typeof(ToneComposition))]
    public ToneComposition ToneComposition { get; set; } = null!;

    /// <summary>
    /// Marks the targets in the empty grid before any masker is placed. It is given the whole
    /// stimulus, so it can reach the two target groups below, which the renderer doesn't read
    /// itself.
    /// </summary>
    [AppendSelection(typeof(FixedFrequencyTargetComposer), typeof(FlatChordTargetComposer))]
    public ITargetComposition TargetComposition { get; set; } = null!;

    [PropertyGroupTitle("Target Tone Coherence")]
    [PropertyGroupInfo("Whether the target tones stay the same from burst to burst.")]
    [AppendSelection(typeof(FixedTargetToneCoherence), typeof(RovingTargetToneCoherence))]
    public IToneCoherence TargetToneCoherence { get; set; } = null!;

    [PropertyGroupTitle("Target Protective Decoherence")]
    [PropertyGroupInfo("How far other tones keep away from the targets.")]
    [AppendSelection(typeof(FixedTargetProtectiveDecoherence))]
    public ProtectiveDecoherence TargetProtectiveDecoherence { get; set; } = null!;

    [AppendSelection(typeof(MaskerProperties))]
    public MaskerProperties MaskerProperties { get; set; } = null!;

    /// <summary>
    /// Asked for once per placed masker, so maskers that start in the same chord can go on for
    /// different numbers of chords.
    /// </summary>
    [PropertyGroupTitle("Masking Tone Coherence")]
    [PropertyGroupInfo("Whether the maskers stay the same from burst to burst.")]
    [AppendSelection(typeof(FixedMaskerCoherence), typeof(RovingMaskerCoherence))]
    public IToneCoherence MaskerCoherence { get; set; } = null!;

    [PropertyGroupTitle("Masking Tone Decoherence")]
    [PropertyGroupInfo("How far maskers keep away from each other.")]
    [AppendSelection(typeof(FixedMaskerProtectiveDecoherence))]
    public ProtectiveDecoherence MaskerDecoherence { get; set; } = null!;

    /// <summary>
    /// Targets and maskers share it, so they can't be told apart by their waveform.
    /// </summary>
    [PropertyGroupTitle("Tone Waveform")]
    [PropertyGroupInfo("The waveform of each tone.")]
    [AppendSelection(typeof(SineWaveform), typeof(SquareWaveform), typeof(TriangleWaveform))]
    public IWaveform Waveform { get; set; } = null!;

    /// <summary>
    /// Each renderer keeps its own first plan, so intervals that mirror the first must be built by
    /// the same one.
    /// </summary>
    public override SoundBase ConstructSound() => new MultiBurstRenderer(this);

    /// <summary>
    /// Regulating the combined chord is enough. Otherwise targets and maskers must both be
    /// regulated, since one unregulated side would leave the level of the mixture open: with
    /// regulated targets alone, the answer is false unless the base class says otherwise.
    /// </summary>
    public override bool HasLevelRegulation(bool target) =>
        base.HasLevelRegulation(target) || CombinedChordTransforms.HasLevelRegulation(target)
        || TargetChordTransforms.HasLevelRegulation(target) && MaskerChordTransforms.HasLevelRegulation(target);
}
