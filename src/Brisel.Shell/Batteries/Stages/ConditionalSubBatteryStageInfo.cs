using Quarl.Parameters;
using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>Runs another battery when a script says so, and maybe again for as long as it does.</summary>
[PropertyChoiceTitle("Conditional SubBattery", "ConditionalSubBattery")]
[PropertyChoiceInfo("Plays another battery if a script says so, and again for as long as it does.")]
public sealed class ConditionalSubBatteryStageInfo : BatteryStageInfo
{
    private readonly StageScript script = new(new("RunBattery", typeof(bool)));

    public override string DisplayStageTypeText => "Conditional SubBattery";

    public override string DisplayText => $"{StageLabel} ({BatteryName})";

    public override string DisplayName => DisplayText;

    public override BatteryInfo? SubBattery => BatterySerialization.GetBattery(BatteryName);

    [StringFieldDisplay("Stage Label", "Conditional SubBattery")]
    public string StageLabel { get; set; } = "";

    [StringDropdownDisplay("Battery", "", retainMissingValues: true, nameof(GetBatteriesList))]
    public string BatteryName { get; set; } = "";

    [BoolDisplay("Loop Battery Until Test Fails", initial: false)]
    public bool LoopBattery { get; set; }

    [ScriptFieldDisplay("Script", "Script", "//Should the associated battery run?\nbool RunBattery()\n{\n    return true;\n}")]
    public string ScriptText { get; set; } = "";

    public static IEnumerable<string> GetBatteriesList() => BatterySerialization.GetBatteryNames();

    public override bool GetShouldRun(GlobalRuntimeContext globalContext) => true;

    public override void UpdateStateVarRectifier(InputRectificationContainer rectifier) => rectifier.Register(script.Parse(ScriptText));

    public override bool CurrentValuesValid() => SubBattery is not null && script.IsValid(ScriptText);

    public override string WhatIsMissing => "Please choose a battery that is on this device.";

    public override bool Run(BaseBatteryStageRunner runner)
    {
        // One preparation for all passes: the script may count them.
        var context = script.Prepare(ScriptText, runner.ScriptContext);
        if (!ShouldRun()) return false;
        if (SubBattery is not { } battery) return runner.ShowErrorBreak($"Missing SubBattery: {DisplayText}", 6);
        runner.EnterSubBattery(battery, LoopBattery ? ShouldRun : null);
        return false;

        bool ShouldRun() => script.Call<bool>(ScriptText, context);
    }
}
