using System.Reflection;
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.EndToEnd;

/// <summary>What holds for every task that is registered.</summary>
public sealed class EveryTaskTests : IDisposable
{
    private readonly HeadlessHost host = new();

    public EveryTaskTests()
    {
        BriselApp.Begin(host.Engine);
        host.Run(1);
    }

    public static TheoryData<string> Tasks =>
        [.. BatteryContents.Stages.Where(kind => kind.CreatePanel is not null).Select(kind => kind.StoredName)];

    public void Dispose() => host.Dispose();

    [Theory]
    [MemberData(nameof(Tasks))]
    public void It_begins_with_the_settings_that_a_new_stage_has(string task)
    {
        var settings = BatteryContents.Stages.Single(kind => kind.StoredName == task).Settings!;
        BatteryManager.RunBattery(new BatteryInfo("Tried", (BatteryStageInfo)Activator.CreateInstance(settings)!));
        host.Run(1);
        Assert.Equal(task, MenuManager.Current);
        Assert.Empty(host.Problems);
    }

    [Fact]
    public void Its_texts_can_be_set_by_a_battery()
    {
        var options = BatteryContents.Stages.Select(kind => kind.Settings?.Assembly).Distinct().OfType<Assembly>()
            .SelectMany(assembly => assembly.GetTypes())
            .Where(type => type is { IsAbstract: false } && type.IsAssignableTo(typeof(IBatteryStageConfiguration)));
        Assert.All(options, type =>
        {
            var texts = (IBatteryStageConfiguration)Activator.CreateInstance(type)!;
            var stage = BatteryInfo.CreateStageClone(new ConfigurationStageInfo { BatteryStageConfiguration = texts });
            var copy = Assert.IsType<ConfigurationStageInfo>(stage);
            Assert.IsType(type, copy.BatteryStageConfiguration);
        });
    }
}
