/*
 * Plays games of pipes with a PipePlayer as the listener and checks the result, the records and
 * the sounds against what that player did. The constructor makes the recordings that the game and
 * the player's vocabulary need, BeginWithSentences starts a run, and RecordsOf picks one kind of
 * event out of the mixed records. The Check methods serve the first test, which compares solving,
 * scores and sound levels. The last test runs old stages in a battery instead of a game.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli.SpatialRelease;
using Brisel.Testing;
using Brisel.Tests;
using MathNet.Numerics.LinearRegression;
using Quarl.Data;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Speech.Tests;

public sealed class PipesTests : SpeechTests<CRMPipes, PipesPanel>
{
    public PipesTests() => Sentences.Record();

    [Fact]
    public void A_game_finds_how_far_below_the_others_a_sentence_can_be_understood()
    {
        Administrator.LogIn();
        SettingsStore.SetSetting("SpatialReleaseLogging", true);
        // This player understands a sentence down to 8 dB below everything else, which puts the
        // expected threshold at 53 - 8 = 45 dB.
        var player = new PipePlayer(Sentences.Learn(ratio: -8));
        // They lose the first board, solve the second with their eyes, and listen to the end from then on.
        (player.Solves, player.IsConfused) = (() => player.Scores.Count < 2, () => player.Scores.Count == 0);
        Listener.Learn(player);
        BeginWithSentences<SpatialReleasePipesStimulus>();
        PlayToTheEnd();

        // Both maskers have 50 dB, so together they have 53.
        Assert.Equal(45, Result, 2.0);
        var trials = RecordsOf("Trial");
        // Numbers are recorded by names such as _3. Without the first character the answer reads
        // Blue 3, as the player noted it.
        Assert.Equal(Listener.Diary.Select(trial => trial.Answer), trials.Select(trial => $"{trial["ResponseColor"]} {$"{trial["ResponseNumber"]}"[1..]}"));
        Assert.Equal([false, .. Enumerable.Repeat(true, player.Scores.Count - 1)], RecordsOf("GridComplete").Select(end => (bool)end["GridSolved"]!));
        Assert.Equal(Outcome["Thresholds"]!.ToJsonString(), RecordsOf("AlgorithmComplete").Single()["Thresholds"]!.ToJsonString());
        CheckSolving(player.Turns);
        CheckScores(player.Scores);
        CheckSounds([.. trials.Select(trial => trial["TargetInfo"]!)]);
    }

    [Fact]
    public void Sentences_of_another_kind_beside_those_of_the_game_name_nothing()
    {
        Listener.Learn(new PipePlayer(Sentences.Learn(ratio: -8)) { Solves = () => false });
        BeginWithSentences<SpatialReleasePipesStimulus>(
            task => task.Choose<ConstantStimulusAlgorithm>("Algorithm"), AddBystander<SpatialReleaseStimulus>);
        // Waits until the next sentence can be asked for, so the thirtieth answer has been dealt
        // with when the battery is aborted.
        Listener.Play(() => Listener.Diary.Count == 30 && Host.Shows("Press Listen"));
        BatteryManager.AbortBattery();
        Host.Run(0.5);
        Assert.Equal(30, RecordsOf("Trial").Count(trial => (bool)trial["CorrectResponse"]!));
    }

    /// <summary>The board is played to its end, with sentences that no procedure has asked for.</summary>
    [Fact]
    public void A_threshold_stays_what_it_was_when_the_procedure_was_done()
    {
        Listener.Learn(new PipePlayer(Sentences.Learn(ratio: -8)) { Solves = () => false });
        BeginWithSentences<SpatialReleasePipesStimulus>(task => task.Choose<ConstantStimulusAlgorithm>("Algorithm"));
        PlayToTheEnd();
        var events = Trials.Select(record => $"{record!["EventType"]}").ToList();
        // Some trial must follow the end of the procedure. Without an AlgorithmComplete, IndexOf
        // gives -1 and the range throws, so the test cannot pass by accident.
        Assert.Contains("Trial", events[events.IndexOf("AlgorithmComplete")..]);
        Assert.Equal(RecordsOf("AlgorithmComplete").Single()["Thresholds"]!.ToJsonString(), Outcome["Thresholds"]!.ToJsonString());
    }

    [Theory]
    [InlineData(0)]
    [InlineData(5)]
    public void Whoever_stops_early_has_their_answers_and_no_threshold(int answers)
    {
        Listener.Learn(new PipePlayer(Sentences.Learn(ratio: -8)));
        BeginWithSentences<SpatialReleasePipesStimulus>();
        Listener.Play(() => Host.Shows("Listen") && Listener.Diary.Count == answers);
        Host.Press("Quit");
        Host.Run(0.5);
        Host.Press("Yes, quit");
        Host.Run(0.5);
        Assert.False(BatteryManager.IsRunning);
        Assert.Equal("LocalAssessment", $"{Outcome["StageType"]}");
        Assert.Equal(answers, RecordsOf("Trial").Count);
        // Tuples are compared through Equals, for which NaN equals NaN; with == this could not
        // hold.
        Assert.Equal((double.NaN, 4), (Result, (int)Outcome["AdditionalData"]!["StatusCode"]!));
    }

    [Fact]
    public void An_old_stage_that_begins_nothing_is_passed_over_and_says_where_the_game_is()
    {
        Assert.Contains("\"CRM Pipes\"", new PipesStageInfo().FindFault()!.Message);
        Assert.Contains("\"Duvuz Uded Pipes\"", new SpaceRaceStageInfo().FindFault()!.Message);

        StageKinds.Offer(StageKind.Of<PipesStageInfo>(), StageKind.Of<SpaceRaceStageInfo>());
        BatteryManager.RunBattery(new BatteryInfo("Old", "", [new PipesStageInfo(), new SpaceRaceStageInfo(), new InstructionsStageInfo("After", "")]));
        Host.RunUntil(() => Host.Shows("After"));
        BatteryManager.AbortBattery();
        // A stage that is passed over still leaves an entry, so the log holds three in the order
        // of the battery.
        Assert.Equal(["Skipped", "Skipped", "Stage"], TaskHost.Records("BatteryLog").Select(record => $"{record!["StageType"]}"));
    }

    /// <summary>
    /// Null records are dropped and the order is kept, which CheckScores needs to pair the
    /// beginning of each board with its end.
    /// </summary>
    private static List<JsonNode> RecordsOf(string type) => [.. Trials.OfType<JsonNode>().Where(record => $"{record["EventType"]}" == type)];

    /// <summary>The lost board took all presses that there were, the other only those that it needed.</summary>
    private static void CheckSolving(int turns)
    {
        var limits = RecordsOf("SolvePressed").Select(record => (int)record["MaxSolveInputs"]!).ToArray();
        var presses = RecordsOf("SolveInput").Select(record => (int)record["SolveCount"]!).ToArray();
        Assert.Equal((2, turns), (limits.Length, presses.Length));
        // The count starts at 0 again on the second board. With limits of 30 and 24 the numbers
        // run from 0 to 29, as the confused player uses up the first limit, and then from 0 to 19,
        // four presses short of the second.
        Assert.Equal([.. Enumerable.Range(0, limits[0]), .. Enumerable.Range(0, presses.Length - limits[0])], presses);
        Assert.Equal(limits[1] - 4, presses.Length - limits[0]);
    }

    /// <summary>Each board brings two points for each pipe of its route, less one for each sentence and one for each wrong answer.</summary>
    private static void CheckScores(IReadOnlyList<int> shown)
    {
        // Points carried over from solved boards. A lost board shows its points but passes none
        // on.
        var before = 0;
        foreach (var (board, (grid, end)) in RecordsOf("NewGrid").Zip(RecordsOf("GridComplete")).Index())
        {
            var trials = RecordsOf("Trial").Where(trial => (int)trial["Grid"]! == board + 1).ToArray();
            // A route of 20 pipes with 6 sentences, 2 of them answered wrong, brings 40 - 6 - 2 =
            // 32. The floor of 0 keeps a long board from costing points won earlier.
            var points = Math.Max(
                0, 2 * grid["Correct"]!.AsArray().Count(cell => (bool)cell!) - trials.Length - trials.Count(trial => !(bool)trial["CorrectResponse"]!));
            Assert.Equal(before + points, shown[board]);
            if ((bool)end["GridSolved"]!) before += points;
        }
    }

    /// <summary>What was heard is made of the sentences that the detailed log names, at the levels that it names.</summary>
    private void CheckSounds(IReadOnlyList<JsonNode> targets)
    {
        var lines = File.ReadAllLines(Directory.GetFiles(Path.Combine(Folders.Data, "Logs"), "LogPipesTask_Tried_*.json").Single())
            .Select(line => JsonNode.Parse(line)!).ToArray();
        Assert.Equal(["START NEW TASK", "START TASK DATE", "START NEW GRID", "STIMULUS", "LISTEN PRESSED", "RESPONSE"], lines[..6].Select(line => $"{line["Label"]}"));
        Assert.Equal(["GRID COMPLETION", "FINISHED ROUND DATE", "CURRENT GRID", "FINISHED RUN DATE"], lines[^4..].Select(line => $"{line["Label"]}"));
        var responses = lines.Index().Where(line => $"{line.Item["Label"]}" == "RESPONSE").Select(line => line.Index).ToArray();
        Assert.Equal(Listener.Diary.Count, responses.Length);
        foreach (var (trial, response) in responses.Index())
        {
            // The sentences stand in the STIMULUS line, two before RESPONSE, since LISTEN PRESSED
            // lies between them.
            JsonNode[] said = [.. new[] { "TargetTrackInfo", "MaskerATrackInfo", "MaskerBTrackInfo" }.Select(track => lines[response - 2][track]!)];
            Assert.Equal($"{targets[trial]["color"]} {targets[trial]["number"]}", $"{said[0]["color"]} {said[0]["number"]}");
            var heard = Listener.Diary[trial].Sound!.Stereo.Where((_, index) => index % 2 == 0).Select(sample => (double)sample).ToArray();
            var clips = said.Select(Sentences.Recall).ToArray();
            // Finds the three gains with which the sum of the clips comes closest to what was
            // heard, with one equation for each sample. The clips must begin where the sound
            // begins, which is why Recall cuts off the silence before them, and must be at least
            // as long as it.
            var gains = MultipleRegression.QR([.. heard.Select((_, sample) => clips.Select(clip => (double)clip[sample]).ToArray())], heard);
            // A target at 45 dB and a masker at 50 differ by -5 dB, which is a ratio of gains of
            // about 0.56.
            Assert.Equal((double)said[0]["level"]! - (double)said[1]["level"]!, 20 * Math.Log10(gains[0] / gains[1]), 0.1);
            Assert.Equal((double)said[0]["level"]! - (double)said[2]["level"]!, 20 * Math.Log10(gains[0] / gains[2]), 0.1);
        }
    }
}
