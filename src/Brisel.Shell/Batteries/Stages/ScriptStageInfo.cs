/*
 * Lets a battery run a script as a stage of its own, without showing the participant a page. The
 * same ScriptText takes three ways through one StageScript: parsed to register its variables,
 * checked before the battery is used, and called when the stage's turn comes.
 */
using Quarl.Parameters;
using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>Runs a script. The global variables that it declares or sets last as long as the battery.</summary>
[PropertyChoiceTitle("Script")]
[PropertyChoiceInfo("Runs a small program: to compute something, or to decide about later stages. Nobody sees it.")]
[FoundBy("code, variable, score, scoring, sum, mean, calculate, random order, randomize, if, group, condition, counterbalance, counterbalancing")]
public sealed class ScriptStageInfo : BatteryStageInfo
{
    private readonly StageScript script = new(new("Run"));

    public override string DisplayStageTypeText => "Script";

    public override string DisplayText => StageLabel;

    public override string DisplayName => StageLabel;

    public override bool IsTestable => false;

    [StringFieldDisplay("Stage Label", "Script")]
    [FieldInfo("What the battery and its logs call this stage.")]
    public string StageLabel { get; set; } = "";

    [ScriptFieldDisplay("Script", "Script", "void Run()\n{\n    //Custom Script\n}")]
    [FieldInfo("What happens here. Nobody sees it.")]
    public string ScriptText { get; set; } = "";

    /// <summary>
    /// Parsing comes before Register, so a text that throws while it is parsed registers nothing.
    /// BatteryVariables catches the ScriptParsingException and goes on with the next stage.
    /// </summary>
    public override void UpdateStateVarRectifier(InputRectificationContainer rectifier) => rectifier.Register(script.Parse(ScriptText));

    public override SettingsFault? FindFault() => Hold(script.FindFault(ScriptText));

    /// <summary>A stage that is nothing but its script is kept only when that can run.</summary>
    internal static SettingsFault? Hold(SettingsFault? fault) => fault is null ? null : fault with { HoldsForm = true };

    public void Execute(GlobalRuntimeContext globalContext) => script.Call<object?>(ScriptText, globalContext);

    /// <summary>
    /// A ScriptRuntimeException passes through to the caller; any other failure ends in an error
    /// page that names the stage and gives the message. After a script that ran, the result is
    /// false, as in SubBatteryStageInfo.Run, which shows no page either.
    /// </summary>
    public override bool Run(BaseBatteryStageRunner runner)
    {
        try
        {
            Execute(runner.ScriptContext);
            return false;
        }
        catch (Exception failure) when (failure is not ScriptRuntimeException)
        {
            return runner.ShowErrorBreak(
                $"Script Runtime Exception: Battery stage \"{DisplayName}\" failed with error: {failure.Message}.");
        }
    }
}
