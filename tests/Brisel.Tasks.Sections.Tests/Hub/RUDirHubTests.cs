/*
 * Walks through the hub, from which tasks are opened as islands, and back again. Choose presses an
 * island and Leave ends the hub; between them the tests finish a task, quit it, or find it broken.
 * The battery log and the running state of the battery then tell how the stages ended.
 */
using Brisel.Shell;
using Brisel.Testing;
using Quarl.Data;

namespace Brisel.Tasks.Sections.Tests;

public sealed class RUDirHubTests : IDisposable
{
    private readonly TaskHost task = new(
        StageKind.Of<RUDirHubTaskStageInfo, RUDirHubPanel>(),
        StageKind.Of<RUDirFlankerTaskStageInfo, RUDirFlankerPanel>());

    public void Dispose() => task.Dispose();

    [Fact]
    public void Whoever_ends_or_quits_a_task_comes_back_to_the_islands()
    {
        // The second stage shows that leaving the hub leads on to what follows it.
        task.Begin(new RUDirHubTaskStageInfo(), new InstructionsStageInfo("After the hub", ""));
        Choose("Flanker");
        RUDirFlankerParticipant participant = new(task.Host);
        participant.Play();
        // Trials are grouped by the page they came after, which gives the two sections.
        Assert.Equal([16, 16], participant.Diary.GroupBy(trial => trial.Page).Select(section => section.Count()));

        Choose("Flanker");
        task.Host.Press("Let's Go!");
        task.Host.Press("Quit");
        task.Host.Run(0.2);
        task.Host.Press("Yes, quit");
        task.Host.Run(0.5);

        Leave();
        Assert.True(task.Host.Shows("After the hub"));
        BatteryManager.AbortBattery();
        // The finished visit left two summaries, the quit one just an interrupted stage. The hub
        // ended in the ordinary way, and the instructions were cut off by the abort. Records
        // without trials show their stage name instead, and TrimEnd drops the gap where nothing
        // was interrupted.
        Assert.Equal(
            ["Flanker 16", "Flanker 16", "Stage RUDir Flanker Task true", "Stage RUDir Hub Task", "Stage Instructions true"],
            TaskHost.Records("BatteryLog").Select(record =>
                $"{record!["StageType"]} {record["TotalTrials"] ?? record["StageName"]} {record["IsInterrupted"]}".TrimEnd()));
        Assert.Empty(task.Host.Problems);
    }

    /// <summary>"Continue" and "Done" lie where the answers were.</summary>
    [Fact]
    public void Whoever_presses_on_after_the_last_trial_stays_on_the_page_that_follows()
    {
        task.Begin(new RUDirHubTaskStageInfo());
        Choose("Flanker");
        task.Host.Press("Let's Go!");
        RUDirFlankerParticipant participant = new(task.Host);
        // Stops right after the last trial of the first section, so that the next presses meet the
        // page that follows.
        participant.PlayUntil(() => participant.Diary.Count == 16);
        AssertStays("Continue");
        participant.Play();
        AssertStays("Done");
        Leave();
        Assert.False(BatteryManager.IsRunning);

        void AssertStays(string button)
        {
            task.Host.RunUntil(() => task.Host.Shows(button));
            var corners = task.Host.Find(button).WorldCorners();
            // Five presses over 3.5 seconds, as from somebody who still answers. The button has to
            // be there after all of them.
            for (var i = 0; i < 5; i++)
            {
                task.Host.PressAt((corners[0] + corners[2]) / 2);
                task.Host.Run(0.7);
            }
            Assert.True(task.Host.Shows(button));
        }
    }

    [Fact]
    public void On_a_locked_device_only_done_leads_on()
    {
        PlayerData.GlobalData.IsLocked = true;
        task.Begin(new RUDirHubTaskStageInfo());
        Assert.False(task.Host.Shows("Quit"));
        Choose("Done");
        // Turns down the question that "Done" asks, so the battery must still run.
        Choose("Go on");
        Assert.True(BatteryManager.IsRunning);
        Leave();
        Assert.False(BatteryManager.IsRunning);
        Assert.All(TaskHost.Records("BatteryLog"), record => Assert.Null(record!["Interruptions"]));
    }

    [Fact]
    public void A_task_that_cannot_be_opened_leads_back_to_the_islands()
    {
        // Takes the place of the task's scene and fails as soon as it is opened. The message has
        // to be closed with "Ok" before the islands can be used.
        task.Host.Scenes.Register("RUDirFlankerTask", _ => throw new InvalidOperationException("It is broken."));
        task.Begin(new RUDirHubTaskStageInfo());
        Choose("Flanker");
        task.Host.Press("Ok");
        task.Host.Run(0.5);
        Leave();
        Assert.False(BatteryManager.IsRunning);
    }

    /// <summary>
    /// "Done" only asks; "Stop" confirms it.
    /// </summary>
    private void Leave()
    {
        Choose("Done");
        Choose("Stop");
    }

    private void Choose(string island)
    {
        // Half a second before and after the press gives the pages time to change, so callers can
        // go on at once.
        task.Host.Run(0.5);
        task.Host.Press(island);
        task.Host.Run(0.5);
    }
}
