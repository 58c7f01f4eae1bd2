/*
 * Runs the sentence task from start to result with a simulated listener, and checks its staircase,
 * its records and its log files. The base class builds the assessment, with a target between two
 * maskers, and ColorSkill answers for the listener by recognizing whoever is called Charlie. The
 * other tests press the buttons themselves, to control the moment of an answer to a fraction of a
 * second. Sentences are recorded in the constructor, before an assessment is begun.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Stimuli.SpatialRelease;
using Brisel.Testing;
using Brisel.Tests;
using Quarl.Audio;
using Quarl.Data;
using Quarl.Host;

namespace Brisel.Tasks.Speech.Tests;

public sealed class SpatialReleaseTests : SpeechTests<CRMGrid, SpatialReleasePanel>
{
    public SpatialReleaseTests() => Sentences.Record();

    [Fact]
    public void A_run_finds_how_far_below_the_others_a_sentence_can_be_understood()
    {
        Administrator.LogIn();
        SettingsStore.SetSetting("SpatialReleaseLogging", true);
        // This settles the expected result: the words are understood down to 8 dB below the rest,
        // and 53 - 8 = 45. The level starts at 55, so the procedure has to come down to it.
        Listener.Learn(new ColorSkill(Sentences.Learn(ratio: -8)));
        BeginWithSentences<SpatialReleaseStimulus>();
        PlayToTheEnd();

        // Both maskers have 50 dB, so together they have 53.
        Assert.Equal(45, Result, 1.0);
        // A trial stores its number with a leading underscore, as in _4, which is cut off to match
        // the diary's "Green 4".
        Assert.Equal(
            Listener.Diary.Select(trial => trial.Answer),
            Trials.Select(trial => $"{trial!["ResponseColor"]} {trial["ResponseNumber"]!.ToString()[1..]}"));
        Assert.All(Trials, trial =>
        {
            JsonNode[] said = [trial!["TargetInfo"]!, trial["MaskerAInfo"]!, trial["MaskerBInfo"]!];
            // Three sentences sound together, so they must differ in each part; a shared color or
            // number could make a masker's word pass for the target's.
            foreach (var part in new[] { "callsign", "color", "number", "talker" }) Assert.Distinct(said.Select(sentence => $"{sentence[part]}"));
            Assert.Equal("Charlie", $"{said[0]["callsign"]}");
        });

        var lines = File.ReadAllLines(Directory.GetFiles(Path.Combine(Folders.Data, "Logs"), "LogPipesTask_Tried_*.json").Single());
        Assert.Equal(
            ["START NEW TASK", "START TASK DATE", .. Trials.Select(_ => "RESPONSE"), "ALGORITHM COMPLETION", "FINISHED ROUND DATE"],
            lines.Select(line => $"{JsonNode.Parse(line)!["Label"]}"));
        // The same lines have to stand in a second file with a fixed name.
        Assert.Equal(lines, File.ReadAllLines(Path.Combine(Folders.Data, "Logs", "LogPipesTask.json")));
        // Two heading lines come first, so lines[2] is the first response and belongs to
        // Trials[0].
        var (response, trial) = (JsonNode.Parse(lines[2])!, Trials[0]!);
        Assert.Equal($"_{response["ResponseNumber"]}", $"{trial["ResponseNumber"]}");
        Assert.Equal(response["Parameters"]!.ToJsonString(), trial["Parameters"]!.ToJsonString());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Each_sentence_or_only_the_first_waits_until_it_is_asked_for(bool autoAdvance)
    {
        BeginWithSentences<SpatialReleaseStimulus>(task => (task.AutoAdvance, task.Interruptible) = (autoAdvance, true));
        Host.Run(5);
        // Five seconds without a sound show that the first sentence waits for Go in both cases.
        Assert.All(Host.Played, sample => Assert.Equal(0, sample));
        Host.Press("Go");
        Host.RunUntil(() => Host.PlayedWithin(0.02).Any(sample => sample != 0));
        // The sentence is still playing, which Interruptible allows. No time passes before Blue 1
        // is pressed, so that press must not count, and the one trial below is Green 4.
        Host.Press("Green 4");
        Host.Press("Blue 1");
        Host.Run(5);
        // Looks at the last 4.6 of the 5 seconds. The first 0.4 are left out, as they may still
        // hold the end of the interrupted sentence.
        Assert.Equal(autoAdvance, Host.PlayedWithin(4.6).Any(sample => sample != 0));
        Assert.Equal(autoAdvance, !Host.Scenes.GetAll<Button>().Any(button => button is { Text: "Go", Running: true }));
        BatteryManager.AbortBattery();
        Host.Run(0.5);
        Assert.Equal("Green _4", $"{Trials.Single()!["ResponseColor"]} {Trials.Single()!["ResponseNumber"]}");
        // Logging was not switched on in this test. GetFiles throws if the folder is missing, so
        // Logs has to exist even when it is empty.
        Assert.Empty(Directory.GetFiles(Path.Combine(Folders.Data, "Logs")));
    }

    [Fact]
    public void A_double_click_answers_no_sentence_that_follows_at_once()
    {
        BeginWithSentences<SpatialReleaseStimulus>(task =>
        {
            (task.AutoAdvance, task.Interruptible) = (true, true);
            // Without a pause the next sentence begins at once, so the second click, 0.1 s after
            // the first, would otherwise be taken as its answer.
            task.Choose<FixedIntertrialInterval>("IntertrialInterval", pause => pause.Value = 0);
        });
        Host.Press("Go");
        Host.RunUntil(() => Host.PlayedWithin(0.02).Any(sample => sample != 0));
        Host.PressAfter(0.1, "Green 4");
        Host.PressAfter(0.1, "Green 4");
        BatteryManager.AbortBattery();
        Host.Run(0.5);
        Assert.Single(Trials);
    }

    /// <summary>Follows whoever is called Charlie, and guesses when the others drown them.</summary>
    private sealed class ColorSkill(Vocabulary<SpatialReleaseTrackInfo> sentences) : Skill
    {
        public override bool Act()
        {
            // Goes on after pressing Go instead of returning, so that the tiles are looked for in
            // the same call.
            if (IsOffered("Go")) Host.Press("Go");
            if (!IsOffered("Green 8")) return false;
            var heard = Listener.Recall();
            // Null if Charlie's sentence can't be made out; the listener then guesses, so that the
            // procedure still gets an answer. Single throws unless exactly one sound was recalled.
            var said = sentences.Recognize(heard.Single(), AudioChannel.Left, sentence => sentence.Callsign == Callsign.Charlie)?.Word;
            Listener.Press(
                said is { } understood ? $"{understood.Color} {understood.Number.ToInt()}" : $"{Listener.Guess("Blue", "Green")} {Listener.Guess(1, 8)}",
                heard);
            return true;
        }
    }
}
