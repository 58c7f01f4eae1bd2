using Quarl.Host;
using Quarl.Scripting;

namespace Brisel.Shell.Tests;

public sealed class BatteryTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly List<string> diary = [];

    private sealed class BreakPanel(List<string> diary) : StagePanel<BreakStageInfo>
    {
        public override void FocusAcquired()
        {
        }

        public override void FocusLost()
        {
        }

        public override void BeginTask(BreakStageInfo stageInfo, GlobalRuntimeContext scriptContext) => diary.Add(stageInfo.BreakText);
    }

    public BatteryTests()
    {
        StageKinds.Offer(typeof(BreakStageInfo));
        host.Scenes.Register("Break", root => root.Add(new BreakPanel(diary)));
    }

    public void Dispose() => host.Dispose();

    [Fact]
    public void Stages_follow_one_another_as_the_participant_finishes_them()
    {
        var battery = new BatteryInfo("Rest", "", [new BreakStageInfo { BreakText = "One" }, new BreakStageInfo { BreakText = "Two" }]);
        _ = BatteryManager.RunBattery(battery);
        host.Run(0.1);
        Assert.Equal(["One"], diary);
        BatteryManager.AdvanceBatteryStage();
        BatteryManager.AdvanceBatteryStage();
        host.Run(0.1);
        Assert.Equal(["One", "Two"], diary);
        Assert.True(BatteryManager.IsRunning);
        BatteryManager.AdvanceBatteryStage();
        host.Run(0.1);
        Assert.False(BatteryManager.IsRunning);
    }
}
