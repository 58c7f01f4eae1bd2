/*
 * Counts how far participants have come in a script variable and describes the bar that shows it.
 * The options name the variable and the value at which the bar is full. Each increment stage looks
 * up the options in force at the runner, takes the variable's name from them and adds its step.
 * The options must therefore be in force, and the variable must exist, before an increment stage
 * runs.
 */
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>Shows participants how much of a battery they have done.</summary>
[PropertyChoiceTitle("Progress Options", "ProgressOptions")]
[PropertyChoiceInfo("A bar that shows participants how much they have done.")]
public sealed class ProgressConfigurationOptions : CommonPropertyGroup, IBatteryStageConfiguration
{
    public string BatteryStageName => "Progress";

    [DoubleFieldDisplay("Maximum Progress", initial: 0, minimum: 0)]
    [FieldInfo("At this value the bar is full. 0: no bar. Take the number of steps that the battery has.")]
    public double MaxProgress { get; set; }

    /// <summary>Where the bar begins.</summary>
    [OutputField]
    public double CurProgress { get; set; }

    /// <summary>
    /// Links the two classes: IncrementProgressStageInfo reads this name to find the variable that
    /// it raises.
    /// </summary>
    [DisplayOutputFieldKey, StringFieldDisplay("Progress Variable", "progress")]
    [FieldInfo("The name under which the battery counts. Usually \"progress\".")]
    public string CurProgressKey { get; set; } = "";

    [BoolDisplay("Show Progress Text (%)", initial: true)]
    [FieldInfo("Shows how much is done in per cent, too.")]
    public bool ShowProgressText { get; set; }
}

/// <summary>Moves the progress bar on.</summary>
[PropertyChoiceTitle("Global: Increment Progress", "IncrementProgress")]
[PropertyChoiceInfo("Moves the progress bar on.")]
[FoundBy("how much is left")]
[StringFieldDisplay("StageLabel", "Stage Label", "Increment Progress")]
public sealed class IncrementProgressStageInfo : GeneralBatteryStageInfo
{
    public override string DisplayStageTypeText => "Increment Progress";

    public override bool IsTestable => false;

    [DoubleFieldDisplay("Increment By", initial: 1, minimum: 0)]
    [FieldInfo("How far the progress bar moves. Usually 1.")]
    public double IncrementBy { get; set; }
    [DisplayInputFieldKey] public string IncrementByKey { get; set; } = "";

    /// <summary>
    /// Shows nothing and returns false on each path. If the options or the variable are missing, it
    /// writes an error to the log and leaves the count as it was.
    /// </summary>
    public override bool Run(BaseBatteryStageRunner runner)
    {
        // Comes first because IncrementBy can take its value from a script variable, and it is
        // read further down.
        this.InitializeParameters(runner.ScriptContext);
        var variable = runner.GetConfiguration<ProgressConfigurationOptions>()?.CurProgressKey;
        // Null means that no progress options are in force. Options with a blank key fall into the
        // next branch, together with names that the script context doesn't know.
        if (variable is null)
        {
            Log.Error($"{DisplayName}: Attempting to increment progress when no progress configuration is present.");
        }
        else if (string.IsNullOrWhiteSpace(variable) || !runner.ScriptContext.VariableExists(variable))
        {
            Log.Error($"{DisplayName}: Global variable \"{variable}\" does not exist");
        }
        else
        {
            // Reads the value as a double and writes back the sum: 2 with a step of 1 becomes 3.
            // MaxProgress plays no part in the sum.
            runner.ScriptContext.SetExistingValue(variable, runner.ScriptContext.GetExistingValue<double>(variable) + IncrementBy);
        }
        return false;
    }
}
