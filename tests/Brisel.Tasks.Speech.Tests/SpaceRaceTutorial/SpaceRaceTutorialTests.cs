/*
 * Runs the tutorial in a headless host and plays the part of the person who reads, listens and
 * presses tiles. A test begins the stage with its own texts, and Answer then goes through one
 * round, from Listen to a tile. It returns the samples heard just before the tile, so that two
 * rounds can be compared. Time passes only when the host is run, which is why presses are followed
 * by short runs.
 */
using Brisel.Shell;
using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Speech.Tests;

public sealed class SpaceRaceTutorialTests : IDisposable
{
    private readonly TaskHost task = new(StageKind.Of<SpaceRaceTutorialStageInfo, SpaceRaceTutorialPanel>());

    public SpaceRaceTutorialTests() => Sentences.Record();

    private HeadlessHost Host => task.Host;

    public void Dispose() => task.Dispose();

    [Fact]
    public void The_player_tries_the_game_before_the_last_word()
    {
        task.Begin(new SpaceRaceTutorialStageInfo { DialogueTexts = [new() { DialogueText = "Hello!" }, new() { DialogueText = "Try it." }, new() { DialogueText = "Well done!" }] });
        foreach (var text in new[] { "Hello!", "Try it." })
        {
            Assert.True(Host.Shows(text));
            Host.Press("Next");
            Host.Run(0.2);
        }
        // Blue 1 is a wrong answer and brings a request to listen again, while Green 7 and then
        // Red 6 lead on to the last text.
        Answer("Blue 1");
        Assert.True(Host.Shows("hear it again"));
        var first = Answer("Green 7");
        var second = Answer("Red 6");
        Assert.NotEqual(first, second);
        Assert.True(Host.Shows("Well done!"));
        Assert.False(Host.Shows("Quit"));
        Host.Press("Next");
        Host.Run(1);
        Assert.False(BatteryManager.IsRunning);
    }

    [Theory]
    [InlineData("Red 6", "Press Listen, Charlie.")]
    [InlineData("Blue 1", "hear it again")]
    public void Who_was_interrupted_is_asked_to_listen_again(string answer, string request)
    {
        task.Begin(new SpaceRaceTutorialStageInfo { DialogueTexts = [new() { DialogueText = "Well done!" }] });
        // For Red 6 the first round is passed with Green 7, so that the interruption falls into
        // the second; Blue 1 fails the first round instead.
        Answer(answer == "Red 6" ? "Green 7" : answer);
        Assert.True(Host.Shows(request));
        Host.Press("Listen");
        Host.Run(0.5);
        // Listening takes the request away, so declining to quit has to bring it back together
        // with the button.
        Assert.False(Host.Shows(request));
        Host.Press("Quit");
        Host.Press("No, go on");
        Host.Run(0.5);
        Assert.True(Host.Shows(request) && Host.Shows("Listen"));
    }

    [Fact]
    public void Without_texts_it_ends_at_once()
    {
        task.Begin(new SpaceRaceTutorialStageInfo());
        Host.Run(1);
        Assert.False(BatteryManager.IsRunning);
    }

    /// <returns>What was heard.</returns>
    private float[] Answer(string tile)
    {
        Host.Press("Listen");
        Host.RunUntil(() => Host.Shows("Press the number"));
        // Taken before the tile is pressed, so that it holds the end of the sentence and no sound
        // that the answer may cause.
        var heard = Host.PlayedWithin(0.15);
        Assert.Contains(heard, sample => sample != 0);
        Host.Press(tile);
        Host.Run(0.3);
        return heard;
    }
}
