using Brisel.Stimuli;
using Quarl.Parameters;
using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>One step of a battery: what runs, and its settings.</summary>
[PropertyGroupTitle("Battery Stage")]
public abstract class BatteryStageInfo : CommonPropertyGroup, IVerifiedGroup
{
    /// <summary>What kind of stage it is, for lists.</summary>
    public abstract string DisplayStageTypeText { get; }

    /// <summary>The stage's line in its battery's list, and its name in messages.</summary>
    public abstract string DisplayText { get; }

    /// <summary>The stage's name in logs and in the errors of its scripts.</summary>
    public abstract string DisplayName { get; }

    /// <summary>The stage's name as somebody typed or chose it, without what the editor adds.</summary>
    public virtual string TypedName => DisplayName;

    /// <summary>Whether the editor can run the stage by itself.</summary>
    public virtual bool IsTestable => true;

    /// <summary>Whether the editor can show the stage's stimuli.</summary>
    public virtual bool IsVisualizable => false;

    /// <summary>Whether the stage is edited in the form that any settings have.</summary>
    public virtual bool UsesStandardEditor => true;

    /// <summary>The battery that the stage runs inside its own, if there is one.</summary>
    public virtual BatteryInfo? SubBattery => null;

    /// <summary>On which the stage runs, if there is one.</summary>
    public virtual IStagePrecursor? Condition => null;

    /// <summary>Whether nobody ever plays the stage. Then nothing that is wrong with it matters to the others.</summary>
    public bool IsLeftOut => Condition?.IsAlwaysNo ?? false;

    /// <summary>Whether the stage plays sounds whose level nothing sets, so that the standard level has to.</summary>
    public virtual bool LacksLevelRegulation => false;

    /// <summary>Enters the variables that the stage writes and reads into the check of its battery.</summary>
    public abstract void UpdateStateVarRectifier(InputRectificationContainer rectifier);

    /// <summary>
    /// What is wrong with the stage's own settings, beyond the limits of each. The editors mark it, and the battery doesn't begin with it.
    /// </summary>
    public virtual SettingsFault? FindFault() => null;

    /// <param name="lack">What is missing, so that the stage has nothing to show.</param>
    protected static SettingsFault Unseen(string lack) => new($"{lack} Until then, participants don't see this stage.") { LetsRun = true };

    /// <summary>All texts that the stage may put into a variable that it writes; null where nobody can know.</summary>
    public virtual IEnumerable<string>? GetPossibleTexts(string variable) => null;

    public bool GetShouldRun(GlobalRuntimeContext globalContext) => Condition?.GetShouldRun(globalContext) ?? true;

    /// <summary>
    /// Opens the stage's window with <see cref="BaseBatteryStageRunner.Show(BatteryStageInfo)"/>, or does its work at once.
    /// </summary>
    /// <returns>Whether there is something to wait for. If not, the battery goes on with the next stage.</returns>
    public abstract bool Run(BaseBatteryStageRunner runner);

    /// <summary>Adds the modules that must be downloaded before the stage can run.</summary>
    public virtual void PopulateModuleTypes(ISet<ModuleType> moduleTypes)
    {
    }

    /// <summary>The files that the stage reads from the web while it runs.</summary>
    public virtual IEnumerable<string> DirectDownloadURLs() => [];

    /// <summary>The stage with all that it needs inside it, instead of by name.</summary>
    public virtual BatteryStageInfo ToLocal() => this;
}
