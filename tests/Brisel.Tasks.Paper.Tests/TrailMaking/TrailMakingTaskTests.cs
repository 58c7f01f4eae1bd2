using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Paper.Tests;

public sealed class TrailMakingTaskTests : IDisposable
{
    private const string Events = "TrailMakingTaskEvents";

    private TaskHost task = NewHost(1280, 800);

    private HeadlessHost Host => task.Host;

    public void Dispose() => task.Dispose();

    /// <summary>A hand draws, errs twice, is helped, and is asked in between whether to stop.</summary>
    [Theory]
    [InlineData("Part A")]
    [InlineData("Part B")]
    public void Its_log_and_its_replay_tell_what_the_hand_did_at_any_window_size(string grid)
    {
        JsonNode? circles = null;
        foreach (var (width, height) in ((int, int)[])[(1280, 800), (1920, 1080)])
        {
            task.Dispose();
            task = NewHost(width, height);
            task.Begin(new TrailMakingTaskStageInfo { GridType = grid });
            var hand = new TrailMakingParticipant(Host);
            hand.Touch(0);
            var begun = Time.Now;
            hand.DrawTo(Enumerable.Range(1, 4));
            hand.Err(4);
            hand.Touch(4);
            hand.DrawTo(Enumerable.Range(5, 5));
            hand.Lift();

            Host.Press("Quit");
            Assert.False(Host.Shows(grid) && Host.Find("Room").Get<Group>()!.Opacity > 0);
            Host.Run(100);
            Host.Press("Go on");
            Host.Run(0.5);

            hand.Touch(9);
            hand.DrawTo(Enumerable.Range(10, 10));
            hand.Err(19);
            hand.Touch(19);
            hand.DrawTo(Enumerable.Range(20, 5));
            var seconds = Time.Now - begun;
            hand.Lift();
            Assert.True(Host.Shows("Complete"));
            Host.Press("Continue");
            Host.RunUntil(() => !BatteryManager.IsRunning);

            var events = TaskHost.Records(Events);
            Assert.Equal(hand.Diary, events.Where(record => (string?)record!["Event"] == "EnterCircle").Select(record => (string?)record!["label"]));
            var summary = TaskHost.Records("BatteryLog")[0]!["FinalSummary"]!;
            Assert.Equal((25, 2, 2), ((int)summary["CorrectCount"]!, (int)summary["ErrorCount"]!, (int)summary["HelpCount"]!));
            Assert.Equal(seconds, (double)summary["DrawSpeedTime"]!, tolerance: 0.9);
            Assert.True(JsonNode.DeepEquals(circles ??= events[0]!["CircleInfo"]!["Circles"]!.DeepClone(), events[0]!["CircleInfo"]!["Circles"]));

            TrailMakingReplay.Register(Host.Scenes).Open(Directory.GetFiles(Folders.Data, $"*{Events}*.json", SearchOption.AllDirectories).Single());
            Host.Run(seconds + 5);
            Assert.True(Host.Shows("25 of 25 circles\nErrors: 2\nHelps: 2"), string.Join(" | ", Host.Texts()));
            Assert.Empty(Host.Problems);
            if (Environment.GetEnvironmentVariable("PICS") is { } folder) Host.SavePicture($"{folder}/replay-{grid}-{width}.png");
        }
    }

    private static TaskHost NewHost(int width, int height) => new TaskHost(width, height).Register(
        StageKind.Of<TrailMakingTaskStageInfo, TrailMakingTaskEngine>(),
        StageKind.Of<TrailMakingDemonstrationStageInfo, TrailMakingDemonstrationPanel>());
}
