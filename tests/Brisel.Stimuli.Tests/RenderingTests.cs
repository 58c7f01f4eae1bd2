/*
 * Checks how a StimulusCollectionRenderer builds the intervals of a trial and what it tells about
 * them. ConstructSound creates the renderer, BuildSet takes one flag per interval, true for a
 * target, and only then can clips, levels and records be fetched. Failures in a build are
 * collected in ErrorReport and thrown again by GetClip. Further tests cover chance, whose draws
 * follow the host's seed, and records, which are compared with the sound that was really rendered.
 * FaultyStimulus supplies broken streams for the tests of failures.
 */
using Brisel.Stimuli;
using Brisel.Stimuli.Synthesized;
using Brisel.Stimuli.Transforms;
using Quarl.Audio;
using Quarl.Data;
using Quarl.Host;
using Quarl.IO;
using Quarl.Parameters;
using Quarl.Parameters.Exceptions;
using Quarl.Parameters.Tests;
using static Brisel.Tests.Assessments;

namespace Brisel.Tests;

public class RenderingTests : HostedTests
{
    [Fact]
    public void Each_kind_of_interval_has_its_own_sounds()
    {
        var assessment = New(stimuli =>
        {
            // The two tones differ in length, so the length of a sound tells which one was used:
            // 100 ms are 4410 samples and 200 ms are 8820.
            stimuli.Add<PulsedPuretoneStimulus>("Target", tone => tone.ApplyToStandardInterval = false, Level(60), Cut(100));
            stimuli.Add<PulsedPuretoneStimulus>("Standard", tone => tone.ApplyToTargetInterval = false, Level(50), Cut(200));
        });
        var renderer = assessment.StimulusCollection.ConstructSound();

        renderer.BuildSet(false, true);

        // Interval 0 is the standard here. The samples of both ears alternate, so half the length
        // is the number of samples per ear.
        Assert.Equal((8820, 4410), (renderer.Listen(0).Length / 2, renderer.Listen(1).Length / 2));
        // Only two intervals have been built, and the renderer made without a number expects more.
        // GetClips therefore refuses the whole set, and GetClip refuses the interval that is
        // missing.
        Assert.False(renderer.AllSoundsReady);
        Assert.Throws<InvalidOperationException>(renderer.GetClips);
        Assert.Equal("Sound 2 not ready!", Assert.Throws<InvalidOperationException>(() => renderer.GetClip(2)).Message);
        // Nothing sounds here, and that is no fault.
        Assert.Empty(New(stimuli => stimuli.Add<WhiteNoiseStimulus>("Never", noise => noise.ApplyToTargetInterval = false)).Play());
    }

    [Fact]
    public void A_build_that_fails_leaves_nothing_of_the_trial_before()
    {
        var assessment = New(stimuli => stimuli.Add<PulsedPuretoneStimulus>("Tone", null, Level(60)));
        // This is the transform that the renderer will use again, so a level changed here takes
        // effect at the next build.
        var regulator = (LevelRegulatorTransform)assessment.StimulusCollection.Stimuli[0].TransformCollection.Transforms[0];
        var renderer = assessment.StimulusCollection.ConstructSound(2);
        renderer.BuildSet(true, true);
        var first = renderer.Listen(0);

        ((FixedStimulusLevel)regulator.StimulusLevel).Value = 95;
        // Builds interval 1 alone. Interval 0 has to keep its samples, which are compared with the
        // copy fetched before.
        renderer.RebuildStimulus(true, 1);
        // Ready means that the build is over, not that it has succeeded.
        Assert.True(renderer.AllSoundsReady);

        Assert.Equal("Tried to exceed safety limit of 90dB without disengaging safety. Requested Level: 95 dB", renderer.ErrorReport);
        Assert.Throws<StreamCompositionException>(() => renderer.GetClip(1));
        Assert.Equal(first, renderer.Listen(0));
        renderer.ErrorReport = "";
        Assert.Equal("", renderer.ErrorReport);
    }

    /// <summary>What a fault becomes, whoever threw it.</summary>
    [Theory]
    [InlineData("parameter", "Don't (Stimuli.*Faulty)")]
    [InlineData("stream", "Don't")]
    [InlineData("other", "An unknown error occurred.  Message: Don't")]
    [InlineData("not a number", "The stream has samples that aren't numbers.")]
    [InlineData("mono and stereo", "StreamAdder Channel Count Mismatch.")]
    public void Faults_are_told_in_words(string fault, string report)
    {
        // Not even an operator who accepts clipping accepts this.
        PlayerData.GlobalData.SetBool("SafetyLimit", false);
        PlayerData.GlobalData.SetInt("ClippingResponse", (int)ClippingResponse.Ignore);
        var assessment = New();
        // The switch runs when the sound is built and not when the stimulus is created, so its
        // exceptions arise inside BuildSet, where the renderer has to catch them.
        AddTo(assessment.StimulusCollection, new FaultyStimulus(() => fault switch
        {
            "parameter" => throw new ParameterizedCompositionException("Don't", "Stimuli.*Faulty"),
            "stream" => throw new StreamCompositionException("Don't"),
            "other" => throw new InvalidTimeZoneException("Don't"),
            "not a number" => new SimpleAudioClip([0, float.NaN, 0], 1),
            _ => new SimpleAudioClip([0.1f, 0.1f], 2),
        }));
        // The faulty stimulus gives two channels and the noise one. They meet only when the
        // stimuli are added up.
        if (fault == "mono and stereo") assessment.StimulusCollection.Add<WhiteNoiseStimulus>("Mono", null);

        var renderer = assessment.StimulusCollection.ConstructSound(1);
        renderer.BuildSet(true);
        Assert.True(renderer.AllSoundsReady);

        Assert.Equal(report, renderer.ErrorReport);
        // An exception of an unforeseen type is not just put into words for the report but is also
        // kept among the host's problems.
        Assert.Equal(fault == "other", Host.Problems.Any(problem => problem.Exception is InvalidTimeZoneException));
    }

    [Fact]
    public void A_deferred_stimulus_is_as_long_as_the_others_of_its_interval()
    {
        var assessment = New(stimuli =>
        {
            // The noise has no length of its own and takes that of the longest other stimulus in
            // the same interval. That is 700 ms, or 30870 samples, for a target, and 70 ms, or
            // 3087 samples, for a standard, where the long tone is left out.
            stimuli.Add<WhiteNoiseStimulus>("Masker", null, new DeferredTruncatorTransform(), Level(50));
            stimuli.Add<PulsedPuretoneStimulus>("Long", tone => tone.ApplyToStandardInterval = false, Cut(700), Level(50));
            stimuli.Add<PulsedPuretoneStimulus>("Short", null, Cut(70), Level(50));
        });
        var renderer = assessment.StimulusCollection.ConstructSound();

        renderer.BuildSet(true, false, true, false);

        Assert.Equal([30870, 3087, 30870, 3087], Enumerable.Range(0, 4).Select(index => renderer.Listen(index).Length / 2));
        // A last sample other than zero shows that the noise reaches the end and that no silence
        // was appended.
        Assert.All(Enumerable.Range(0, 4), index => Assert.NotEqual(0, renderer.Listen(index)[^1]));
    }

    /// <summary>The levels of two trials of three intervals each.</summary>
    [Theory]
    [InlineData(GenerationPhase.Interval, 6)]
    [InlineData(GenerationPhase.Trial, 2)]
    [InlineData(GenerationPhase.Task, 1)]
    public void Chance_decides_as_often_as_it_is_told(GenerationPhase frequency, int differentLevels)
    {
        // Two trials of three intervals give six levels. Drawn per interval all six differ, drawn
        // per trial there are two, and drawn per task there is one.
        Assert.Equal(differentLevels, Levels(seed: 1).Distinct().Count());
        // The same seed gives the same run, whichever threads build it.
        Assert.Equal(Levels(seed: 2), Levels(seed: 2));
        Assert.NotEqual(Levels(seed: 2), Levels(seed: 3));

        double[] Levels(int seed)
        {
            // Each run gets a host of its own, so that its draws begin at the given seed and don't
            // continue those of the run before.
            using var host = new HeadlessHost(seed: seed);
            var regulator = Complete<LevelRegulatorTransform>();
            regulator.Choose<RovingStimulusLevel>("StimulusLevel", level => level.GenerationFrequency = frequency);
            var renderer = New(stimuli => stimuli.AddTone(1000, 50, regulator)).StimulusCollection.ConstructSound(3);
            var levels = new List<double>();
            for (var trial = 0; trial < 2; trial++)
            {
                renderer.BuildSet(true, false, true);
                // Rounded, so that tiny errors of calculation don't count as different levels.
                levels.AddRange(renderer.GetClips().Select(clip => Math.Round(clip.Cache().Samples.LevelAt(AudioChannel.Right), 6)));
            }

            // The roving level stays within 3 dB of its centre at 50 dB.
            Assert.All(levels, level => Assert.InRange(level, 47, 53));
            return [.. levels];
        }
    }

    [Fact]
    public void A_record_tells_what_chance_decided_and_what_the_level_rests_on()
    {
        var regulator = Complete<LevelRegulatorTransform>();
        regulator.Choose<RovingStimulusLevel>("StimulusLevel");
        var mask = Complete<ChannelMaskTransform>();
        mask.Choose<RandomLeadingEar>("PassEar", ear => ear.GenerationFrequency = GenerationPhase.Instance);
        // The left ear gets 95 and the right one 97. The values have to be pushed before the
        // build, since the record and the measured levels rest on them.
        Calibration.FinishCalibration(95, 97);
        Calibration.PushCalibrationResults();
        var renderer = New(stimuli => stimuli.AddTone(1000, 300, regulator, mask)).StimulusCollection.ConstructSound(3);

        renderer.BuildSet(true, false, true);

        for (var index = 0; index < 3; index++)
        {
            var record = renderer.GetRecord(index);
            // Each drawn value has a title, and two values with the same title would make this
            // throw.
            var drawn = record["Drawn"]!.AsArray().ToDictionary(value => $"{value!["Title"]}", value => $"{value!["Value"]}");
            // The mask silences one ear, so the level is measured at the ear that the record
            // names.
            var heard = renderer.Listen(index).LevelAt(Enum.Parse<AudioChannel>(drawn["Pass Ear"]));
            Assert.Equal(double.Parse(drawn["Stimulus Level"]), heard, 0.01);
            // The order of the properties in the record is checked as well as their values.
            Assert.Equal(["95", "97", "true", "Nominal"], record["Calibration"]!.AsObject().Select(value => $"{value.Value}"));
        }
    }

    [Fact]
    public void A_record_tells_which_file_a_script_has_chosen()
    {
        const int samplesOfFirst = 1000;
        var folder = DataManagement.PathForDataSubDirectory("Modules", "Custom");
        // The length of a file gives away its number: file 3 has 3000 samples.
        for (var file = 1; file <= 4; file++)
            WaveEncoding.SaveFile(Path.Combine(folder, $"{file}.wav"), 1, 44100, [.. Enumerable.Repeat(0.5f, file * samplesOfFirst)]);
        var assessment = New(stimuli =>
        {
            // At 1 ms this tone is shorter than any of the files and doesn't disturb the lengths.
            // It gives the standard interval something to play when the recording is switched off
            // for it below.
            stimuli.AddTone(1000, 1, Level(50));
            stimuli.Add<CustomImportStimulus>("Recording", recording => recording.Choose<ScriptedImportScheme>("ImportScheme", scheme =>
            {
                // In trial 1 the target is file 1 and the standards are file 3, in trial 2 they
                // are files 2 and 4. NextTrial has to run once per trial, before a path is asked
                // for.
                scheme.Script = """
                    int trial = 0;
                    void Initialize() { }
                    void NextTrial() { trial++; }
                    string GetFilepath(bool target) { return (target ? trial : trial + 2) + ".wav"; }
                    """;
                scheme.Initialize(new());
            }), Level(50));
        });
        var renderer = assessment.StimulusCollection.ConstructSound(3);

        for (var trial = 1; trial <= 2; trial++)
        {
            renderer.BuildSet(true, false, true);
            for (var index = 0; index < 3; index++)
            {
                var heard = renderer.Listen(index).Length / 2 / samplesOfFirst;
                Assert.Equal($"{heard}.wav", $"{renderer.GetRecord(index)["Drawn"]!.AsArray().Single()!["Value"]}");
            }
        }

        assessment.StimulusCollection.Stimuli[1].ApplyToStandardInterval = false;
        renderer.BuildSet(true, false, true);
        // An interval without the recording must have no entry about it, not even that of the
        // trial before.
        Assert.Equal([1, 0, 1], Enumerable.Range(0, 3).Select(index => renderer.GetRecord(index)["Drawn"]!.AsArray().Count));
    }

    [Fact]
    public void An_endless_sound_is_cut_and_says_so()
    {
        using var log = new LogCapture();
        // 441,000 samples per ear are the 10 seconds that the message names.
        Assert.Equal(441_000, New(stimuli => stimuli.Add<WhiteNoiseStimulus>("Endless", null, Level(50))).Play().Length / 2);
        Assert.Contains("Tried to cache infinite stream. Truncating to 10 seconds", log.Messages);
    }

    /// <summary>
    /// Adds a finished object, because FaultyStimulus needs an argument for its constructor. The
    /// parent is set before the property group is built.
    /// </summary>
    private static void AddTo(StimulusCollection collection, StimulusBase stimulus)
    {
        stimulus.SetParent(collection);
        collection.Stimuli.Add(stimulus);
        stimulus.BuildPartialPropertyGroup();
    }

    /// <summary>
    /// Calls the given function each time a buffer is built, with no regard to the kind or index of
    /// the interval.
    /// </summary>
    [PropertyChoiceTitle("Faulty")]
    private sealed class FaultyStimulus(Func<IQuarlStream> build) : StimulusBase
    {
        public override SoundBase ConstructSound() => new Renderer(this, build);

        private sealed class Renderer(StimulusBase stimulus, Func<IQuarlStream> build) : SoundBase(stimulus)
        {
            protected override IQuarlStream BuildBuffer(bool target, int index) => build();
        }
    }
}
