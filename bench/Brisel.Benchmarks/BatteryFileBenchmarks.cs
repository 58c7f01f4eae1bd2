using BenchmarkDotNet.Attributes;
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Benchmarks;

/// <summary>
/// The app reads all batteries while it starts, and should be there at once with a thousand of them. Building their stages as
/// well costs several times as much, so that waits until somebody asks for a battery.
/// </summary>
[MemoryDiagnoser]
public class BatteryFileBenchmarks
{
    private HeadlessHost host = null!;

    [GlobalSetup]
    public void WriteBatteries()
    {
        host = new();
        StageKinds.Offer(StageKind.Of<InstructionsStageInfo>(), StageKind.Of<SurveyStageInfo>(), StageKind.Of<BreakStageInfo>());
        var stages = Enumerable.Range(0, 8).SelectMany<int, BatteryStageInfo>(part =>
        [
            new InstructionsStageInfo($"Part {part}", "Press the button that belongs to the sound."),
            new SurveyStageInfo(),
            new BreakStageInfo(),
        ]);
        var battery = new BatteryInfo("Battery 0", "Sounds and questions.", stages);
        for (var number = 0; number < 1000; number++) BatterySerialization.AddBattery(battery.Clone($"Battery {number}"), replace: false);
    }

    [GlobalCleanup]
    public void Close() => host.Dispose();

    [Benchmark(Baseline = true)]
    public void Read() => BatterySerialization.DeserializeAll();

    [Benchmark]
    public void Read_and_build()
    {
        BatterySerialization.DeserializeAll();
        foreach (var name in BatterySerialization.GetBatteryNames()) BatterySerialization.GetBattery(name);
    }
}
