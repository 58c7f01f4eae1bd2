/*
 * Turns the settings of a MultiBurstStim into the sound of an interval. BuildBuffer first settles
 * the lengths of all chords and gaps, then gets a ToneGrid that says which tones are targets or
 * maskers in each chord, and has Render make the chords from it. The field firstPlan carries the
 * first interval's grid to the later ones, so with mirroring the interval with index 0 must be
 * built after PrepareForBuilding and before the others.
 */
using Quarl.Audio;
using Quarl.Audio.Filters;

namespace Brisel.Stimuli.MultiBurst;

/// <summary>Plans which tones each chord has, then renders chord by chord.</summary>
internal sealed class MultiBurstRenderer(MultiBurstStim stimulus) : SoundBase(stimulus)
{
    /// <summary>What the other intervals of the trial take over from the first.</summary>
    private ToneGrid? firstPlan;

    public override bool FollowsFirstInterval => stimulus.MaskerProperties.IntervalMirroring != IntervalMirroring.None;

    /// <summary>
    /// Without this, a later interval could follow the plan of an earlier trial unnoticed; with it,
    /// Follow throws.
    /// </summary>
    public override void PrepareForBuilding() => firstPlan = null;

    protected override IQuarlStream BuildBuffer(bool target, int index)
    {
        // Later intervals may mirror the first plan, so that one must contain the targets. The
        // check applies without mirroring too.
        if (index == 0 && !target) throw stimulus.Refuse("This stim expects target=true when index==0");
        if (stimulus.ToneComposition.DiscreteToneCount < 2) throw stimulus.ToneComposition.Refuse("A grid needs at least two tones.");

        var lengths = new (int Chord, int Gap)[stimulus.ChordCount.GetChordCount(target)];
        for (var i = 0; i < lengths.Length; i++)
        {
            // No silence follows the last chord, so a sound of one chord doesn't ask for the
            // interval at all.
            var gap = i == lengths.Length - 1 ? 0 : FramesOf(stimulus.InterChordInterval.GetInterChordInterval());
            if (gap < 0) throw stimulus.InterChordInterval.Refuse("The time between chords can't be negative.");
            lengths[i] = (FramesOf(stimulus.ChordDuration.GetChordDuration(target)), gap);
        }

        var plan = index == 0 || !FollowsFirstInterval ? Plan(lengths.Length, target) : Follow(lengths.Length, target);
        // A followed plan keeps the first interval's number of chords: if that is 3 and this
        // interval asks for 5, Take leaves 3.
        var chords = new StreamConcatenator(lengths.Take(plan.Chords).Select((length, chord) => Render(plan, chord, length, target)));
        // To find its level, the whole sound must be made. The cache keeps that from happening twice.
        return chords.Cache().OverridePresentationConstraints(chords.GetPresentationConstraints());
    }

    private static int FramesOf(double duration) => (int)Math.Round(duration * SamplingRate);

    private ToneGrid Plan(int chords, bool target)
    {
        var grid = new ToneGrid(chords, stimulus.ToneComposition.DiscreteToneCount);
        if (target) stimulus.TargetComposition.ComposeTargets(stimulus, grid);
        // Cloned after the targets and before the maskers, so that the first interval's maskers
        // aren't handed on.
        if (stimulus.MaskerProperties.IntervalMirroring == IntervalMirroring.TargetExclusion) firstPlan = grid.Clone();
        AddMaskers(grid, target);
        // Later intervals get this very grid and no copy, so nothing may mark it from here on.
        if (stimulus.MaskerProperties.IntervalMirroring == IntervalMirroring.MaskerSelection) firstPlan = grid;
        return grid;
    }

    private ToneGrid Follow(int chords, bool target)
    {
        var first = firstPlan ?? throw new StreamCompositionException("This interval follows the first one, which hasn't been built.");
        if (stimulus.MaskerProperties.IntervalMirroring == IntervalMirroring.MaskerSelection) return first;
        var grid = first.Clone();
        // The first interval's targets are still marked here and count towards the chord's tones,
        // though Render lets them sound only in target intervals.
        AddMaskers(grid, target);
        return grid;
    }

    /// <summary>
    /// Goes through the chords in order, because a masker can reach into later chords and is
    /// counted there as present. With 16 tones, 3 targets and 2 parts, 13 maskers are due: 6 for
    /// each part and 1 left over. A part without a free tone stays short, so a chord can have fewer
    /// tones than asked for.
    /// </summary>
    private void AddMaskers(ToneGrid grid, bool target)
    {
        var ends = stimulus.MaskerProperties.MaskerDistribution.GetPartitions(grid.Tones);
        for (var chord = 0; chord < grid.Chords; chord++)
        {
            var (each, rest) = Math.DivRem(stimulus.ChordToneCount.GetChordToneCount(target) - grid.CountTargets(chord), ends.Length);
            // Maskers of earlier chords may go on.
            int[] present = [.. ends.Select((end, part) => grid.CountMaskers(chord, part == 0 ? 0 : ends[part - 1], end))];
            // A part that already has more than its share, say 7 instead of 6, has used up one of
            // those left over.
            rest -= present.Count(count => count > each);
            for (var part = 0; part < ends.Length; part++)
            {
                var wanted = each - present[part];
                // Chance picks the parts that get one more. With 1 left for 2 parts, the first
                // gets it in half of the cases; if it doesn't, Next(1) is 0 and the second surely
                // does.
                if (rest >= 1 && wanted >= 0 && Randomizer.Next(ends.Length - part) < rest)
                {
                    wanted++;
                    rest--;
                }
                while (wanted > 0 && AddMasker(grid, chord, part == 0 ? 0 : ends[part - 1], ends[part])) wanted--;
            }
        }
    }

    /// <returns>Whether there was room for it.</returns>
    private bool AddMasker(ToneGrid grid, int chord, int lower, int upper)
    {
        var tone = grid.SelectRandomTone(Randomizer, chord, lower, upper);
        if (tone < 0) return false;
        var coherence = stimulus.MaskerCoherence.GetTemporalCoherence();
        grid.Mark(chord, tone, coherence, stimulus.MaskerDecoherence, ToneGrid.Masker, lower, upper);
        return true;
    }

    private IQuarlStream Render(ToneGrid plan, int chord, (int Chord, int Gap) length, bool target)
    {
        var sound = Sound(plan.GetMaskers(chord, stimulus.ToneComposition), stimulus.MaskerChordTransforms);
        if (target) sound = Sound(plan.GetTargets(chord, stimulus.ToneComposition), stimulus.TargetChordTransforms).AddWith(sound);
        sound = stimulus.CombinedChordTransforms.ApplyTransforms(sound.Truncate(length.Chord), target);
        return length.Gap > 0 ? sound.Center(0, length.Gap) : sound;

        // The duration comes from the rounded frames and not from the setting, so it fits the
        // later cut. At a rate of 44100, 2205 frames give 0.05 s.
        IQuarlStream Sound(ComplexCarrierTone[] tones, Transforms.TransformCollection transforms) =>
            transforms.ApplyTransforms(stimulus.Waveform.GetStream(tones, length.Chord / (double)SamplingRate), target);
    }
}
