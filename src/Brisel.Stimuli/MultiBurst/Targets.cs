/*
 * Decides where the target tones of an interval go and writes them into a ToneGrid, with the
 * blocked room around them. A composer takes onsets and lengths from DrawRuns, picks a tone for
 * each run, and hands it to Mark or MarkExact together with the protective decoherence of the
 * stimulus. The grid is the only result: ToneGrid.GetTargets later turns its cells into tones.
 */
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Stimuli.MultiBurst;

/// <summary>How the targets of an interval are placed.</summary>
[PropertyGroupTitle("Target Composition")]
[PropertyGroupInfo("How the target tones are placed.")]
public interface ITargetComposition : IPropertyGroup
{
    void ComposeTargets(MultiBurstStim stimulus, ToneGrid grid);
}

public abstract class TargetComposer : StimulusPropertyGroup, ITargetComposition, IRandomizer
{
    /// <summary>
    /// Called anew for each draw, so a source given to AssignRandomizer counts from the next draw
    /// on.
    /// </summary>
    private Func<Random> randomizer = () => Chance.Shared;

    protected Random Randomizer => randomizer();

    public void AssignRandomizer(Func<Random> randomizerGetter) => randomizer = randomizerGetter;

    public abstract void ComposeTargets(MultiBurstStim stimulus, ToneGrid grid);

    /// <summary>Draws how long each target goes on and with which chord it begins. They all sound together at some time.</summary>
    protected (int Onset, int Length)[] DrawRuns(int count, MultiBurstStim stimulus, ToneGrid grid)
    {
        var lengths = new int[count];
        // Each target asks for a length of its own. It is cut to the interval, or the range for
        // the onset below could become negative and Next would throw.
        for (var i = 0; i < count; i++) lengths[i] = Math.Min(stimulus.TargetToneCoherence.GetTemporalCoherence(), grid.Chords);
        // Without targets this is 0, where Max alone would throw, and the result is an empty
        // array.
        var longest = lengths.DefaultIfEmpty().Max();
        var begin = Randomizer.Next(grid.Chords - longest + 1);
        // Shorter runs move only within the longest. With 20 chords and lengths 10 and 8, begin is
        // 0 to 10; if it is 4, the longest covers chords 4 to 13 and the other begins at 4, 5 or
        // 6.
        return Array.ConvertAll(lengths, length => (length < longest ? begin + Randomizer.Next(longest - length + 1) : begin, length));
    }
}

[PropertyChoiceTitle("Target Frequency")]
[PropertyChoiceInfo("One frequency that comes again in each burst.")]
[DoubleFieldDisplay("Value", "Target Tone Frequency", 1000, 1, 100000, "Hz")]
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq023))]
[RovingDisplay("Target Tone Frequency", 1000, radius: 100, lower: 900, upper: 1111, minimum: 1, maximum: 100000, "Hz")]
public sealed class FixedFrequencyTargetComposer : TargetComposer
{
    [AppendSelection(typeof(FixedSimpleValueBehavior<>), typeof(RovingSimpleDoubleValueBehavior))]
    public ISimpleValueBehavior<double> TargetFrequencyBehavior { get; set; } = null!;

    public override void ComposeTargets(MultiBurstStim stimulus, ToneGrid grid)
    {
        var frequency = TargetFrequencyBehavior.GetValue();
        var (onset, length) = DrawRuns(1, stimulus, grid)[0];
        // The index only says which cells to fill and block. A frequency beyond the bounds gets
        // the cell at the edge, but still sounds as it is.
        var tone = stimulus.ToneComposition.GetClosestToneIndex(frequency);
        // The target keeps its own frequency, which may lie between those of the grid, and one phase in all chords.
        grid.MarkExact(onset, tone, length, stimulus.TargetProtectiveDecoherence, stimulus.ToneComposition.Draw(frequency));
    }
}

[PropertyChoiceTitle("Target Chord")]
[PropertyChoiceInfo("Several tones that come together.")]
[IntFieldDisplay("Value", "Target Tone Count", 8, 1, 10000, "tones")]
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Instance, nameof(SetupMethods.GenFreq0123))]
[RovingIntDisplay("Tone Count", 8, radius: 2, lower: 6, upper: 10, minimum: 1, maximum: 10000, "tones")]
public sealed class FlatChordTargetComposer : TargetComposer
{
    [AppendSelection(typeof(FixedSimpleValueBehavior<>), typeof(RovingIntValueBehavior))]
    public ISimpleValueBehavior<int> TargetCountBehavior { get; set; } = null!;

    public override void ComposeTargets(MultiBurstStim stimulus, ToneGrid grid)
    {
        // The onset at which no free tone was left. Runs with the same onset follow each other, so
        // the rest of them are skipped without another search and log entry; later onsets are
        // still tried.
        var full = -1;
        // Tones that begin earlier choose their places first.
        foreach (var (onset, length) in DrawRuns(Math.Max(0, TargetCountBehavior.GetValue()), stimulus, grid).OrderBy(run => run.Onset))
        {
            if (onset == full) continue;
            // Looking at the onset alone is enough only in this order. If a run from chord 3 were
            // placed before one from chord 0, with a temporal decoherence of 2, its tone would
            // still be free in chord 0, and the second run could write over it.
            var tone = grid.SelectRandomTone(Randomizer, onset, 0, grid.Tones);
            if (tone < 0) full = onset;
            else grid.Mark(onset, tone, length, stimulus.TargetProtectiveDecoherence, ToneGrid.Target, 0, grid.Tones);
        }
    }
}

[PropertyGroupInfo("For how many chords a tone goes on.")]
public interface IToneCoherence : IPropertyGroup
{
    int GetTemporalCoherence();
}

[IntFieldDisplay("Value", "Temporal Coherence", 10, 1, 10000, "chords")]
public sealed class FixedTargetToneCoherence : SimpleValueStore<int>, IToneCoherence
{
    public int GetTemporalCoherence() => Value;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq0123))]
[RovingIntDisplay("Temporal Coherence", 10, radius: 2, lower: 8, upper: 12, minimum: 1, maximum: 10000, "chords")]
public sealed class RovingTargetToneCoherence : RandomizingIntProperty, IToneCoherence
{
    /// <summary>
    /// If all lengths were 0, DrawRuns could draw an onset behind the last chord, such as 20 in a
    /// grid of 20.
    /// </summary>
    public int GetTemporalCoherence() => Math.Max(1, IntValue);
}

/// <summary>
/// ToneGrid.Mark compares only with Rectangular, so a further member would act like Diminishing.
/// With 8 chords and 3 tones, that one blocks 2 tones to each side at a distance of 2 chords, and 1
/// at 4.
/// </summary>
public enum DecoherencePattern
{
    Rectangular = 0,

    /// <summary>The protected band becomes narrower with the distance in time.</summary>
    Diminishing = 1,
}

/// <summary>The room around a tone in which no other is placed.</summary>
public abstract class ProtectiveDecoherence : StimulusPropertyGroup
{
    [EnumDropdownDisplay("Decoherence Pattern", DecoherencePattern.Rectangular, nameof(Patterns))]
    [FieldInfo("How the room around a target looks in which no other tone sounds. Diminishing: it gets narrower with time.")]
    public DecoherencePattern DecoherencePattern { get; set; }

    [IntFieldDisplay("Temporal Decoherence", 8, 0, 10000, "chords")]
    [FieldInfo("For how many chords before and after it that room reaches. Usually 8.")]
    public int TemporalDecoherence { get; set; }
    [DisplayInputFieldKey] public string TemporalDecoherenceKey { get; set; } = "";

    [IntFieldDisplay("Spectral Decoherence", 3, 0, 10000, "tones")]
    [FieldInfo("How many tones below and above it that room reaches. Usually 3.")]
    public int SpectralDecoherence { get; set; }
    [DisplayInputFieldKey] public string SpectralDecoherenceKey { get; set; } = "";

    private static IEnumerable<ValueNamePair> Patterns() =>
        Enum.GetValues<DecoherencePattern>().Select(pattern => new ValueNamePair(pattern, $"{pattern}"));
}

[PropertyChoiceTitle("Fixed")]
[PropertyChoiceInfo("Always the same distance.")]
public sealed class FixedTargetProtectiveDecoherence : ProtectiveDecoherence;

/// <summary>
/// With 1 chord, 0 tones and the rectangular pattern, Mark blocks just the same tone in the chords
/// before and after, so neighbouring tones stay free.
/// </summary>
[PropertyChoiceTitle("Fixed")]
[PropertyChoiceInfo("Always the same distance.")]
[IntFieldDisplay("TemporalDecoherence", "Temporal Decoherence", 1, 0, 10000, "chords")]
[IntFieldDisplay("SpectralDecoherence", "Spectral Decoherence", 0, 0, 10000, "tones")]
public sealed class FixedMaskerProtectiveDecoherence : ProtectiveDecoherence;
