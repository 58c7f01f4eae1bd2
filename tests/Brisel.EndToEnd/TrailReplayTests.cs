/*
 * Draws the sample trail on a new device, opens its log through the file pages and lets it be
 * replayed there. The 8 circles are number 0, which is touched first, and 1 to 7, to which the
 * hand draws.
 */
using Brisel.Shell;
using Brisel.Tasks.Paper;
using Brisel.Tasks.Paper.Tests;
using Quarl.Host;

namespace Brisel.EndToEnd;

public sealed class TrailReplayTests
{
    /// <summary>Whoever wonders how somebody got lost can watch it.</summary>
    [Fact]
    public void A_trail_can_be_watched_again_where_its_log_lies()
    {
        using var device = new NewDevice(1280, 800);
        var host = device.Host;
        BatteryManager.RunBattery(new BatteryInfo("Tried", new TrailMakingTaskStageInfo { GridType = "Part A - SAMPLE" }));
        host.Run(1);
        var hand = new TrailMakingParticipant(host);
        hand.Touch(0);
        hand.DrawTo(Enumerable.Range(1, 7));
        hand.Lift();
        device.Press("Continue");
        host.Run(1);

        var log = Directory.GetFiles(Folders.Data, "*TrailMakingTaskEvents*.json", SearchOption.AllDirectories).Single();
        device.Press("Unlock", "Files", "Logs", "Converted", "Default", Path.GetFileName(log), "Replay");
        host.Run(15);
        Assert.True(host.Shows("8 of 8 circles"));
        device.Press("← Back");
        Assert.True(host.Shows($"({Path.GetFileName(log)})"));
        // Single fails if there is a second log, so this also proves that watching a trail doesn't
        // record another one.
        Assert.Equal(log, Directory.GetFiles(Folders.Data, "*TrailMakingTaskEvents*.json", SearchOption.AllDirectories).Single());
        Assert.Empty(host.Problems);
    }
}
