using Quarl.Host;
using Quarl.Scripting;

namespace Quarl.Parameters;

/// <summary>What the numbers mean that a procedure's script returns.</summary>
public enum StepScheme
{
    /// <summary>They are added to the current steps.</summary>
    Relative = 0,

    /// <summary>They are the new steps.</summary>
    Absolute = 1,
}

public static class ScriptedAlgorithmExtensions
{
    public static string ToDisplayName(this StepScheme scheme)
    {
        if (Enum.IsDefined(scheme)) return scheme.ToString();
        Log.Error($"Unexpected StepScheme: {scheme}");
        return "";
    }

    internal static List<ValueNamePair> Choices() =>
        [.. Enum.GetValues<StepScheme>().Select(scheme => new ValueNamePair(scheme, scheme.ToDisplayName()))];

    /// <summary>The step that a script's answer leads to.</summary>
    internal static int From(this StepScheme scheme, int current, int answer)
    {
        if (!Enum.IsDefined(scheme)) Log.Error($"Unexpected StepScheme: {scheme}");
        return scheme == StepScheme.Absolute ? answer : current + answer;
    }
}

/// <summary>A procedure that leaves its decisions to a script of the user's.</summary>
public abstract class ScriptedProcedure : AlgorithmBase, IBescriptedPropertyGroup
{
    static ScriptedProcedure()
    {
        ClassRegistrar.TryRegisterClass(typeof(IMultiParamScriptedAlgorithmQuerier));
        ClassRegistrar.TryRegisterClass(typeof(IScriptedAlgorithmQuerier));
    }

    [DisplayInputField, OverrideDefaultOrdering(1)]
    [FieldInfo("Decides what comes after each answer, and when the test is over.")]
    public string Script { get; set; } = "";

    public int InitPriority => 1;

    private protected abstract GroupScript Functions { get; }

    public void Initialize(GlobalRuntimeContext globalContext) => Functions.Prepare(Script, globalContext);

    public void UpdateStateVarRectifier(InputRectificationContainer rectifier) => rectifier.Register(Functions.Parse(Script));

    // A script that can't say whether the run is over would keep the participant for ever.
    public override bool IsDone() => Functions.Ask("End", true);
}

/// <summary>
/// The script of a procedure that steps. Its "Initialize" may take a querier, which tells it what steps can be reached; scripts
/// from before there were queriers have another form.
/// </summary>
internal sealed class SteppingScript(FunctionSignature start, FunctionSignature oldStart, params FunctionSignature[] functions)
    : GroupScript(functions)
{
    public bool TakesQuerier { get; private set; } = true;

    public override Script Parse(string text)
    {
        var script = base.Parse(text);
        TakesQuerier = script.HasFunction(start);
        if (TakesQuerier || script.HasFunction(oldStart)) return script;
        if (!script.HasFunction(start.Name)) throw new ScriptParsingException(default, $"Expected Function not found: {start}");
        var found = script.GetFunctionSignatures(start.Name).First();
        throw new ScriptParsingException(found.IdentifierToken.Position, $"Expected Function: {start}  Found Function: {found}");
    }
}
