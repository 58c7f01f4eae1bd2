// What the front end uses of the run time, and the run time of the front end, until each stands in a file of its own.
namespace Quarl.Scripting;

public sealed class ScriptRuntimeContext
{
    /// <summary>The script's members and the globals it declared, in the order of declaration (VariableData.Slot).</summary>
    public Variable[] Variables { get; } = [];

    /// <summary>Fails with "Unable to find function Id ..." if there is none. Call expressions ask once and keep the answer.</summary>
    public ScriptFunction GetFunction(Guid functionId) => throw new NotImplementedException();
}

public sealed class ScriptFunction
{
    public FunctionSignature FunctionSignature => throw new NotImplementedException();

    /// <summary>
    /// An empty context for one call, after the checks of stack and time budget. The caller writes the arguments into
    /// Local(0), Local(1)... at the parameters' types, calls Run, and reads Result and the ref and out parameters there.
    /// </summary>
    public FunctionRuntimeContext CreateContext(ScriptRuntimeContext scriptContext, CancellationToken cancellation = default) =>
        throw new NotImplementedException();

    /// <summary>Runs the body, which is turned into steps when it first runs. True if a return statement ended it.</summary>
    public bool Run(FunctionRuntimeContext context) => throw new NotImplementedException();
}

public sealed class Script
{
    public Script(string scriptText, TokenCursor scriptTokens, params FunctionSignature[] expectedFunctions) =>
        throw new NotImplementedException();
}

public abstract class Statement : IExecutable
{
    public abstract Step BindStep();
}

/// <summary>Each answers null where no registration knows the member.</summary>
public static class ClassRegistrar
{
    public static Type? LookUpClass(string className) => throw new NotImplementedException();

    public static IExpression? GetMemberExpression(IValueGetter value, string memberName, Token source) =>
        throw new NotImplementedException();

    public static IExpression? GetMethodExpression(
        IValueGetter value, Type[]? genericMethodArguments, InvocationArgument[] args, string methodName, Token source) =>
        throw new NotImplementedException();

    public static IExpression? GetStaticExpression(Type type, string memberName, Token source) => throw new NotImplementedException();

    public static IExpression? GetStaticMethodExpression(
        Type type, Type[]? genericMethodArguments, InvocationArgument[] args, string methodName, Token source) =>
        throw new NotImplementedException();
}

public sealed class AssignmentOperation(IValue assignee, IValueGetter value, OperatorToken source) : Statement
{
    public override Step BindStep() => throw new NotImplementedException($"{assignee}{value}{source}");
}

public sealed class PlusEqualsOperation(IValue assignee, IValueGetter value, OperatorToken source) : Statement
{
    public override Step BindStep() => throw new NotImplementedException($"{assignee}{value}{source}");
}

public sealed class NumericalInPlaceOperation(IValue assignee, IValueGetter value, OperatorToken source) : Statement
{
    public override Step BindStep() => throw new NotImplementedException($"{assignee}{value}{source}");
}

public sealed class BooleanInPlaceOperation(IValue assignee, IValueGetter value, OperatorToken source) : Statement
{
    public override Step BindStep() => throw new NotImplementedException($"{assignee}{value}{source}");
}

/// <summary>Parses one expression. Collecting stops at the separator that ends it, which the caller consumes.</summary>
public static class Expression
{
    /// <summary>Null for an empty expression.</summary>
    /// <param name="firstType">A type that a statement has already consumed before a member access.</param>
    public static IExpression? ParseNextExpression(TokenCursor tokens, CompilationContext context, TypeToken? firstType = null) =>
        throw new NotImplementedException();

    public static IValueGetter ParseNextGetterExpression(TokenCursor tokens, CompilationContext context) =>
        throw new NotImplementedException();

    /// <summary>Null for an empty expression.</summary>
    public static IValueGetter? ParseNextOptionalGetterExpression(TokenCursor tokens, CompilationContext context) =>
        throw new NotImplementedException();

    public static IExecutable ParseNextExecutableExpression(
        TokenCursor tokens, CompilationContext context, TypeToken? firstType = null) => throw new NotImplementedException();
}
