/*
 * Checks the multi-burst stimulus by its samples and its building blocks by themselves. Play
 * renders a trial of four intervals, and the tests cut the left channel into chords of 2205
 * samples to find out which tone sounds in each. The tests of the tone grid, the tone composition
 * and the masker partitions create these objects with Complete and render nothing.
 */
using Brisel.Stimuli;
using Brisel.Stimuli.MultiBurst;
using Quarl.Audio;
using Quarl.Parameters;
using static Brisel.Tests.Assessments;

namespace Brisel.Tests;

public class MultiBurstTests : HostedTests
{
    /// <summary>
    /// Samples in one chord: 50 ms at 44100 Hz. The 40 chords of an interval therefore last two
    /// seconds.
    /// </summary>
    private const int Chord = 2205;

    /// <summary>One tone in each chord: the target while there is one, and after that a masker.</summary>
    [Fact]
    public void A_target_goes_on_from_chord_to_chord()
    {
        var sound = Play(bursts =>
        {
            bursts.Choose<FixedChordToneCount>("ChordToneCount", count => count.Value = 1);
            ((FixedFrequencyTargetComposer)bursts.TargetComposition).Choose<FixedSimpleValueBehavior<double>>(
                "TargetFrequencyBehavior", frequency => frequency.Value = 1234.5);
        }).Listen(0).At(AudioChannel.Left);

        Assert.Equal(40 * Chord, sound.Length);
        // A tone of a known frequency is told by three of its samples.
        var swing = 2 * Math.Cos(2 * Math.PI * 1234.5 / 44100);
        // In a sine the two neighbours of a sample add up to 2·cos(w) times that sample, whatever
        // its phase and loudness. For 1234.5 Hz the factor is about 1.969, and a masker of another
        // frequency misses it. Samples 100 to 199 lie away from the edges of the chord, and the
        // tolerance grows with its loudness.
        bool[] isTarget = [.. sound.Chunk(Chord).Select(chord =>
            Enumerable.Range(100, 100).All(i => Math.Abs(chord[i - 1] + chord[i + 1] - swing * chord[i]) < 1e-4 * chord.Max()))];
        Assert.Equal(10, isTarget.Count(found => found));
        // The distance from the first to the last target equals their number only if there is no
        // gap between them.
        Assert.Equal(10, Array.LastIndexOf(isTarget, true) - Array.IndexOf(isTarget, true) + 1);
    }

    [Theory]
    [InlineData(IntervalMirroring.None, false)]
    [InlineData(IntervalMirroring.MaskerSelection, true)]
    public void Intervals_can_share_their_maskers(IntervalMirroring mirroring, bool same)
    {
        var renderer = Play(bursts =>
        {
            bursts.MaskerProperties.IntervalMirroring = mirroring;
            // Nothing but maskers, each at a frequency of a coarse grid.
            bursts.Choose<FlatChordTargetComposer>("TargetComposition", targets =>
                targets.Choose<FixedSimpleValueBehavior<int>>("TargetCountBehavior", count => count.Value = 0));
            // A coarse grid keeps neighbouring tones further apart than the single crossing that
            // is tolerated below.
            bursts.ToneComposition.DiscreteToneCount = 20;
            bursts.Choose<FixedChordToneCount>("ChordToneCount", count => count.Value = 1);
        });

        // A tone of 1000 Hz crosses zero about 100 times in a chord of 50 ms. The same tone with
        // another phase may differ by one crossing, so the largest difference over the chords
        // tells whether both intervals have the same sequence.
        Assert.Equal(same, Crossings(0).Zip(Crossings(1), (one, other) => Math.Abs(one - other)).Max() <= 1);

        // They tell the frequency of a single tone.
        IEnumerable<int> Crossings(int interval) => renderer.Listen(interval).At(AudioChannel.Left).Chunk(Chord)
            .Select(chord => chord.Zip(chord.Skip(1)).Count(pair => pair.First < 0 != pair.Second < 0));
    }

    [Fact]
    public void A_failure_of_the_first_interval_reaches_those_that_follow_it()
    {
        var renderer = Play(bursts =>
        {
            bursts.MaskerProperties.IntervalMirroring = IntervalMirroring.TargetExclusion;
            bursts.Choose<FixedInterChordInterval>("InterChordInterval", interval => interval.Value = -5);
        });
        // The intervals count as ready, as Play has asserted, although the build has failed. The
        // fault shows in the report and when a clip is fetched, also for the intervals that depend
        // on the first.
        Assert.StartsWith("The time between chords can't be negative.", renderer.ErrorReport);
        Assert.All([0, 1, 2, 3], index => Assert.ThrowsAny<Exception>(() => renderer.GetClip(index)));
    }

    /// <summary>How many tones to either side are protected, so many chords before a run.</summary>
    [Theory]
    [InlineData(DecoherencePattern.Rectangular, 1, 3)]
    [InlineData(DecoherencePattern.Rectangular, 8, 3)]
    [InlineData(DecoherencePattern.Diminishing, 1, 2)]
    [InlineData(DecoherencePattern.Diminishing, 4, 1)]
    [InlineData(DecoherencePattern.Diminishing, 8, 0)]
    public void Tones_keep_others_away(DecoherencePattern pattern, int chords, int protectedTones)
    {
        var grid = new ToneGrid(40, 200);
        var protection = Complete<FixedTargetProtectiveDecoherence>(room => room.DecoherencePattern = pattern);
        // Marks tone 90 as the target in the ten chords 20 to 29.
        grid.Mark(20, 90, 10, protection, ToneGrid.Target, 0, 200);

        // The protection is checked on both sides of the run. With 4 chords these are chords 16
        // and 33, and one protected tone to either side means that 89, 90 and 91 are blocked.
        foreach (var chord in new[] { 20 - chords, 29 + chords })
        {
            Assert.Equal(
                Enumerable.Range(90 - protectedTones, 2 * protectedTones + 1),
                Enumerable.Range(0, 200).Where(tone => grid[chord, tone] == ToneGrid.Blocked));
        }
        Assert.Equal(10, Enumerable.Range(0, 40).Count(chord => grid[chord, 90] == ToneGrid.Target));
        // Chord 11 is nine chords before the run and has to be free, since the protection reaches
        // no further than eight.
        Assert.Equal(0, Enumerable.Range(0, 200).Count(tone => grid[11, tone] != ToneGrid.Free));
    }

    [Fact]
    public void The_grid_reaches_from_edge_to_edge()
    {
        var tones = Complete<ToneComposition>();
        // The tones are spaced by ratio: 1000 Hz lies at 89.9 of the 199 steps from 180 to 8000
        // Hz, hence 90. Frequencies outside the range get the nearest edge.
        Assert.Equal(
            (180.0, 8000.0, 90, 0, 199),
            (Math.Round(tones.GetTone(0).Frequency, 6), Math.Round(tones.GetTone(199).Frequency, 6), tones.GetClosestToneIndex(1000),
                tones.GetClosestToneIndex(20), tones.GetClosestToneIndex(20000)));
        Assert.Equal([100, 200], Complete<EvenPartitionMaskerDistribution>().GetPartitions(200));
    }

    /// <summary>A trial of four intervals, with the target in the first.</summary>
    private static StimulusCollectionRenderer Play(Action<MultiBurstStim> change)
    {
        var renderer = New(stimuli => stimuli.Add("Bursts", change, Level(50))).StimulusCollection.ConstructSound();
        // One argument for each interval, true for the one with the target.
        renderer.BuildSet(true, false, false, false);
        Assert.True(renderer.AllSoundsReady);
        return renderer;
    }
}
