using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>Runs a list of stages.</summary>
public sealed class StandardBatteryStageRunner(IEnumerable<BatteryStageInfo> stages, GlobalRuntimeContext scriptContext)
    : BaseBatteryStageRunner(scriptContext)
{
    private readonly Queue<BatteryStageInfo> left = new(stages);

    protected override Task<BatteryStageInfo?> AdvanceToNextStage() => Task.FromResult(left.TryDequeue(out var stage) ? stage : null);
}
