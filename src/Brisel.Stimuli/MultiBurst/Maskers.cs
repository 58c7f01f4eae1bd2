/*
 * Settings for the tones that hide the targets: what later intervals take over from the first, how
 * maskers spread over the grid of tones, and for how many chords a masker goes on.
 * MultiBurstRenderer reads the mirroring to choose between a new plan and the first interval's,
 * asks GetPartitions for the parts to fill evenly, and asks GetTemporalCoherence for each masker
 * that it places.
 */
using Quarl.Parameters;

namespace Brisel.Stimuli.MultiBurst;

/// <summary>What the other intervals of a trial take over from the first.</summary>
public enum IntervalMirroring
{
    /// <summary>
    /// Each interval gets a plan of its own, and none needs another to be built first.
    /// </summary>
    None = 0,

    /// <summary>No masker sounds where the first interval has its targets or their protected room.</summary>
    TargetExclusion = 1,

    /// <summary>They have the maskers of the first interval.</summary>
    MaskerSelection = 2,
}

[PropertyGroupTitle("Masking Tone Properties")]
[PropertyGroupInfo("The tones that hide the targets.")]
[PropertyChoiceTitle("Default")]
public sealed class MaskerProperties : StimulusPropertyGroup
{
    [EnumDropdownDisplay("IntervalMirroring", "Interval Mirroring", IntervalMirroring.None, nameof(Mirrorings))]
    [FieldInfo("What the other sounds of a trial take over from the first: nothing, its gaps, or all its hiding tones.")]
    public IntervalMirroring IntervalMirroring { get; set; }

    [AppendSelection(typeof(UnregulatedMaskerDistribution), typeof(EvenPartitionMaskerDistribution))]
    public IMaskerDistribution MaskerDistribution { get; set; } = null!;

    private static List<ValueNamePair> Mirrorings() =>
    [
        new(IntervalMirroring.None, "None"),
        new(IntervalMirroring.TargetExclusion, "Target Exclusion"),
        new(IntervalMirroring.MaskerSelection, "Masker Selection"),
    ];
}

/// <summary>The parts of the grid that have equally many maskers.</summary>
[PropertyGroupTitle("Masker Distribution")]
[PropertyGroupInfo("How the maskers spread over the frequencies.")]
public interface IMaskerDistribution : IPropertyGroup
{
    /// <summary>The end of each part.</summary>
    int[] GetPartitions(int toneCount);
}

[PropertyChoiceTitle("Unregulated")]
[PropertyChoiceInfo("Chance places them anywhere.")]
public sealed class UnregulatedMaskerDistribution : StimulusPropertyGroup, IMaskerDistribution
{
    /// <summary>
    /// A single part over the whole grid leaves the renderer nothing to balance: only the total
    /// counts.
    /// </summary>
    public int[] GetPartitions(int toneCount) => [toneCount];
}

[PropertyChoiceTitle("Even Partitions")]
[PropertyChoiceInfo("Each part of the frequencies gets equally many.")]
[IntFieldDisplay("Value", "Frequency Partitions", 1, 0, 1000, "partitions")]
public sealed class EvenPartitionMaskerDistribution : SimpleValueStore<int>, IMaskerDistribution
{
    /// <summary>
    /// Value is the number of cuts, so there is one part more. With Value 1 and 15 tones the ends
    /// are 7 and 15; Value 0 gives just 15, as the unregulated version does. The last end is
    /// exactly toneCount, because the division comes after the product, and long keeps that product
    /// from overflowing. More parts than tones leave some parts empty.
    /// </summary>
    public int[] GetPartitions(int toneCount) =>
        [.. Enumerable.Range(1, Value + 1).Select(part => (int)((long)part * toneCount / (Value + 1)))];
}

[IntFieldDisplay("Value", "Temporal Coherence", 1, 1, 10000, "chords")]
public sealed class FixedMaskerCoherence : SimpleValueStore<int>, IToneCoherence
{
    public int GetTemporalCoherence() => Value;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Instance, nameof(SetupMethods.GenFreq0123))]
[RovingIntDisplay("Temporal Coherence", 2, radius: 1, lower: 1, upper: 3, minimum: 1, maximum: 10000, "chords")]
public sealed class RovingMaskerCoherence : RandomizingIntProperty, IToneCoherence
{
    /// <summary>
    /// Lifts lower values to 1, which is also the least that the fixed version's field takes.
    /// </summary>
    public int GetTemporalCoherence() => Math.Max(1, IntValue);
}
