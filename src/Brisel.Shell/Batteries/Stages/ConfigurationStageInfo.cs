using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>Puts options in force for the rest of its battery.</summary>
[PropertyChoiceTitle("Global: Configuration Options", "ConfigurationOptions")]
[PropertyChoiceInfo("Changes the texts and options of later stages. Nobody sees it.")]
[FoundBy("words, language, translation")]
[StringFieldDisplay("StageLabel", "Stage Label", "Configuration Options")]
public sealed class ConfigurationStageInfo : GeneralBatteryStageInfo
{
    public override string DisplayStageTypeText => "Configuration Options";

    public override string DisplayText => "Configure: "
        + (MissingType ?? (BatteryStageConfiguration?.BatteryStageName is { Length: > 0 } name ? name : "None"));

    public override string DisplayName => DisplayText;

    public override bool IsTestable => false;

    /// <remarks>The tasks' options come after these: see <see cref="StageKinds.OfferConfigurations"/>.</remarks>
    [AppendSelection(typeof(ProgressConfigurationOptions))]
    public IBatteryStageConfiguration? BatteryStageConfiguration { get; set; }

    /// <summary>The options belong to a task that this version doesn't have. What the property holds only keeps their place.</summary>
    private string? MissingType => BatteryStageConfiguration?.GetMissingType();

    public override bool Run(BaseBatteryStageRunner runner)
    {
        if (MissingType is not null)
        {
            Log.Warning($"{DisplayText} has no effect: this version doesn't know such options.");
            return false;
        }
        if (BatteryStageConfiguration is not { } configuration) return false;
        configuration.InitializeParameters(runner.ScriptContext);
        runner.ApplyConfiguration(configuration);
        configuration.PopulateScriptContextOutputs(runner.ScriptContext);
        return false;
    }
}
