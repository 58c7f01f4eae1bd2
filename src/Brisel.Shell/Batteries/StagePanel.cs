using Quarl.Parameters;
using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>
/// The panel of a window in which a stage is played. It calls <see cref="BatteryManager.AdvanceBatteryStage"/> when the
/// participant is done, and <see cref="BatteryManager.AbortBattery"/> when they quit.
/// </summary>
public abstract class StagePanel : ModePanel
{
    /// <summary>Called once the panel has the focus.</summary>
    /// <param name="scriptContext">The variables of the battery.</param>
    public abstract void BeginTask(BatteryStageInfo stageInfo, GlobalRuntimeContext scriptContext);

    /// <summary>The settings with which the stage is played, once its results are there.</summary>
    internal IPropertyGroup? Results { get; private protected set; }

    /// <summary>Whether the results are written down. Whoever leaves after that had done everything.</summary>
    internal bool HasKeptResults { get; private protected set; }

    /// <summary>Whether the stage itself asks something. That belongs to it, and interrupts nothing.</summary>
    protected internal bool IsAsking { get; protected set; }

    /// <summary>
    /// The stage ends before its time: by its button, the password, the window, the system or a fault. Its <see cref="StageVisit"/> calls this,
    /// whoever wants the end.
    /// </summary>
    internal virtual void Interrupt()
    {
    }

    /// <summary>Sees to it that the log tells how often the stage has waited.</summary>
    internal virtual void Watch(StageVisit visit) => Node.Add(new PageWatch(this, visit));
}

/// <summary>What can play stages of one class. Who plays any of a base class plays this one, too.</summary>
public interface IPlays<in TStage> where TStage : BatteryStageInfo;

/// <summary>The panel for stages of one class.</summary>
public abstract class StagePanel<TStage> : StagePanel, IPlays<TStage> where TStage : BatteryStageInfo
{
    public sealed override void BeginTask(BatteryStageInfo stageInfo, GlobalRuntimeContext scriptContext) =>
        BeginTask((TStage)stageInfo, scriptContext);

    /// <inheritdoc cref="StagePanel.BeginTask"/>
    public abstract void BeginTask(TStage stageInfo, GlobalRuntimeContext scriptContext);
}
