/*
 * Compiles a script's tokens into declarations and functions, and runs those functions for the
 * app. The constructor reads the globals first and the function bodies last, so a Script that
 * exists has been parsed completely. To run it, a caller gets a ScriptRuntimeContext from
 * PrepareScript and passes it to one of the ExecuteFunction methods, which find the function by
 * name and arguments or by Id. The findings about texts and misreadings are worked out when first
 * asked for, and then kept.
 */
using Quarl.Host;

namespace Quarl.Scripting;

/// <summary>
/// A compiled script. It is prepared against the global variables of a battery run, and then its functions are called.
/// Arguments that a function takes by <c>ref</c> or <c>out</c> return in the argument array.
/// </summary>
public sealed class Script
{
    /// <summary>
    /// Holds the globals and the script's own members in the order of declaration, in which
    /// PrepareScript hands them on. Constants aren't among them.
    /// </summary>
    private readonly List<ScriptDeclaration> scriptDeclarations = [];
    private readonly List<ScriptFunction> scriptFunctions = [];
    private readonly Lazy<GlobalTexts> texts;
    /// <summary>
    /// Its factory holds on to the compilation context, whose chains are needed when somebody first
    /// asks.
    /// </summary>
    private readonly Lazy<Misreading?> misreading;

    /// <param name="expectedFunctions">The functions that the caller will run; the script must declare them.</param>
    public Script(string scriptText, TokenCursor scriptTokens, params FunctionSignature[] expectedFunctions)
    {
        // The lazy factories below and FindReadGlobals read this text again, so it must be the
        // text that the tokens came from.
        ScriptText = scriptText;
        var context = new ScriptCompilationContext();
        while (scriptTokens.Current is not EOFToken) ParseNextGlobal(scriptTokens, context);
        // The expected functions are checked by signature alone, so a missing one is reported
        // before any error from the parsing of the bodies below.
        foreach (var expected in expectedFunctions) EnsureDeclared(expected, scriptTokens.Current);
        // The bodies wait until the globals have been read, so that a function can use a variable
        // or call a function declared further down.
        foreach (var function in scriptFunctions) function.ParseFunctions(context);
        // The cursor stands at the end by now, so the tokens are read anew from the text.
        texts = new(() => new(ScriptParser.ReadTokens(ScriptText), GetDeclarations().Concat(GetDependencies())));
        misreading = new(() => Proofread(context.Chains));
    }

    public string ScriptText { get; }

    public bool HasFunction(string identifier) => GetFunctionSignatures(identifier).Any();

    public bool HasFunction(FunctionSignature signature) => GetFunctionSignatures(signature.Name).Any(signature.Matches);

    public IEnumerable<FunctionSignature> GetFunctionSignatures(string identifier) =>
        from function in scriptFunctions
        where function.FunctionSignature.Name == identifier
        select function.FunctionSignature;

    /// <summary>The function that a call with arguments of these types runs.</summary>
    public FunctionSignature GetFunctionSignature(string identifier, params Type[] argumentTypes) =>
        GetMatchingFunction(identifier, argumentTypes).FunctionSignature;

    /// <summary>The global variables that the script provides.</summary>
    public IEnumerable<KeyInfo> GetDeclarations() => GetGlobals(isExtern: false);

    /// <summary>The global variables that something else must provide before the script runs.</summary>
    public IEnumerable<KeyInfo> GetDependencies() => GetGlobals(isExtern: true);

    /// <summary>The names of the global variables whose values the script takes, wherever they come from.</summary>
    public IEnumerable<string> FindReadGlobals()
    {
        var tokens = ScriptParser.ReadTokens(ScriptText);
        // A name counts as read unless a type stands before it, as in a declaration, or a plain
        // assignment follows. In "x = y + 1;" that gives y but not x. The neighbours at i - 1 and
        // i + 1 exist because a global can't begin with an identifier, nor can the script end with
        // one.
        var read = tokens.Where((token, i) => token is IdentifierToken && tokens[i - 1] is not TypeToken
            && tokens[i + 1] is not OperatorToken { OperatorType: Operator.Assignment });
        // The match goes by name alone, so a local variable or a member with the name of a global
        // counts too. Intersect also drops duplicates.
        return read.Cast<IdentifierToken>().Select(token => token.Identifier)
            .Intersect(GetDeclarations().Concat(GetDependencies()).Select(variable => variable.Key));
    }

    /// <summary>Which texts its global variables get, and with which they are compared.</summary>
    public GlobalTexts FindTexts() => texts.Value;

    /// <summary>The first line, if there is any, that comes out otherwise than most people read it.</summary>
    public Misreading? FindMisreading() => misreading.Value;

    /// <summary>Gives the script its variables. Globals that already exist keep their values.</summary>
    public ScriptRuntimeContext PrepareScript(GlobalRuntimeContext context) =>
        context.Run(() => new ScriptRuntimeContext(context, this, scriptDeclarations));

    public void ExecuteFunction(string functionName, ScriptRuntimeContext context, params object?[] arguments) =>
        ExecuteFunction<object?>(functionName, context, arguments);

    public void ExecuteFunction(Guid functionId, ScriptRuntimeContext context, params object?[] arguments) =>
        ExecuteFunction<object?>(functionId, context, arguments);

    public T ExecuteFunction<T>(string functionName, ScriptRuntimeContext context, params object?[] arguments) =>
        GetMatchingFunction(functionName, arguments).Execute<T>(context, arguments);

    public T ExecuteFunction<T>(Guid functionId, ScriptRuntimeContext context, params object?[] arguments) =>
        GetFunction(functionId).Execute<T>(context, arguments);

    /// <summary>Ends the function with an <see cref="OperationCanceledException"/> when its time is up.</summary>
    public T ExecuteFunction<T>(string functionName, int timeoutMS, ScriptRuntimeContext context, params object?[] arguments) =>
        GetMatchingFunction(functionName, arguments).Execute<T>(context, arguments, timeoutMS);

    public Task ExecuteFunctionAsync(string functionName, int timeoutMS, ScriptRuntimeContext context, params object?[] arguments) =>
        ExecuteFunctionAsync<object?>(functionName, timeoutMS, context, arguments);

    public Task ExecuteFunctionAsync(
        string functionName, int timeoutMS, CancellationToken cancellation, ScriptRuntimeContext context, params object?[] arguments) =>
        ExecuteFunctionAsync<object?>(functionName, timeoutMS, cancellation, context, arguments);

    public Task<T> ExecuteFunctionAsync<T>(
        string functionName, int timeoutMS, ScriptRuntimeContext context, params object?[] arguments) =>
        ExecuteFunctionAsync<T>(functionName, timeoutMS, CancellationToken.None, context, arguments);

    /// <summary>
    /// Runs the function on a worker thread. Until the task has ended, nothing else may use the contexts, the global one included.
    /// </summary>
    public Task<T> ExecuteFunctionAsync<T>(
        string functionName, int timeoutMS, CancellationToken cancellation, ScriptRuntimeContext context, params object?[] arguments)
    {
        // The function is chosen before the task is made, so an unknown or ambiguous one throws at
        // the call itself and not when the task is awaited.
        var function = GetMatchingFunction(functionName, arguments);
        return RunAsync();

        // The token goes to Work.Run and also into Execute, as the function itself has to notice a
        // cancellation once it runs.
        async Task<T> RunAsync() =>
            await Work.Run(() => function.Execute<T>(context, arguments, timeoutMS, cancellation), cancellation).ConfigureAwait(false);
    }

    /// <summary>The function that a signature was made for.</summary>
    internal ScriptFunction? GetFunction(FunctionSignature signature) =>
        scriptFunctions.Find(function => function.FunctionSignature == signature);

    /// <summary>
    /// Checks the chains that parsing collected, then binds the initializers and statements while
    /// the reader listens. Binding is what brings out the calls of registered methods:
    /// RegisteredMethodOperation reports each to Proofreader.Current from its BindGetter. The bound
    /// initializers and steps aren't kept here.
    /// </summary>
    private Misreading? Proofread(IEnumerable<Chain> chains)
    {
        Proofreader reader = new(ScriptText);
        foreach (var chain in chains) reader.Check(chain);
        foreach (var declaration in scriptDeclarations) reader.Listen(() => declaration.BindInitializer());
        foreach (var statement in scriptFunctions.SelectMany(function => function.Statements)) reader.Listen(() => statement.GetStep());
        return reader.First;
    }

    /// <summary>
    /// Throws for an unknown Id, unlike the overload that takes a signature, which answers null.
    /// </summary>
    private ScriptFunction GetFunction(Guid functionId) =>
        scriptFunctions.Find(function => function.FunctionSignature.Id == functionId)
        ?? throw new ScriptRuntimeException($"Unable to find function Id {functionId}.");

    /// <summary>
    /// Null has no type of its own and is looked up as object. The other arguments count with their
    /// run-time type, not with the type of the caller's variable.
    /// </summary>
    private ScriptFunction GetMatchingFunction(string functionName, object?[] arguments) =>
        GetMatchingFunction(functionName, Array.ConvertAll(arguments, argument => argument?.GetType() ?? typeof(object)));

    /// <summary>The function whose parameters have exactly these types, else the only one that takes such values.</summary>
    private ScriptFunction GetMatchingFunction(string functionName, Type[] argumentTypes)
    {
        var overloads = scriptFunctions.FindAll(function => function.FunctionSignature.Name == functionName);
        (Type, ArgumentType)[] given = Array.ConvertAll(argumentTypes, type => (type, ArgumentType.Standard));
        // The exact match must come first. With f(int) and f(double), an int would otherwise be
        // ambiguous if it loosely fits both; this way f(int) wins. Where just f(double) exists,
        // the loose search below decides. The arguments come from outside the script and carry no
        // ref or out, so they go in as Standard.
        if (overloads.Find(function => function.FunctionSignature.MatchesArgs(given)) is { } exact) return exact;
        return overloads.FindAll(function => function.FunctionSignature.LooselyMatchesArgs(given)) switch
        {
            [] => throw new ScriptRuntimeException($"Unable to find function {functionName} for external invocation."),
            [var loose] => loose,
            _ => throw new ScriptRuntimeException(
                $"Multiple functions named {functionName} matched the argument list "
                + $"[{string.Join(", ", argumentTypes.Select(type => type.FullText()))}]"),
        };
    }

    /// <summary>
    /// OfType leaves out the MemberDeclarations, which are neither provided to others nor required
    /// from them.
    /// </summary>
    private IEnumerable<KeyInfo> GetGlobals(bool isExtern) =>
        from declaration in scriptDeclarations.OfType<GlobalDeclaration>()
        where declaration.IsExtern == isExtern
        select declaration.KeyInfo;

    /// <summary>
    /// Tells a missing name from a wrong signature. In the second case the message lists the
    /// functions that do have the name, so found holds at least one: the first check has ruled out
    /// none.
    /// </summary>
    private void EnsureDeclared(FunctionSignature expected, Token end)
    {
        if (!HasFunction(expected.Name)) throw new ScriptParsingException(end, $"Expected Function not found: {expected}");
        if (HasFunction(expected)) return;
        FunctionSignature[] found = [.. GetFunctionSignatures(expected.Name)];
        throw new ScriptParsingException(
            default,
            $"Expected Function: {expected}  Found "
            + (found.Length == 1 ? $"Function: {found[0]}" : $"Functions: [{string.Join<FunctionSignature>(", ", found)}]"));
    }

    /// <summary>
    /// Reads one constant, variable or function and leaves the cursor behind it, where the
    /// constructor's loop goes on. A leading const, extern or global decides what may follow;
    /// without them the first token must be a type.
    /// </summary>
    private void ParseNextGlobal(TokenCursor tokens, ScriptCompilationContext context)
    {
        var first = tokens.Current;
        if (tokens.TestAndConditionallyAdvance(Keyword.Const))
        {
            ParseConstant(first, tokens, context);
            return;
        }

        var isExtern = tokens.TestAndConditionallyAdvance(Keyword.Extern);
        // Extern already implies global. The second test is skipped after it, so "extern global
        // int x;" leaves the word global standing where the type is expected.
        var isGlobal = isExtern || tokens.TestAndConditionallyAdvance(Keyword.Global);
        if (!isGlobal && first is not TypeToken) throw new ScriptParsingException(first, $"Token not valid for global context: {first}.");

        // Kept for the error message, because reading the type moves the cursor on.
        var typeToken = tokens.Current;
        var type = tokens.ReadTypeAndAdvance();
        var identifier = tokens.GetTokenAndAdvance<IdentifierToken>();
        // The parenthesis tells "int f(" from "int f;". After global or extern it isn't looked
        // for, so those words can introduce variables but no functions.
        if (!isGlobal && tokens.TestWithoutAdvancing(Separator.OpenParen))
        {
            var signature = new FunctionSignature(identifier, type, ParseArgumentsDeclaration(tokens));
            // The new function gets the cursor and must move it past its body, as the loop takes
            // the next token for the start of another global. The body's statements are parsed
            // later, by ParseFunctions.
            scriptFunctions.Add(new ScriptFunction(tokens, signature, context));
            return;
        }

        // This stands after the branch for functions because void is a valid return type but not a
        // type for a variable.
        Statement.EnsureNotVoid(type, typeToken);
        var initializer = tokens.TestAndConditionallyAdvance(Operator.Assignment)
            ? Expression.ParseNextGetterExpression(tokens, context)
            : null;
        // The semicolon may be the last thing in the script, so the end of the tokens behind it
        // isn't an error.
        tokens.AssertAndAdvance(Separator.Semicolon, checkEOF: false);
        scriptDeclarations.Add(isGlobal
            ? new GlobalDeclaration(identifier, type, isExtern, initializer, context)
            : new MemberDeclaration(identifier, type, initializer, context));
    }

    /// <summary>
    /// The constant goes into the compilation context and not into scriptDeclarations, so it takes
    /// no variable at run time and doesn't appear in GetDeclarations. The source is the const
    /// keyword, where an error about the value is reported.
    /// </summary>
    private static void ParseConstant(Token source, TokenCursor tokens, ScriptCompilationContext context)
    {
        var type = tokens.ReadTypeAndAdvance();
        var identifier = tokens.GetTokenAndAdvance<IdentifierToken>();
        tokens.AssertAndAdvance(Operator.Assignment);
        var value = Expression.ParseNextGetterExpression(tokens, context);
        tokens.AssertAndAdvance(Separator.Semicolon, checkEOF: false);
        // The parsed value must itself be a literal token; a call or a variable is refused here.
        if (value is not LiteralToken literal) throw new ScriptParsingException(source, "The value of Const declarations must be constant");
        context.DeclareConstant(identifier, type, literal);
    }

    private static ArgumentData[] ParseArgumentsDeclaration(TokenCursor tokens)
    {
        var arguments = new List<ArgumentData>();
        tokens.AssertAndAdvance(Separator.OpenParen);
        // An empty list has to be caught beforehand, since the loop reads at least one parameter.
        // After a comma it reads another, so "(int a,)" fails at the closing parenthesis, where a
        // type is expected.
        if (!tokens.TestWithoutAdvancing(Separator.CloseParen))
        {
            do
            {
                arguments.Add(ParseArgumentDeclaration(tokens));
            }
            while (tokens.TestAndConditionallyAdvance(Separator.Comma));
        }

        tokens.AssertAndAdvance(Separator.CloseParen);
        return [.. arguments];
    }

    private static ArgumentData ParseArgumentDeclaration(TokenCursor tokens)
    {
        // A modifier such as ref, out or params stands before the type, so it must be read first.
        var argumentType = tokens.GetArgumentType();
        var typeToken = tokens.Current;
        var type = tokens.ReadTypeAndAdvance();
        Statement.EnsureNotVoid(type, typeToken);
        var identifier = tokens.GetTokenAndAdvance<IdentifierToken>();
        // This can be tested only once the type is known; the error points to the parameter's
        // name, which has been read by then.
        if (argumentType == ArgumentType.Params && !type.IsArray)
        {
            throw new ScriptParsingException(identifier, $"params argument must be an array. Instead found: {type.FullText()}");
        }
        return new ArgumentData(identifier, type, argumentType);
    }
}
