/*
 * Plays races on a simulated host, some with a PipePlayer and some with presses scripted in the
 * test. The constructor records the sentences before the player learns them and hands the player
 * to the listener, who answers through PlayToTheEnd or Listener.Play; the other tests drive the
 * host themselves. What happened is then read from the records and from what the screen shows.
 */
using System.Text.Json.Nodes;
using Brisel.Stimuli.SpatialRelease;
using Quarl.Host;

namespace Brisel.Tasks.Speech.Tests;

public sealed class SpaceRaceTests : SpeechTests<SpaceRacePipes, SpaceRacePanel>
{
    private readonly PipePlayer player;

    public SpaceRaceTests()
    {
        Sentences.Record();
        player = new(Sentences.Learn(ratio: -8));
        Listener.Learn(player);
    }

    /// <param name="inStep">Whether a pipe breaks after each answer, or now and then.</param>
    [Theory]
    [InlineData(false, true)]
    [InlineData(true, true)]
    [InlineData(true, false)]
    public void Races_find_how_far_below_the_others_a_sentence_can_be_understood(bool pipesBreak, bool inStep)
    {
        // They lose the first race, in which they repair nothing.
        var races = new List<bool>();
        (player.IsConfused, player.Repairs) = (() => races.Count == 0, () => races.Count > 0);
        // Follows the races while they run. The player's two conditions read the list anew each
        // time, so its first entry ends the confusion and starts the repairs.
        Shell.LogManager.RegisterLogMonitor((_, record) =>
        {
            if ($"{record["EventType"]}" == "GridComplete") races.Add((bool)record["GridSolved"]!);
        });
        // The Listen button goes with inStep, so the last case is played without it.
        BeginWithSentences<SpatialReleasePipesStimulus>(task =>
            (task.EnableDistractors, task.EnableDistractionSynchronization, task.EnableListenButton) = (pipesBreak, inStep, inStep));
        PlayToTheEnd();

        Assert.Equal(45, Result, 2.0);
        Assert.True(races.Count >= 3);
        Assert.Equal([false, .. Enumerable.Repeat(true, races.Count - 1)], races);
        JsonNode[] records = [.. Trials.OfType<JsonNode>()];
        var trials = records.Where(record => $"{record["EventType"]}" == "Trial").ToArray();
        Assert.Equal(Listener.Diary.Select(trial => trial.Answer), trials.Select(trial => $"{trial["ResponseColor"]} {$"{trial["ResponseNumber"]}"[1..]}"));
        // The records end with a board that was begun and not completed.
        Assert.Equal("NewGrid", $"{records[^1]["EventType"]}");
        Assert.Equal("CRMPipes", $"{Headers["TaskType"]}");
    }

    [Fact]
    public void A_wrong_answer_shows_at_its_tile()
    {
        BeginWithSentences<SpatialReleasePipesStimulus>();
        Host.Press("Listen");
        // The tile has to take presses first, or the next one would give no answer.
        Host.RunUntil(() => Host.Find("Green 8").Get<Button>()!.Interactable);
        Host.Press("Green 8");
        Host.StepFrame();
        // If there is no mark, the right side is null and the comparison fails instead of
        // throwing.
        Assert.Equal(Host.Find("Green 8").WorldPosition, Host.Scenes.Find("Wrong")?.WorldPosition);
        Host.Run(1.5);
        Assert.Null(Host.Scenes.Find("Wrong"));
    }

    [Fact]
    public void Who_neither_answers_nor_repairs_anything_loses()
    {
        BeginWithSentences<SpatialReleasePipesStimulus>(task =>
            (task.EnableDistractors, task.EnableListenButton, task.NumberOfRaces) = (true, false, 1));
        Host.RunUntil(() => Host.Shows("The wrench helps"), 60);
        Host.Press("Next");
        Host.RunUntil(() => Host.Shows("Tiger and Baron were faster"), 1200);
        Host.Press("Next");
        Host.Run(1);
        Assert.False((bool)Trials.Single(record => $"{record!["EventType"]}" == "GridComplete")!["GridSolved"]!);
    }

    /// <summary>The chief explains the tools to whoever takes the wrong one, and nobody has to read that first.</summary>
    [Fact]
    public void While_a_pipe_is_broken_the_seconds_for_an_answer_fade_and_its_tool_helps_at_once()
    {
        BeginWithSentences<SpatialReleasePipesStimulus>(task => task.EnableDistractors = true);
        Host.Press("Listen");
        Host.RunUntil(() => Host.Shows("seconds"));
        Host.Press("Blue 3");
        Host.Run(1);
        Assert.Equal(0.45f, Host.Find("Meter").Get<Group>()!.Opacity);
        // Either fault may come up, so the keys are chosen by what is shown: E, the extinguisher,
        // for a fire, otherwise W, the wrench.
        var (right, wrong) = Host.Shows("A pipe burns!") ? (Key.E, Key.W) : (Key.W, Key.E);
        Host.PressKey(wrong);
        Host.Run(1);
        Assert.True(Host.Shows("The wrench helps"));
        // The advice is still open and unread here, and the right tool has to work all the same.
        Host.PressKey(right);
        Host.Run(3);
        Assert.True(Host.Shows("until the boost"));
        Assert.False(Host.Shows("Next"));
        // The meter is back at full opacity once the pipe is repaired.
        Assert.Equal(1, Host.Find("Meter").Get<Group>()!.Opacity);
    }

    [Fact]
    public void A_single_race_is_over_when_the_others_arrive()
    {
        BeginWithSentences<SpatialReleasePipesStimulus>(task => task.NumberOfRaces = 1);
        // Plays until the pipes may be turned and then leaves the board alone, so the others
        // arrive before the route is finished.
        Listener.Play(() => Host.Shows("turns left"));
        Host.Run(25);
        Assert.True(Host.Shows("Tiger and Baron were faster"));
        Assert.False(Host.Shows("Quit"));
        Host.Press("Next");
        Host.Run(1);
        Assert.False(Shell.BatteryManager.IsRunning);
        Assert.False((bool)Trials.Single(record => $"{record!["EventType"]}" == "GridComplete")!["GridSolved"]!);
        // So soon no search is done.
        Assert.InRange(Result, 40, 60);
        Assert.EndsWith("the result is unfinished.", $"{Outcome["AdditionalData"]!["Status"]}");
    }
}
