/*
 * Examines the babble masker through its samples, its level and its record, and the random choice
 * of a color by how often it changes. To find a talker in the mix, the talker's own clip is laid
 * over it at one shift after another, and the shift with the highest likeness is taken as the
 * beginning. The sentences are recorded in the constructor, before a test asks for a clip.
 */
using Brisel.Stimuli;
using Brisel.Stimuli.SpatialRelease;
using Brisel.Tests;
using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Tasks.Speech.Tests;

public sealed class BabbleTests : HostedTests
{
    public BabbleTests() => Sentences.Record();

    [Fact]
    public void Each_talker_of_a_babble_speaks_once_and_begins_somewhere()
    {
        var babble = Assessments.Complete<CRMBabble>();
        babble.TalkerCount = 3;
        Sentences.ChooseTalkers(babble.TalkerSelection);
        babble.Choose<FixedCallsign>(nameof(babble.CallsignSelection));
        babble.Choose<FixedNumberSelection>(nameof(babble.NumberSelection));
        babble.Choose<FixedColorSelection>(nameof(babble.ColorSelection));
        var heard = babble.ConstructSound().BuildStream(target: true, index: 0)!.Cache().Samples;

        var beginnings = babble.TalkerSelection.Candidates.Select(talker =>
        {
            // This is the clip to look for, so the fixed selections above have to come to the same
            // words: Charlie, 1 and blue.
            var voice = SpatialReleaseLibrary.GetSRClip(new(Callsign.Charlie, SelectionNumber._1, SelectionColor.Blue, talker, TalkerLanguage.English))
                .Window(Windowing.Function.Hamming, 2000).Cache().Samples;
            // Tuples are compared by their first item, so Max finds the highest likeness and
            // carries its shift along.
            var (likeness, beginning) = Enumerable.Range(0, voice.Length).Select(shift => (Compare(voice, shift), shift)).Max();
            // A voice that is in the mix once at full strength gives own / own = 1. The other
            // voices add chance products, for which the tolerance leaves room; the same voice
            // twice at one place would give about 2.
            Assert.Equal(1, likeness, 0.2);
            return beginning;
        });
        // Select is lazy, so the comparisons and the assertion inside it run here, while the
        // beginnings are gone through.
        Assert.Distinct(beginnings);

        double Compare(float[] voice, int shift)
        {
            var (product, own) = (0.0, 0.0);
            for (var i = 0; i < voice.Length; i++)
            {
                // The voice goes round the end of the mix: in a mix of 1000 samples, sample 150 of
                // a voice that begins at 900 is found at (150 + 900) % 1000 = 50.
                product += voice[i] * heard[(i + shift) % heard.Length];
                own += voice[i] * voice[i];
            }
            return product / own;
        }
    }

    [Fact]
    public void More_talkers_are_no_louder()
    {
        // The two levels are compared with each other and not with 60, so an offset common to both
        // would pass.
        Assert.Equal(LevelOf(talkers: 1), LevelOf(talkers: 6), 0.5);

        static double LevelOf(int talkers) => Assessments.New(stimuli => stimuli.Add<CRMBabble>("Babble", babble =>
        {
            babble.TalkerCount = talkers;
            Sentences.ChooseTalkers(babble.TalkerSelection);
        }, Assessments.Level(60))).Play().LevelAt(AudioChannel.Left);
    }

    /// <summary>It draws anew for each voice, which is more than anybody wants to read.</summary>
    [Fact]
    public void A_babble_tells_of_no_single_word()
    {
        var assessment = Assessments.New(stimuli => stimuli.Add<CRMBabble>(
            "Babble", babble => Sentences.ChooseTalkers(babble.TalkerSelection), Assessments.Level(60)));
        var renderer = assessment.StimulusCollection.ConstructSound(1);
        renderer.BuildSet(true);
        renderer.GetClip(0);
        Assert.Empty(renderer.GetRecord(0)["Drawn"]!.AsArray());
    }

    [Fact]
    public void A_word_is_drawn_for_each_interval_or_for_each_trial()
    {
        var color = Assessments.Complete<CustomRandomSimpleColorSelection>();
        // Makes the 50 draws the same in each run; otherwise chance could leave out one of the
        // four colors.
        color.Seed(1);
        color.GenerationFrequency = GenerationPhase.Interval;
        Assert.Equal(4, Enumerable.Range(0, 50).Select(_ => color.Choose()).Distinct().Count());
        color.GenerationFrequency = GenerationPhase.Trial;
        // Nothing begins a new trial between these calls, so the first draw has to last for the
        // other 49.
        Assert.Single(Enumerable.Range(0, 50).Select(_ => color.Choose()).Distinct());
    }
}
