namespace Quarl.Scripting;

/// <summary>
/// A function of a script. Its body is kept as tokens until the whole script has been read, because it may use what is
/// declared further down.
/// </summary>
public sealed class ScriptFunction
{
    private readonly List<IExecutable> statements = [];
    private List<Token> cachedFunctionTokens = [];
    private int localCount;
    private Step? body;

    /// <summary>Reads the body, from the token after the parameter list on.</summary>
    public ScriptFunction(TokenCursor functionTokens, FunctionSignature functionSignature, ScriptCompilationContext context)
    {
        FunctionSignature = functionSignature;
        context.DeclareFunction(functionSignature);
        if (functionTokens.TestAndConditionallyAdvance(Separator.Arrow))
        {
            CacheExpression(functionTokens);
        }
        else if (functionTokens.TestAndConditionallyAdvance(Separator.OpenCurlyBoi))
        {
            CacheBlock(functionTokens);
        }
        else
        {
            throw new ScriptParsingException(
                functionTokens.Current,
                $"Functions must begin with a CurlyBoi or written Expression-Bodied.  Found: {functionTokens.Current}");
        }
        cachedFunctionTokens.Add(new EOFToken(functionTokens.Current));
    }

    public FunctionSignature FunctionSignature { get; }

    internal IReadOnlyList<IExecutable> Statements => statements;

    public void ParseFunctions(ScriptCompilationContext scriptContext)
    {
        var context = scriptContext.CreateFunction(FunctionSignature);
        var tokens = new TokenCursor(cachedFunctionTokens);
        while (tokens.Current is not EOFToken)
        {
            if (Statement.ParseNextStatement(tokens, context) is { } statement) statements.Add(statement);
        }

        localCount = context.LocalCount;
        cachedFunctionTokens = [];
    }

    /// <summary>Runs the function for the app, which hands in boxed arguments and names the type that it wants back.</summary>
    internal T Execute<T>(ScriptRuntimeContext context, object?[] arguments) =>
        context.GlobalContext.Run(() => Call<T>(context, arguments, CancellationToken.None));

    /// <summary>Runs the function for the app, within a time that may be longer than what scripts normally get.</summary>
    internal T Execute<T>(ScriptRuntimeContext context, object?[] arguments, int timeoutMS, CancellationToken cancellation = default)
    {
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(cancellation);
        limit.CancelAfter(timeoutMS);
        return context.GlobalContext.Run(() => Call<T>(context, arguments, limit.Token), TimeSpan.FromMilliseconds(timeoutMS));
    }

    /// <summary>
    /// A context for one call. The caller stores the arguments in its first locals, at the parameters' types, and finds the
    /// result and what became of the parameters there after the run.
    /// </summary>
    internal FunctionRuntimeContext CreateContext(ScriptRuntimeContext scriptContext, CancellationToken cancellation = default)
    {
        Nesting.EnsureStack();
        scriptContext.GlobalContext.EnsureWithinLimits();
        return new FunctionRuntimeContext(scriptContext, localCount, cancellation);
    }

    /// <summary>Runs the body, which is turned into steps when it first runs. True if a return statement ended it.</summary>
    internal bool Run(FunctionRuntimeContext context) => (body ??= statements.GetStep())(context) == FlowState.Return;

    private T Call<T>(ScriptRuntimeContext scriptContext, object?[] arguments, CancellationToken cancellation)
    {
        if (scriptContext.GetFunction(FunctionSignature) != this)
        {
            throw new ArgumentException("The context was prepared for another script.", nameof(scriptContext));
        }
        var context = CreateContext(scriptContext, cancellation);
        BindArguments(arguments, context);
        var result = Run(context) ? context.Result.GetBoxed(FunctionSignature.ReturnType) : null;
        for (var i = 0; i < arguments.Length; i++)
        {
            var parameter = FunctionSignature.Arguments[i];
            if (parameter.ArgumentType is ArgumentType.Ref or ArgumentType.Out)
            {
                arguments[i] = context.Local(i).GetBoxed(parameter.ValueType);
            }
        }

        return Variable.TryWiden(result, typeof(T), out var wanted)
            ? (T)wanted!
            : throw new ScriptRuntimeException($"Unable to return value of type {Variable.TypeOf(result).Name} as a {typeof(T).Name}");
    }

    private void BindArguments(object?[] arguments, FunctionRuntimeContext context)
    {
        if (arguments.Length != FunctionSignature.Arguments.Count)
        {
            throw new ScriptRuntimeException(
                $"Tried to call function {FunctionSignature} with argument list: "
                + string.Join(", ", arguments.Select(argument => argument ?? "null")));
        }
        for (var i = 0; i < arguments.Length; i++)
        {
            var parameter = FunctionSignature.Arguments[i];
            var given = parameter.ArgumentType == ArgumentType.Out ? parameter.ValueType.GetDefaultValue() : arguments[i];
            if (!Variable.TryWiden(given, parameter.ValueType, out var value))
            {
                throw new ScriptRuntimeException(
                    $"Incompatible argument type for argument {parameter.IdentifierToken.Identifier}.  "
                    + $"Expected: {parameter.ValueType.Name},  Received: {Variable.TypeOf(given).Name}");
            }
            context.Local(i) = Slot.Of(parameter.ValueType, value);
        }
    }

    private void CacheExpression(TokenCursor tokens)
    {
        if (FunctionSignature.ReturnType != typeof(void)) cachedFunctionTokens.Add(new KeywordToken(tokens.Current, Keyword.Return));
        bool atEnd;
        do
        {
            atEnd = tokens.TestWithoutAdvancing(Separator.Semicolon);
            cachedFunctionTokens.Add(tokens.Current);
            tokens.CautiousAdvance(checkEOF: !atEnd);
        }
        while (!atEnd);
    }

    private void CacheBlock(TokenCursor tokens)
    {
        for (var depth = 0; depth > 0 || !tokens.TestWithoutAdvancing(Separator.CloseCurlyBoi); tokens.CautiousAdvance())
        {
            if (tokens.TestWithoutAdvancing(Separator.OpenCurlyBoi)) depth++;
            else if (tokens.TestWithoutAdvancing(Separator.CloseCurlyBoi)) depth--;
            cachedFunctionTokens.Add(tokens.Current);
        }

        tokens.CautiousAdvance(checkEOF: false);
    }
}
