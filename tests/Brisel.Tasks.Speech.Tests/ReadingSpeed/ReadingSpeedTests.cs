/*
 * Runs the reading stage with scripted presses of Next and checks the word count, the speed and
 * the logged events. Each test has a TaskHost of its own, begins one story on it, and reads the
 * records once the battery is over.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Speech.Tests;

public sealed class ReadingSpeedTests : IDisposable
{
    private readonly TaskHost task = new(StageKind.Of<ReadingSpeedStageInfo, ReadingSpeedPanel>());

    private HeadlessHost Host => task.Host;

    private static JsonNode Outcome => TaskHost.Records("BatteryLog").Single()!;

    public void Dispose() => task.Dispose();

    /// <summary>Whoever reads fast presses again as soon as the button can be pressed, at a steady beat.</summary>
    [Theory]
    [InlineData(180)]
    [InlineData(400)]
    [InlineData(550)]
    public void A_run_finds_how_fast_somebody_reads(double wordsPerMinute)
    {
        // Line breaks, tabs and doubled spaces part words as one space does. Six words, 894
        // numbers and the mice make 901, so there are 300 groups of three and a last one of a
        // single word.
        task.Begin(new ReadingSpeedStageInfo { Story = $"Once upon a time\r\nthere \t were {string.Join(' ', Enumerable.Range(0, 894))} mice" });
        var beat = 3 / wordsPerMinute * 60;
        // Each press is planned from the one before and not from the present moment, so time that
        // passes in the host does not add up and slow the beat, which is 1 second at 180 words per
        // minute.
        for (var next = Host.Engine.Clock.Real + beat; BatteryManager.IsRunning; next += beat) Host.PressAfter(next - Host.Engine.Clock.Real, "Next");

        Assert.Equal("901", $"{Outcome["WordCount"]}");
        Assert.Equal(wordsPerMinute, (double)Outcome["WordsPerMinute"]!, 5.0);
        var events = TaskHost.Records("ReadingSpeedTaskEvents");
        Assert.Equal(["Once upon a", "time there were", "0 1 2"], events.Skip(1).Take(3).Select(group => $"{group!["Words"]}"));
        Assert.Equal(["Start", .. Enumerable.Repeat("Trial", 301), "End"], events.Select(record => $"{record!["Event"]}"));
        Assert.Equal("mice", $"{events[^2]!["Words"]}");
    }

    [Fact]
    public void Whoever_stops_early_has_read_what_was_shown()
    {
        task.Begin(new ReadingSpeedStageInfo { Story = "one two three four five six seven eight nine", Delay = 2000 });
        Host.Press("Next");
        Host.Run(2);
        Assert.True(Host.Shows("one two three"));
        Host.Press("Next");
        Host.Run(3.5);
        Host.Press("Quit");
        // The minute before the question is answered must not count: nine words in more than 60
        // seconds would give fewer than 9 per minute, not about 60.
        Host.Run(60);
        Host.Press("Yes, quit");
        Host.Run(0.5);
        Assert.Equal("9", $"{Outcome["WordCount"]}");
        Assert.Equal(60, (double)Outcome["WordsPerMinute"]!, 3.0);
    }

    [Fact]
    public void A_story_without_words_is_over_at_once()
    {
        task.Begin(new ReadingSpeedStageInfo { Story = " \n " });
        Host.Run(1);
        Assert.False(BatteryManager.IsRunning);
        Assert.Equal("0 0", $"{Outcome["WordCount"]} {Outcome["WordsPerMinute"]}");
    }
}
