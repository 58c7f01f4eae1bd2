namespace Quarl.Scripting;

/// <summary>A variable as the compiler knows it: where it was declared, and where a running function finds it.</summary>
/// <param name="IsLocal">Whether it lives in a function call; else it belongs to the script or is a global that the script bound.</param>
/// <param name="Slot">Its place among the locals of the call, or among the script's variables in the order of declaration.</param>
public sealed record VariableData(IdentifierToken IdentifierToken, Type ValueType, bool IsLocal, int Slot);

/// <summary>A constant: every use of it becomes its value.</summary>
/// <param name="Quotient">The division that has left out a rest, although the constant isn't whole.</param>
public sealed record ConstantData(IdentifierToken IdentifierToken, Type ValueType, object? Value, OperatorToken? Quotient);

/// <summary>
/// What names mean in one part of a script. Contexts nest like the script's blocks, and no name may be declared again
/// where it is already visible.
/// </summary>
public abstract class CompilationContext(CompilationContext? parent)
{
    protected static readonly IdentifierToken Unnamed = new(default, "");

    private Dictionary<string, VariableData>? variables;
    private Dictionary<string, ConstantData>? constants;

    protected CompilationContext? Parent { get; } = parent;

    public abstract ScriptCompilationContext ScriptContext { get; }

    /// <summary>Whether <c>break</c> and <c>continue</c> may stand here.</summary>
    protected abstract bool ControlKeywordValid { get; }

    public abstract Type GetReturnType();

    /// <summary>A local variable without a name, for what an expression has to keep while it is evaluated.</summary>
    public abstract VariableData PlaceTemporary(Type type);

    /// <summary>The place for the next variable that is declared here.</summary>
    protected abstract VariableData Place(IdentifierToken identifierToken, Type type);

    public abstract ScopeCompilationContext CreateChildScope(bool loopContext = false);

    public VariableData? FindVariable(string identifier)
    {
        for (var context = this; context is not null; context = context.Parent)
        {
            if (context.variables is not null && context.variables.TryGetValue(identifier, out var variable)) return variable;
        }

        return null;
    }

    public ConstantData? FindConstant(string identifier)
    {
        for (var context = this; context is not null; context = context.Parent)
        {
            if (context.constants is not null && context.constants.TryGetValue(identifier, out var constant)) return constant;
        }

        return null;
    }

    public ConstantData DeclareConstant(IdentifierToken identifierToken, Type type, LiteralToken literal)
    {
        EnsureFree("Constant", identifierToken, asConstant: "", asVariable: " as variable");
        EnsureNoFunction("Constant", identifierToken);
        var constant = new ConstantData(
            identifierToken, type, literal.ConvertTo(type).Value, type.IsIntegralType() ? null : literal.Quotient);
        (constants ??= []).Add(identifierToken.Identifier, constant);
        return constant;
    }

    public VariableData DeclareVariable(IdentifierToken identifierToken, Type type)
    {
        EnsureFree("Variable", identifierToken, asConstant: " as Constant", asVariable: "");
        EnsureNoFunction("Variable", identifierToken);
        var variable = Place(identifierToken, type);
        (variables ??= []).Add(identifierToken.Identifier, variable);
        return variable;
    }

    public void ValidateReturn(KeywordToken returnKeyword, Type returnType)
    {
        var expected = GetReturnType();
        if (!expected.AssignableOrConvertibleFromType(returnType))
        {
            throw new ScriptParsingException(
                returnKeyword, $"Unable to return value.  Expected type {expected.Name}, received type {returnType.Name}.");
        }
    }

    public void ValidateFlowControlKeyword(KeywordToken controlKeyword)
    {
        if (!ControlKeywordValid)
        {
            throw new ScriptParsingException(
                controlKeyword, $"Unable to use control keyword {controlKeyword.Keyword} here.  No Loop present in parent contexts.");
        }
    }

    protected void EnsureFree(string kind, IdentifierToken identifierToken, string asConstant, string asVariable)
    {
        var name = identifierToken.Identifier;
        if (FindConstant(name) is { } constant) throw Taken(asConstant, constant.IdentifierToken);
        if (FindVariable(name) is { } variable) throw Taken(asVariable, variable.IdentifierToken);

        ScriptParsingException Taken(string role, IdentifierToken earlier) => new(
            identifierToken,
            first => $"{kind} {name} already defined in context{role}, on line {earlier.Position.Line + first} column {earlier.Position.Column + first}.");
    }

    private void EnsureNoFunction(string kind, IdentifierToken identifierToken)
    {
        var name = identifierToken.Identifier;
        if (ScriptContext.HasExistingFunction(name))
        {
            throw new ScriptParsingException(identifierToken, $"{kind} {name} already defined in context as function.");
        }
    }
}

/// <summary>The names that the whole script sees.</summary>
public sealed class ScriptCompilationContext() : CompilationContext(null)
{
    private readonly Dictionary<string, List<FunctionSignature>> functions = [];

    /// <summary>How many variables the script has declared outside its functions.</summary>
    public int VariableCount { get; private set; }

    /// <summary>How many locals the first values of these variables need.</summary>
    public int TemporaryCount { get; private set; }

    /// <summary>Where the script doesn't go from left to right, as most people do.</summary>
    internal List<Chain> Chains { get; } = [];

    public override ScriptCompilationContext ScriptContext => this;

    protected override bool ControlKeywordValid => false;

    public override Type GetReturnType() => throw new NotSupportedException("Global Contexts do not have a return type.");

    public override VariableData PlaceTemporary(Type type) => new(Unnamed, type, IsLocal: true, TemporaryCount++);

    public override ScopeCompilationContext CreateChildScope(bool loopContext = false) =>
        throw new NotSupportedException("Global Contexts do not have scopes.");

    public bool HasExistingFunction(string identifier) => functions.ContainsKey(identifier);

    public void DeclareFunction(FunctionSignature signature)
    {
        EnsureFree("Function", signature.IdentifierToken, asConstant: " as constant", asVariable: " as variable");
        if (!functions.TryGetValue(signature.Name, out var overloads)) functions.Add(signature.Name, overloads = []);
        if (overloads.Find(signature.Matches) is { } earlier)
        {
            TextPosition position = earlier.IdentifierToken;
            throw new ScriptParsingException(
                position,
                first => $"Function {signature.Name} already defined with same argument list, on line {position.Line + first} column {position.Column + first}.");
        }

        overloads.Add(signature);
    }

    public FunctionCompilationContext CreateFunction(FunctionSignature signature) => new(this, signature);

    /// <summary>
    /// The function that a call means: the one whose parameters have exactly the arguments' types, else the only one that
    /// the arguments can be converted to. Null if there is none.
    /// </summary>
    public FunctionSignature? GetMatchingFunctionSignature(IdentifierToken identifier, IReadOnlyList<InvocationArgument> arguments)
    {
        if (!functions.TryGetValue(identifier.Identifier, out var overloads)) return null;
        (Type, ArgumentType)[] given = [.. arguments.Select(argument => (argument.GetValueType(), argument.ArgumentType))];
        var exact = overloads.FindAll(signature => signature.MatchesArgs(given));
        if (exact.Count > 1) throw Ambiguous($"exactly matches {exact.Count} functions.");
        if (exact.Count == 1) return exact[0];
        var loose = overloads.FindAll(signature => signature.LooselyMatchesArgs(given));
        if (loose.Count > 1) throw Ambiguous($"exactly matches no function and loosely matches {loose.Count} functions.");
        return loose.FirstOrDefault();

        ScriptParsingException Ambiguous(string reason) => new(
            identifier,
            "Ambiguous function invocation. Argument type list ["
            + string.Join(", ", arguments.Select(argument => argument.Expression)) + "] " + reason);
    }

    protected override VariableData Place(IdentifierToken identifierToken, Type type) =>
        new(identifierToken, type, IsLocal: false, VariableCount++);
}

/// <summary>A block, or the header and the body of a loop. Blocks that follow one another use the same places.</summary>
public class ScopeCompilationContext : CompilationContext
{
    private readonly bool loopContext;
    private int nextSlot;

    internal ScopeCompilationContext(CompilationContext parent, int firstSlot, bool loopContext) : base(parent)
    {
        this.loopContext = loopContext;
        nextSlot = firstSlot;
        ScriptContext = parent.ScriptContext;
    }

    public override ScriptCompilationContext ScriptContext { get; }

    protected virtual FunctionCompilationContext Function => ((ScopeCompilationContext)Parent!).Function;

    protected override bool ControlKeywordValid => loopContext || (Parent is ScopeCompilationContext scope && scope.ControlKeywordValid);

    public override Type GetReturnType() => Function.GetReturnType();

    public override VariableData PlaceTemporary(Type type) => Place(Unnamed, type);

    public override ScopeCompilationContext CreateChildScope(bool loopContext = false) => new(this, nextSlot, loopContext);

    protected override VariableData Place(IdentifierToken identifierToken, Type type)
    {
        var variable = new VariableData(identifierToken, type, IsLocal: true, nextSlot++);
        Function.LocalCount = Math.Max(Function.LocalCount, nextSlot);
        return variable;
    }
}

/// <summary>The body of one function. It declares the parameters, which take the first places among the locals.</summary>
public sealed class FunctionCompilationContext : ScopeCompilationContext
{
    private readonly FunctionSignature signature;

    internal FunctionCompilationContext(ScriptCompilationContext parent, FunctionSignature signature) : base(parent, 0, loopContext: false)
    {
        this.signature = signature;
        foreach (var argument in signature.Arguments) DeclareVariable(argument.IdentifierToken, argument.ValueType);
    }

    /// <summary>How many locals a call of the function needs at once.</summary>
    public int LocalCount { get; internal set; }

    protected override FunctionCompilationContext Function => this;

    public override Type GetReturnType() => signature.ReturnType;
}
