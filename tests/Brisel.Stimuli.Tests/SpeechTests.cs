/*
 * Replaces recordings by pure tones, so that a spectrum tells which one was played. Speak writes a
 * tone of 1000 Hz times the item's number into the folder of a module, and this has to happen
 * before the stimulus looks for its recordings. The tests then build a set, listen to it, turn the
 * strongest frequency back into a number and compare that with what the renderer reports. The last
 * test instead runs the continuous noise player in the host and measures its output over time.
 */
using Brisel.Stimuli;
using Brisel.Stimuli.Transforms;
using Quarl.Audio;
using Quarl.Audio.Synthesis;
using Quarl.Audio.Tests;
using Quarl.Data;
using Quarl.Parameters;
using static Brisel.Tests.Assessments;

namespace Brisel.Tests;

/// <summary>Stimuli that are made of recordings. Here those are tones, each of its own frequency.</summary>
public class SpeechTests : HostedTests
{
    /// <summary>
    /// Frames that one recording takes up when played: the 0.1 s that Speak writes and 2048 frames
    /// more.
    /// </summary>
    private const int Length = 4410 + 2 * 1024;

    [Theory]
    [InlineData(3)]
    [InlineData(9)]
    public void Digits_are_heard_in_their_order(int count)
    {
        // Recordings of all nine digits exist, also of 7, so its absence further down is the
        // choice of the stimulus and not a missing file.
        for (var digit = 1; digit <= 9; digit++) Speak(ModuleType.Digits_SP, $"Digit_{digit:D2}.wav", 1000 * digit);
        var assessment = New(stimuli => stimuli.Add<DigitSequenceStimulus>(
            "Digits", digits => digits.Choose<FixedDigitCount>("DigitCount", choice => choice.Value = count), Level(50)));
        // The task decides the language of the digits. It has to be set before the modules are
        // checked, since only Spanish recordings were written.
        assessment.TaskConfiguration = Complete<Dictation>();
        Assert.True(assessment.StimulusCollection.GetHasRequiredModules());
        var renderer = assessment.StimulusCollection.ConstructSound(1);
        var digits = renderer.GetRenderer<DigitSequenceRenderer>();

        renderer.BuildSet(true);
        var sound = renderer.Listen(0).At(AudioChannel.Left);

        // Half a second of silence separates the digits but does not follow the last: three digits
        // take 3 * 6458 + 2 * 22050 = 63474 frames.
        Assert.Equal(count * Length + (count - 1) * 22050, sound.Length);
        var heard = Enumerable.Range(0, count).Select(i => sound.AsSpan(i * (Length + 22050), Length).ToArray())
            .Select(digit => (int)Math.Round(new Spectrum(digit).Peak(500, 10000) / 1000)).ToArray();
        Assert.Equal(heard, digits.Sequence);
        Assert.True(digits.VerifyTarget(heard));
        Assert.False(digits.VerifyTarget(heard.Append(1)));
        Assert.Empty(heard.Intersect([0, 7]));
        // Without 0 and 7 there are eight digits. Three are all different, while nine must contain
        // one repetition and still use all eight.
        Assert.Equal(Math.Min(8, count), heard.Distinct().Count());
    }

    [Fact]
    public void Each_ear_hears_a_sentence_and_none_twice_in_a_row()
    {
        for (var sentence = 1; sentence <= 6; sentence++) Speak(ModuleType.DichoticSentences_EN, $"DSI_{sentence}.wav", 1000 * sentence);
        var assessment = New(stimuli => stimuli.Add<DichoticSentencesStimulus>("Sentences", sentences =>
        {
            Assert.True(sentences.GetHasRequiredModules());
            sentences.TrackAProperties.TrackTransforms.Add(Level(50), Complete<ChannelMaskTransform>());
            // One regulated track is not enough: the stimulus counts as regulated only when both
            // have a level.
            Assert.False(sentences.HasLevelRegulation(true));
            sentences.TrackBProperties.TrackTransforms.Add(Level(50), Complete<ChannelMaskTransform>(mask => mask.Choose<RightLeadingEar>("PassEar")));
            Assert.True(sentences.HasLevelRegulation(true));
        }));
        var renderer = assessment.StimulusCollection.ConstructSound(1);
        var sentences = renderer.GetRenderer<DichoticSentencesRenderer>();

        var trials = new List<(int A, int B)>();
        for (var trial = 0; trial < 20; trial++)
        {
            renderer.BuildSet(true);
            var sound = renderer.Listen(0);
            var heard = (Heard(AudioChannel.Left), Heard(AudioChannel.Right));
            Assert.Equal(heard, sentences.Targets);
            // Answers count in either order, but both sentences have to be named.
            Assert.True(sentences.VerifyTargets([heard.Item2, heard.Item1]));
            Assert.False(sentences.VerifyTargets([heard.Item1]));
            trials.Add(heard);

            // Files are numbered from 1 and targets from 0, hence the subtraction.
            int Heard(AudioChannel ear) => (int)Math.Round(new Spectrum(sound.At(ear)).Peak(500, 10000) / 1000) - 1;
        }
        Assert.Equal(20, trials.Distinct().Count());
        // Each ear is compared with itself in the trial before, so a new pair that keeps one of
        // its sentences would fail too.
        Assert.All(trials.Zip(trials.Skip(1)), pair => Assert.True(pair.First.A != pair.Second.A && pair.First.B != pair.Second.B));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_noise_goes_on_behind_the_trials(bool throughPod)
    {
        if (throughPod)
        {
            Administrator.LogIn();
            SettingsStore.SetSetting("SoftwarePod", true);
            Host.Await(PodManager.Initialize());
        }
        // Without a player in the scene, both calls must pass quietly. Once there is one, playing
        // without the recording throws.
        ContinuousClipPlayer.Play(60, AudioChannel.Both);
        ContinuousClipPlayer.Stop();
        Host.Show(root => root.Add<ContinuousClipPlayer>());
        Assert.Throws<StreamCompositionException>(() => ContinuousClipPlayer.Play(60, AudioChannel.Both));

        var random = new Random(1);
        var path = Path.Combine(Directory.CreateDirectory(ModuleLibrary.Get(ModuleType.TENoise).Location).FullName, "TEN noise HDA-200.wav");
        WaveEncoding.SaveFile(path, 1, 44100, [.. Enumerable.Range(0, 3 * 44100).Select(_ => 0.1f * random.NextSingle() - 0.05f)]);
        ContinuousClipPlayer.Play(60, AudioChannel.Left);
        // Eight seconds outlast the recording of three, so the noise has to repeat. The same
        // request again must not disturb it: the two seconds measured reach across that second
        // call.
        Host.Run(8);
        ContinuousClipPlayer.Play(60, AudioChannel.Left);
        Host.Run(0.5);
        var heard = Host.PlayedWithin(2);
        Assert.Equal(60, heard.LevelAt(AudioChannel.Left), 0.5);
        Assert.All(heard.At(AudioChannel.Right), sample => Assert.Equal(0, sample));

        ContinuousClipPlayer.Play(50, AudioChannel.Left);
        // Half a second more than is measured keeps the change of level out of the measurement.
        Host.Run(2.5);
        Assert.Equal(50, Host.PlayedWithin(2).LevelAt(AudioChannel.Left), 0.5);
        ContinuousClipPlayer.Stop();
        ContinuousClipPlayer.Play(50, AudioChannel.Left);
        Host.Run(2.5);
        Assert.Equal(50, Host.PlayedWithin(2).LevelAt(AudioChannel.Left), 0.5);

        ContinuousClipPlayer.Clear();
        Host.Run(1);
        Assert.All(Host.PlayedWithin(0.5), sample => Assert.Equal(0, sample));
    }

    private static void Speak(ModuleType type, string file, double frequency)
    {
        // CreateDirectory also returns a folder that exists already, so several recordings can go
        // into one module.
        var folder = Directory.CreateDirectory(ModuleLibrary.Get(type).Location).FullName;
        WaveEncoding.SaveStream(Path.Combine(folder, file), new SineWave(0.5, frequency).Truncate(0.1));
    }
}

/// <summary>A task in which Spanish digits are typed.</summary>
[PropertyChoiceTitle("Dictation")]
public sealed class Dictation : StimulusPropertyGroup, ITaskConfiguration, IDigitTask
{
    /// <summary>
    /// Must match the module that the digit test fills, Digits_SP.
    /// </summary>
    public AVDATLanguage DigitLanguage => AVDATLanguage.Spanish;

    public string LogName => "Dictation";

    public bool HasStandards => false;

    public double GuessRate => 0;

    public IAlgorithm GetAlgorithm() => new FixedPresentationAlgorithm();
}
