using Quarl.Scripting;

namespace Quarl.Parameters;

/// <summary>
/// The script of a settings group. When it fails at what a task can do without, the operator is told once in each run, and the
/// task goes on. What a stimulus rests on can't be done without.
/// </summary>
/// <param name="functions">What the script must define.</param>
internal class GroupScript(params FunctionSignature[] functions)
{
    private Script? script;
    private ScriptRuntimeContext? context;
    private bool hasFailed;

    /// <summary>Compiles the script. Faults in its text reach the caller.</summary>
    public virtual Script Parse(string text) => ScriptParser.LexAndParseScript(text, functions);

    public void Prepare(string text, GlobalRuntimeContext globalContext)
    {
        script = Parse(text);
        context = script.PrepareScript(globalContext);
        hasFailed = false;
    }

    public void Call(string function, params object?[] arguments) => Demand<object?>(function, arguments);

    /// <summary>Asks for something that decides about the stimulus. A failure ends the task.</summary>
    public T Demand<T>(string function, params object?[] arguments)
    {
        try
        {
            return Execute<T>(function, arguments);
        }
        catch (Exception failure)
        {
            throw new ScriptRuntimeException(Describe(function, failure), failure);
        }
    }

    /// <summary>Asks for something that can be replaced.</summary>
    public T Ask<T>(string function, T fallback, params object?[] arguments)
    {
        try
        {
            return Execute<T>(function, arguments);
        }
        catch (Exception failure)
        {
            if (!hasFailed) ScriptFailures.Show(HeaderOf(failure), Describe(function, failure));
            hasFailed = true;
            return fallback;
        }
    }

    private static string Describe(string function, Exception failure) =>
        $"{HeaderOf(failure)}: \"{function}\" failed{(failure.GetScriptPosition() is { } place ? $" on line {place.ShownLine}" : "")} with error: {failure.Message}.";

    private static string HeaderOf(Exception failure) => failure is ScriptRuntimeException ? "Runtime Error" : "Error";

    private T Execute<T>(string function, object?[] arguments) => script is null || context is null
        ? throw new InvalidOperationException("The script was not prepared")
        : script.ExecuteFunction<T>(function, context, arguments);
}
