/*
 * Plays a stored battery as one stage of another. Only the name is kept, and the SubBattery
 * property finds the battery for it, both for the check in FindFault and for Run.
 */
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>Runs another battery inside this one.</summary>
[PropertyChoiceTitle("SubBattery")]
[PropertyChoiceInfo("Plays another battery, and then goes on with this one.")]
[FoundBy("include, nested")]
[StringFieldDisplay("StageLabel", "Stage Label", "SubBattery")]
public sealed class SubBatteryStageInfo : GeneralBatteryStageInfo
{
    public override string DisplayStageTypeText => "SubBattery";

    public override string DisplayText => $"{StageLabel} ({BatteryName})";

    public override string DisplayName => DisplayText;

    /// <summary>
    /// Searched for anew at each read, and null if there is none of that name. BatteryVariables
    /// also reads it, to collect the variables of the inner stages.
    /// </summary>
    public override BatteryInfo? SubBattery => BatterySerialization.GetBattery(BatteryName);

    [StringDropdownDisplay("Battery", "", retainMissingValues: true, nameof(GetBatteriesList))]
    [FieldInfo("The battery that is played here.")]
    public string BatteryName { get; set; } = "";

    public static IEnumerable<string> GetBatteriesList() => BatterySerialization.GetBatteryNames();

    public override SettingsFault? FindFault() => FindMissing(SubBattery, BatteryName);

    /// <summary>
    /// Null when the battery was found. Otherwise an empty name asks for a choice, while a lost
    /// "Warmup" is named in the message.
    /// </summary>
    internal static SettingsFault? FindMissing(BatteryInfo? battery, string name) => battery is not null ? null : new(
        name == "" ? "Please choose a battery that is on this device." : $"There is no battery \"{name}\". Please choose one that is on this device.")
    {
        LetsRun = true,
        HoldsForm = true,
    };

    public override bool Run(BaseBatteryStageRunner runner)
    {
        // Takes the battery into a local once, so that the one tested is the one entered.
        if (SubBattery is not { } battery) return runner.ShowErrorBreak($"Missing SubBattery: {DisplayText}", 6);
        runner.EnterSubBattery(battery);
        return false;
    }
}
