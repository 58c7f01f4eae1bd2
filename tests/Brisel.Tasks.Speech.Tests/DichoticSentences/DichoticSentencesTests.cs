/*
 * Plays two sentences at once, one for each ear, to a simulated listener and checks the threshold,
 * the guess rate and the logged responses. The constructor writes the recordings, LearnSentences
 * teaches the listener their sound, and Begin sets a fixed level on the left and a controlled one
 * on the right. During a run SentenceSkill.Act chooses two sentences, and the tests hold the trial
 * records against the listener's diary.
 */
using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Stimuli.Transforms;
using Brisel.Testing;
using Brisel.Tests;
using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Tasks.Speech.Tests;

public sealed class DichoticSentencesTests : SpeechTests<DSITask, DichoticSentencesPanel>
{
    public DichoticSentencesTests() =>
        Host.Await(Material.Recordings.WriteEnglishDichoticSentences(Recordings.FolderOf(ModuleType.DichoticSentences_EN), null, default));

    [Fact]
    public void A_run_finds_how_loud_a_sentence_must_be_for_the_weaker_ear()
    {
        var sentences = LearnSentences(threshold: 43);
        Begin(task => task.MaskSentences = true);
        PlayToTheEnd();

        // The level that the procedure finds must lie within 3 dB of the threshold given to the
        // listener.
        Assert.Equal(43, Result, 3.0);
        // The log holds indices into the list of sentences. They are turned into text and joined
        // with a slash, as the skill does for the diary.
        Assert.Equal(
            Listener.Diary.Select(trial => trial.Answer),
            Trials.Select(trial => string.Join('/', trial!["Responses"]!.AsArray().Select(sentence => Material.DichoticSentences.English[(int)sentence!]))));
        // Now and then a guess is right.
        var hits = Trials.Count(trial => (bool)trial!["CorrectResponse"]!);
        Assert.Equal($"{hits} {Trials.Count - hits}", $"{Outcome["AdditionalData"]!["Hits"]} {Outcome["AdditionalData"]!["Misses"]}");
        // Lowered only after the run, so that sentences too soft for the listener can now be
        // recognized and their level measured.
        sentences.Threshold = 0;
        Assert.All(Trials.Zip(Listener.Diary), trial =>
        {
            var level = double.Parse($"{trial.First!["Parameters"]!["Target"]![0]!["Value"]}");
            // From 43 dB on the listener understands the right ear and must be correct. Below
            // that, both outcomes are possible.
            Assert.True((bool)trial.First["CorrectResponse"]! || level < 43);
            Assert.Equal(60, sentences.Recognize(trial.Second.Sound!, AudioChannel.Left)!.Level, 0.1);
            Assert.Equal(level, sentences.Recognize(trial.Second.Sound!, AudioChannel.Right)!.Level, 0.1);
        });
    }

    [Fact]
    public void Whoever_hears_one_sentence_guesses_the_other_among_five()
    {
        // At 55 dB the left sentence, at 60, is understood, while the right one, set from a base
        // of 50, has to be guessed.
        LearnSentences(threshold: 55);
        DSITask told = null!;
        Begin(task =>
        {
            (told = task).FeedbackDuration = 0;
            // Over 300 trials a rate of 0.2 has a standard deviation of about 0.023, so the
            // tolerance of 0.08 leaves room for more than three of them.
            task.Choose<FixedPresentationAlgorithm>("Algorithm", trials => trials.Trials = 300);
        });
        PlayToTheEnd();
        Assert.Equal(told.GuessRate, Trials.Average(trial => (bool)trial!["CorrectResponse"]! ? 1.0 : 0), 0.08);
        Assert.Equal(0.2, told.GuessRate);
    }

    /// <summary>Where the procedure leaves no sentence as it is, two are to be guessed.</summary>
    [Theory]
    [InlineData("A", 5)]
    [InlineData("AB", 15)]
    [InlineData("B and both", 15)]
    [InlineData("both", 15)]
    public void Pairs_are_guessed_where_no_sentence_stays_as_loud(string led, int answers)
    {
        var assessment = Assessments.New(stimuli => stimuli.Add<DichoticSentencesStimulus>("Speech", sentences =>
        {
            // The comparison heeds case, so "both" leads neither A nor B by itself, only the
            // transforms common to the two tracks.
            if (led.Contains('A')) Lead(sentences.TrackAProperties.TrackTransforms);
            if (led.Contains('B')) Lead(sentences.TrackBProperties.TrackTransforms);
            if (led.Contains("both")) Lead(sentences.TransformCollection);
        }));
        assessment.Choose<DSITask>("TaskConfiguration");
        foreach (var template in assessment.Templates.Synchronize()) template.Controller = "Task Configuration.Algorithm";
        // If one of six sentences keeps its level, five are left to guess from. If none does, any
        // pair may be right, and there are 6 · 5 / 2 = 15.
        Assert.Equal(1.0 / answers, assessment.GuessRate);

        static void Lead(TransformCollection transforms)
        {
            // Leaves the level to the procedure, so the sentence doesn't keep a fixed loudness.
            var level = Assessments.Complete<LevelRegulatorTransform>();
            level.Choose<ControlledStimulusLevel>("StimulusLevel");
            transforms.Add(level);
        }
    }

    [Fact]
    public void After_two_sentences_the_buttons_rest()
    {
        Begin(task => task.MaskSentences = true);
        Host.Run(2);
        Assert.False(Host.Shows(Material.DichoticSentences.English[0]));
        Host.RunUntil(() => Host.Shows(Material.DichoticSentences.English[0]));
        Host.StepFrame();
        // The second press of 3 doesn't count, so 0 completes the answer, and 5 and the later 1
        // change nothing. The log keeps the order of the presses.
        foreach (var sentence in new[] { 3, 3, 0, 5 }) Host.Press(Material.DichoticSentences.English[sentence]);
        Host.Run(0.5);
        Host.Press(Material.DichoticSentences.English[1]);
        BatteryManager.AbortBattery();
        Host.Run(0.5);
        Assert.Equal("[3,0]", Trials.Single()!["Responses"]!.ToJsonString());
    }

    /// <param name="threshold">The softest sentence that the listener understands, in dB.</param>
    private Vocabulary<string> LearnSentences(double threshold)
    {
        var sentences = new Vocabulary<string> { Threshold = threshold };
        // The position in the list is also the number of the recording, so text and sound belong
        // together only in this order.
        foreach (var (index, text) in Material.DichoticSentences.English.Index())
        {
            sentences.Learn(text, DichoticSentencesLibrary.GetSentenceTrack(index, SentenceLanguage.English)!);
        }
        Listener.Learn(new SentenceSkill(sentences));
        return sentences;
    }

    /// <summary>The left ear hears one sentence at 60 dB, the right ear another that the procedure makes softer.</summary>
    private void Begin(Action<DSITask> change) => Begin<DichoticSentencesStimulus>(
        change,
        sentences =>
        {
            // The first track is fixed at 60 dB. The second gets the controlled level and a mask
            // that passes the other ear, so each ear hears one sentence.
            sentences.TrackAProperties.TrackTransforms.Add(Assessments.Level(60), Assessments.Complete<ChannelMaskTransform>());
            var level = Assessments.Complete<LevelRegulatorTransform>();
            level.Choose<ControlledStimulusLevel>("StimulusLevel");
            sentences.TrackBProperties.TrackTransforms.Add(
                level, Assessments.Complete<ChannelMaskTransform>(mask => mask.Choose<RightLeadingEar>("PassEar")));
        },
        template =>
        {
            // The casts fail if the stimulus has another kind of template. The right ear starts
            // from a base of 50 with a base step of 2.
            var steps = (SimpleDoubleLinearSteps)((ControlledDoubleParameterTemplate)template).StepTemplate;
            (steps.BaseValue, steps.BaseStepSize) = (50, 2);
        });

    /// <summary>Presses the sentences that they understood. For one that they didn't, they guess.</summary>
    private sealed class SentenceSkill(Vocabulary<string> sentences) : Skill
    {
        public override bool Act()
        {
            string[] offered = [.. Material.DichoticSentences.English.Where(IsOffered)];
            // Fewer than six sentences on offer means that it isn't time to answer yet.
            if (offered.Length < 6) return false;
            // One sound carries both sentences, one on each channel. An ear that recognizes
            // nothing is left out, and guesses fill the answer up to two from the sentences not
            // yet in it.
            var heard = Listener.Recall();
            List<string> answer =
            [
                .. new[] { AudioChannel.Left, AudioChannel.Right }
                    .Select(ear => sentences.Recognize(heard.Single(), ear)?.Word).OfType<string>(),
            ];
            while (answer.Count < 2) answer.Add(Listener.Guess<string>([.. offered.Except(answer)]));
            var seconds = Listener.Think();
            // Only the first press waits for the thinking time. The presses follow the order in
            // answer, which is also the order noted in the diary.
            Host.PressAfter(seconds, answer[0]);
            Host.Press(answer[1]);
            Listener.Remember(heard, string.Join('/', answer), seconds);
            return true;
        }
    }
}
