using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>Puts options in force for the rest of its battery.</summary>
[PropertyChoiceTitle("Global: Configuration Options", "ConfigurationOptions")]
[StringFieldDisplay("StageLabel", "Stage Label", "Configuration Options")]
public sealed class ConfigurationStageInfo : GeneralBatteryStageInfo
{
    public override string DisplayStageTypeText => "Configuration Options";

    public override string DisplayText =>
        "Configure: " + (BatteryStageConfiguration?.BatteryStageName is { Length: > 0 } name ? name : "None");

    public override string DisplayName => DisplayText;

    public override bool IsTestable => false;

    /// <remarks>The program offers the kinds: see <see cref="StageKinds.OfferConfigurations"/>.</remarks>
    [AppendSelection]
    public IBatteryStageConfiguration? BatteryStageConfiguration { get; set; }

    public override bool Run(BaseBatteryStageRunner runner)
    {
        if (BatteryStageConfiguration is not { } configuration) return false;
        configuration.InitializeParameters(runner.ScriptContext);
        runner.ApplyConfiguration(configuration);
        configuration.PopulateScriptContextOutputs(runner.ScriptContext);
        return false;
    }
}
