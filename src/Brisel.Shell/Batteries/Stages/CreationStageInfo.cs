using Quarl.Parameters;
using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>
/// A way to add a stage, offered beside the kinds of stages. What stands in the battery afterwards is the stage that it makes.
/// </summary>
public abstract class CreationStageInfo : BatteryStageInfo
{
    public override string DisplayStageTypeText => throw Refusal();

    public override string DisplayText => throw Refusal();

    public override string DisplayName => throw Refusal();

    public override bool IsTestable => false;

    public override bool UsesStandardEditor => false;

    /// <summary>Whether the stage that it makes does nothing yet, so that its editor is to open at once.</summary>
    public virtual bool IsToBeFilled => false;

    /// <exception cref="SubmitNewBatteryStageException">The stage can't be made. The message tells the user why.</exception>
    public abstract BatteryStageInfo SubmitNewBatteryStage();

    public override void UpdateStateVarRectifier(InputRectificationContainer rectifier) => throw Refusal();

    public override bool GetShouldRun(GlobalRuntimeContext globalContext) => throw Refusal();

    public override bool Run(BaseBatteryStageRunner runner) => throw Refusal();

    private NotSupportedException Refusal() => new($"{GetType().Name} only makes stages. It is none.");
}

public sealed class SubmitNewBatteryStageException(string message, Exception? cause = null) : Exception(message, cause);
