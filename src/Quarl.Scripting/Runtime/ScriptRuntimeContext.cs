namespace Quarl.Scripting;

/// <summary>
/// One preparation of a script: its own members, and the globals that it declared. Callers keep it between calls.
/// </summary>
public sealed class ScriptRuntimeContext : RuntimeContext
{
    private readonly Script script;
    private readonly IReadOnlyList<ScriptDeclaration> declarations;
    private readonly Variable?[] variables;

    internal ScriptRuntimeContext(GlobalRuntimeContext globalContext, Script script, IReadOnlyList<ScriptDeclaration> declarations)
    {
        GlobalContext = globalContext;
        this.script = script;
        this.declarations = declarations;
        variables = new Variable[declarations.Count];
        for (var i = 0; i < variables.Length; i++) variables[i] = declarations[i].Execute(this);
    }

    public GlobalRuntimeContext GlobalContext { get; }

    protected override IEnumerable<Variable> OwnVariables =>
        variables.Where((_, slot) => declarations[slot] is MemberDeclaration).OfType<Variable>();

    /// <summary>The variable with the place that the compiler gave it: they lie in the order of declaration.</summary>
    public Variable GetVariable(int slot) =>
        variables[slot]
        ?? throw new ScriptRuntimeException($"Variable {declarations[slot].KeyInfo.Key} was requested but never declared.");

    internal ScriptFunction? GetFunction(FunctionSignature signature) => script.GetFunction(signature);

    protected override Variable? FindVariable(string key) => Array.Find(variables, variable => variable?.Key == key);
}
