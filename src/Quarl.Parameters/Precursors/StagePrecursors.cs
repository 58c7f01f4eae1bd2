/*
 * Decides at a stage's turn whether it runs: always, by a boolean, by comparing two texts, or by a
 * script. GetShouldRun answers for a given context; the boolean and the text choice first call
 * InitializeParameters and then read their own properties, so the order of the two steps matters.
 * IsAlwaysNo answers without a context, from the settings alone, and keeps the interface's false
 * for the unconditional and the scripted choice.
 */
using Quarl.Scripting;

namespace Quarl.Parameters;

[PropertyChoiceTitle("None")]
[PropertyChoiceInfo("The stage always runs.")]
public sealed class NoStagePrecursor : CommonPropertyGroup, IStagePrecursor
{
    public bool GetShouldRun(GlobalRuntimeContext globalContext) => true;

    public void UpdateStateVarRectifier(InputRectificationContainer rectifier)
    {
    }
}

[PropertyChoiceTitle("Boolean Conditional")]
[PropertyChoiceInfo("The stage runs if a variable is true.")]
public sealed class BooleanConditionalStagePrecursor : CommonPropertyGroup, IStagePrecursor
{
    [BoolDisplay("Run Stage", initial: true)]
    [FieldInfo("Off: the stage is left out. Let a variable decide.")]
    public bool RunStage { get; set; }
    [DisplayInputFieldKey] public string RunStageKey { get; set; } = "";

    /// <summary>
    /// A variable could still turn the stage on, so the stored value counts only without one:
    /// RunStage off gives true here, but false once a variable is taken.
    /// </summary>
    public bool IsAlwaysNo => !RunStage && !this.TakesVariables();

    public bool GetShouldRun(GlobalRuntimeContext globalContext)
    {
        this.InitializeParameters(globalContext);
        return RunStage;
    }

    public void UpdateStateVarRectifier(InputRectificationContainer rectifier) => this.ExtractVariables(rectifier);
}

[PropertyChoiceTitle("String Comparison")]
[PropertyChoiceInfo("The stage runs if two texts are the same, or if they are not.")]
public sealed class StringComparisonStagePrecursor : CommonPropertyGroup, IStagePrecursor, IVerifiedGroup
{
    [StringFieldDisplay("Value A")]
    [FieldInfo("One text, mostly from a variable.")]
    public string? ValueA { get; set; }
    [DisplayInputFieldKey] public string ValueAKey { get; set; } = "";

    [StringFieldDisplay("Value B")]
    [FieldInfo("The text to compare it with.")]
    public string? ValueB { get; set; }
    [DisplayInputFieldKey] public string ValueBKey { get; set; } = "";

    [BoolDisplay("Run On Equality?", initial: true)]
    [FieldInfo("On: the stage runs if both are the same. Off: it runs if they aren't.")]
    public bool RunOnEquality { get; set; }
    [DisplayInputFieldKey] public string RunOnEqualityKey { get; set; } = "";

    /// <summary>
    /// Compares the texts as they are set, which settles the answer only while no variable is
    /// taken. Equality is worked out first, then matched against RunOnEquality: "a" and "b" with it
    /// off give false == false, so the stage runs and this is false.
    /// </summary>
    public bool IsAlwaysNo => !IsMet() && !this.TakesVariables();

    public bool GetShouldRun(GlobalRuntimeContext globalContext)
    {
        // Has to come before IsMet, which reads the three properties and knows nothing of the
        // context.
        this.InitializeParameters(globalContext);
        return IsMet();
    }

    /// <summary>It is asked for only while no value comes from a variable.</summary>
    public SettingsFault? FindFault() => new(
        $"{(IsMet() ? "Everybody" : "Nobody")} gets to see this stage, since neither text comes from a variable. "
        + "Press {x} beside \"Value A\", and choose a result of an earlier stage.")
    {
        LetsRun = true,
    };

    public void UpdateStateVarRectifier(InputRectificationContainer rectifier) => this.ExtractVariables(rectifier);

    // Nobody sees whether a field was never filled in or is empty again.
    private bool IsMet() => (ValueA ?? "") == (ValueB ?? "") == RunOnEquality;
}

[PropertyChoiceTitle("Script Conditional")]
[PropertyChoiceInfo("A script decides whether the stage runs.")]
public sealed class ScriptConditionalStagePrecursor : CommonPropertyGroup, IStagePrecursor, IVerifiedGroup
{
    /// <summary>
    /// The function that ScriptText has to define, by name and return type. The template text below
    /// declares the same one, so change both together.
    /// </summary>
    private readonly StageScript script = new(new("RunStage", typeof(bool)));

    [ScriptFieldDisplay("Script", "Script", "//Should the associated battery stage run?\nbool RunStage()\n{\n    return true;\n}")]
    [FieldInfo("Returns true if the stage is to run.")]
    public string ScriptText { get; set; } = "";

    public bool GetShouldRun(GlobalRuntimeContext globalContext) => script.Call<bool>(ScriptText, globalContext);

    public SettingsFault? FindFault() => script.FindFault(ScriptText);

    /// <summary>
    /// Registers the parsed script, as this choice has no key properties to extract variables from.
    /// </summary>
    public void UpdateStateVarRectifier(InputRectificationContainer rectifier) => rectifier.Register(script.Parse(ScriptText));
}
