using Brisel.Shell;
using Brisel.Testing;
using Quarl.Data;

namespace Brisel.Tasks.Sections.Tests;

public sealed class RUDirHubTests : IDisposable
{
    private readonly TaskHost task = new(
        StageKind.Of<RUDirHubTaskStageInfo, RUDirHubTaskModePanel>(),
        StageKind.Of<RUDirFlankerTaskStageInfo, RUDirFlankerTaskModePanel>());

    public void Dispose() => task.Dispose();

    [Fact]
    public void Whoever_ends_or_quits_a_task_comes_back_to_the_islands()
    {
        task.Begin(new RUDirHubTaskStageInfo(), new InstructionsStageInfo("After the hub", ""));
        Choose("Flanker");
        RUDirFlankerParticipant participant = new(task.Host);
        participant.Play();
        Assert.Equal([16, 16], participant.Diary.GroupBy(trial => trial.Page).Select(section => section.Count()));

        Choose("Flanker");
        task.Host.Press("Let's Go!");
        task.Host.Press("Quit");
        task.Host.Run(0.2);
        task.Host.Press("Stop");
        task.Host.Run(0.5);

        Choose("Done");
        Assert.True(task.Host.Shows("After the hub"));
        BatteryManager.AbortBattery();
        Assert.Equal([16, 16], TaskHost.Records("BatteryLog").Select(summary => (int)summary!["TotalTrials"]!));
        Assert.Empty(task.Host.Problems);
    }

    [Fact]
    public void On_a_locked_device_only_done_leads_on()
    {
        PlayerData.GlobalData.IsLocked = true;
        task.Begin(new RUDirHubTaskStageInfo());
        Assert.False(task.Host.Shows("Quit"));
        Choose("Done");
        Assert.False(BatteryManager.IsRunning);
    }

    [Fact]
    public void A_task_that_cannot_be_opened_leads_back_to_the_islands()
    {
        task.Host.Scenes.Register("RUDirFlankerTask", _ => throw new InvalidOperationException("It is broken."));
        task.Begin(new RUDirHubTaskStageInfo());
        Choose("Flanker");
        task.Host.Press("Ok");
        task.Host.Run(0.5);
        Choose("Done");
        Assert.False(BatteryManager.IsRunning);
    }

    private void Choose(string island)
    {
        task.Host.Run(0.5);
        task.Host.Press(island);
        task.Host.Run(0.5);
    }
}
