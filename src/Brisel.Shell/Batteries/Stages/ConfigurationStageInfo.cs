using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>Puts options in force for the rest of its battery.</summary>
[PropertyChoiceTitle("Global: Configuration Options", "ConfigurationOptions")]
[StringFieldDisplay("StageLabel", "Stage Label", "Configuration Options")]
public sealed class ConfigurationStageInfo : GeneralBatteryStageInfo
{
    private (IBatteryStageConfiguration? StandIn, string Type) unknown;

    public override string DisplayStageTypeText => "Configuration Options";

    public override string DisplayText => "Configure: " + (
        IsUnknown ? unknown.Type
        : BatteryStageConfiguration?.BatteryStageName is { Length: > 0 } name ? name
        : "None");

    public override string DisplayName => DisplayText;

    public override bool IsTestable => false;

    /// <remarks>The tasks' options come after these: see <see cref="StageKinds.OfferConfigurations"/>.</remarks>
    [AppendSelection(typeof(ProgressConfigurationOptions))]
    public IBatteryStageConfiguration? BatteryStageConfiguration { get; set; }

    /// <summary>The options belong to a task that this version doesn't have. What the property holds only keeps their place.</summary>
    private bool IsUnknown => unknown.StandIn is not null && unknown.StandIn == BatteryStageConfiguration;

    public override void Deserialize(JsonObject data)
    {
        base.Deserialize(data);
        var type = data["BatteryStageType"]?["Type"]?.ToString();
        var isKnown = type is null || type == BatteryStageConfiguration?.GetSelectionSerializationName();
        unknown = isKnown ? default : (BatteryStageConfiguration, type!);
    }

    public override bool Run(BaseBatteryStageRunner runner)
    {
        if (IsUnknown) Log.Warning($"{DisplayText} has no effect: this version doesn't know such options.");
        if (IsUnknown || BatteryStageConfiguration is not { } configuration) return false;
        configuration.InitializeParameters(runner.ScriptContext);
        runner.ApplyConfiguration(configuration);
        configuration.PopulateScriptContextOutputs(runner.ScriptContext);
        return false;
    }
}
