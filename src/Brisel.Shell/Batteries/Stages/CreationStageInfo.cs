using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>
/// A way to add a stage, offered beside the kinds of stages. What stands in the battery afterwards is the stage that it makes.
/// </summary>
public abstract class CreationStageInfo : CommonPropertyGroup, IVerifiedGroup
{
    /// <summary>Whether the stage that it makes does nothing yet, so that its editor is to open at once.</summary>
    public virtual bool IsToBeFilled => false;

    /// <summary>What keeps it from making a stage.</summary>
    public virtual SettingsFault? FindFault() => null;

    /// <exception cref="SubmitNewBatteryStageException">The stage can't be made. The message tells the user why.</exception>
    public abstract BatteryStageInfo SubmitNewBatteryStage();
}

public sealed class SubmitNewBatteryStageException(string message, Exception? cause = null) : Exception(message, cause);
