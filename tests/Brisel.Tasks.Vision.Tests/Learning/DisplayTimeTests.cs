/*
 * Plays a whole battery in the engine's real loop on virtual time and measures how long each patch
 * stays on the display. The platform reports each picture with its time, and the test notes when
 * the target appears and disappears. After the run it compares those spans, and the times in the
 * log, with the nearest whole number of refreshes.
 */
using Brisel.Shell;
using Brisel.Tests;
using Quarl.Host;
using Quarl.Host.Platform;
using Quarl.IO;
using Quarl.Parameters;

namespace Brisel.Tasks.Vision.Tests;

public sealed class DisplayTimeTests
{
    /// <summary>
    /// The real loop in front of a display, where a patch takes far longer to draw than the blank before it, and each picture as long as it
    /// likes.
    /// </summary>
    [Theory]
    [InlineData(60, 48)]
    [InlineData(60, 128)]
    [InlineData(75, 48)]
    [InlineData(75, 128)]
    [InlineData(144, 48)]
    [InlineData(144, 128)]
    public void A_patch_is_seen_for_the_nearest_number_of_refreshes(int rate, int milliseconds)
    {
        const int trials = 30;
        var folder = Directory.CreateTempSubdirectory("brisel-").FullName;
        var time = new VirtualTime(new(2026, 1, 5, 9, 0, 0, TimeSpan.Zero));
        var random = new Random(1);
        using var platform = new MemoryPlatform(time) { RefreshRate = rate };
        using var engine = new Engine(platform, new() { Time = time, DataFolder = folder, Seed = 1 });
        ShellScreens.Register(engine.Scenes, [], [], []);
        StageKinds.Offer(StageKind.Of<LocalPLAssessmentStageInfo, PLPanel>());
        StageKinds.RegisterWindows(engine.Scenes, StageKind.Of<LocalPLAssessmentStageInfo, PLPanel>());
        bool IsShown() => engine.Scenes.GetAll<Gabor>().Any(gabor => gabor is { Running: true, Shown: not null, Node.Name: "Target" });
        // A picture with the patch takes 0.4 to 0.9 of a refresh and one without it less than 0.3,
        // so none is late, but the delay differs between the two.
        platform.DrawingTime = () => (IsShown() ? 0.4 + 0.5 * random.NextDouble() : 0.3 * random.NextDouble()) / rate;
        // The first entry gives the first picture something to be compared with.
        List<(bool Shown, double Time)> seen = [(false, 0)];
        platform.Shown += at =>
        {
            if (seen[^1].Shown != IsShown()) seen.Add((IsShown(), at));
        };

        var assessment = new PLAssessmentInfo { Name = "Try" };
        assessment.BuildPartialPropertyGroup();
        assessment.Choose<ABTask>("PLTaskConfiguration", ab =>
        {
            (ab.AuditoryFeedbackType, ab.VisualFeedbackType) = (AuditoryFeedbackType.None, VisualFeedbackType.None);
            ab.Choose<FixedPresentationAlgorithm>("Algorithm", algorithm => algorithm.Trials = trials);
            ab.Choose<FixedPresentationDuration>("PresentationDuration", duration => duration.Value = milliseconds);
            ab.Choose<FixedResponseWindowDuration>("ResponseWindowDuration", duration => duration.Value = 100);
        });
        List<double> logged = [];
        LogManager.RegisterLogMonitor((_, record) => logged.Add((double)record["HiddenTime"]! - (double)record["PresentationTime"]!));
        BatteryManager.RunBattery(new BatteryInfo("Tried", new LocalPLAssessmentStageInfo(assessment)), _ => engine.Quit());
        engine.Run();
        // Writing has to end before the folder is deleted.
        DiskWork.Finish();
        Directory.Delete(folder, recursive: true);

        // 48 ms at 60 Hz are 2.88 refreshes, so 3, and the log should say 50 ms. 128 ms at 144 Hz
        // are 18.4, so 18.
        var refreshes = (int)Math.Round(milliseconds * rate / 1000.0);
        // Pairs each change with the next one; a pair that begins with the patch shown spans its
        // time on the display.
        var lasted = seen.Zip(seen.Skip(1)).Where(change => change.First.Shown).Select(change => change.Second.Time - change.First.Time);
        Assert.Equal(Enumerable.Repeat(refreshes, trials), lasted.Select(duration => (int)Math.Round(duration * rate)));
        Assert.All(logged, duration => Assert.Equal(refreshes * 1000.0 / rate, duration, 0.01));
        Assert.Equal(trials, logged.Count);
    }
}
