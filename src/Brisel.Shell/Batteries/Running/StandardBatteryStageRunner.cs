using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>Runs a list of stages.</summary>
/// <param name="before">How many of them come before the battery's own.</param>
public sealed class StandardBatteryStageRunner(IEnumerable<BatteryStageInfo> stages, GlobalRuntimeContext scriptContext, int before = 0)
    : BaseBatteryStageRunner(scriptContext, before)
{
    private readonly Queue<BatteryStageInfo> left = new(stages);

    protected override Task<BatteryStageInfo?> AdvanceToNextStage() => Task.FromResult(left.TryDequeue(out var stage) ? stage : null);
}
