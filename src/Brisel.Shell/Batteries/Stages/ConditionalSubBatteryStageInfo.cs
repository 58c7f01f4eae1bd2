/*
 * Runs another battery if a script returns true, and can repeat it on the script's word. Run
 * prepares the script once, asks it, and only then looks up the battery and hands it to the
 * runner. When looping, the runner also gets the question itself as a delegate, bound to the same
 * prepared context. FindFault warns beforehand of a missing battery, a faulty script or a loop
 * without an end.
 */
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>Runs another battery when a script says so, and maybe again for as long as it does.</summary>
[PropertyChoiceTitle("Conditional SubBattery", "ConditionalSubBattery")]
[PropertyChoiceInfo("Plays another battery if a script says so: once, or for as long as it does.")]
[FoundBy("if, loop, repeat, skip, branch, group, condition")]
public sealed class ConditionalSubBatteryStageInfo : BatteryStageInfo
{
    /// <summary>The script of a new stage, which says yes every time.</summary>
    private const string UsualScript = "//Should the associated battery run?\nbool RunBattery()\n{\n    return true;\n}";

    private readonly StageScript script = new(new("RunBattery", typeof(bool)));

    public override string DisplayStageTypeText => "Conditional SubBattery";

    public override string DisplayText => $"{StageLabel} ({BatteryName})";

    public override string DisplayName => DisplayText;

    public override string TypedName => StageLabel;

    /// <summary>
    /// Looked up by name at each access, so it is null when no battery of that name is found.
    /// </summary>
    public override BatteryInfo? SubBattery => BatterySerialization.GetBattery(BatteryName);

    [StringFieldDisplay("Stage Label", "Conditional SubBattery")]
    [FieldInfo("What the battery and its logs call this stage.")]
    public string StageLabel { get; set; } = "";

    [StringDropdownDisplay("Battery", "", retainMissingValues: true, nameof(GetBatteriesList))]
    [FieldInfo("The battery that is played here.")]
    public string BatteryName { get; set; } = "";

    [BoolDisplay("Loop Battery Until Test Fails", initial: false)]
    [FieldInfo("On: it is played again and again, until the script says no.")]
    public bool LoopBattery { get; set; }

    [ScriptFieldDisplay("Script", "Script", UsualScript)]
    [FieldInfo("Returns true if the battery is to be played.")]
    public string ScriptText { get; set; } = "";

    /// <summary>
    /// Compares the text and doesn't run the script, so it recognizes just the unchanged initial
    /// script.
    /// </summary>
    internal bool AlwaysRuns => ScriptText == UsualScript;

    public static IEnumerable<string> GetBatteriesList() => BatterySerialization.GetBatteryNames();

    public override void UpdateStateVarRectifier(InputRectificationContainer rectifier) => rectifier.Register(script.Parse(ScriptText));

    /// <summary>
    /// The first fault found hides the later ones: the missing battery comes first, then the
    /// script, then the endless loop.
    /// </summary>
    public override SettingsFault? FindFault() =>
        SubBatteryStageInfo.FindMissing(SubBattery, BatteryName) ?? ScriptStageInfo.Hold(script.FindFault(ScriptText)) ?? FindEndlessLoop();

    /// <summary>
    /// Needs both the loop and the unchanged script. In the suggested script, passes becomes 1, 2
    /// and 3 on the first three calls, which say yes, and 4 on the next, which says no: three
    /// plays. LetsRun marks the fault as one that doesn't keep the battery from running.
    /// </summary>
    private SettingsFault? FindEndlessLoop() => !LoopBattery || !AlwaysRuns ? null : new(
        $"\"{BatteryName}\" begins again and again, and participants never come to the end: the script always says yes. "
        + "To play it three times, put this into its place:\nint passes = 0;\nbool RunBattery()\n{\n    passes = passes + 1;\n    return passes <= 3;\n}")
    {
        LetsRun = true,
    };

    public override bool Run(BaseBatteryStageRunner runner)
    {
        // One preparation for all passes: the script may count them.
        var context = script.Prepare(ScriptText, runner.ScriptContext);
        // This call counts as the first pass for a script that counts. It also comes before the
        // lookup of the battery, so a no skips the stage without an error even if the battery is
        // missing.
        if (!ShouldRun())
        {
            LogManager.GetBatteryLog().WriteSkipped("Its script said no.");
            return false;
        }
        if (SubBattery is not { } battery) return runner.ShowErrorBreak($"Missing SubBattery: {DisplayText}", 6);
        // Without the loop the runner gets null instead of the question, and the script has been
        // asked just once.
        runner.EnterSubBattery(battery, LoopBattery ? ShouldRun : null);
        return false;

        // Captures the context prepared above, so variables such as a counter keep their values
        // from one call to the next.
        bool ShouldRun() => script.Call<bool>(ScriptText, context);
    }
}
