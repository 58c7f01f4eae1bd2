using Quarl.Host;
using Quarl.Scripting;

namespace Quarl.Parameters;

/// <summary>
/// The script of a settings group. Nothing that goes wrong while it runs reaches the task: the operator is told, and the caller
/// goes on with a fallback.
/// </summary>
/// <param name="functions">What the script must define.</param>
internal class GroupScript(params FunctionSignature[] functions)
{
    private Script? script;
    private ScriptRuntimeContext? context;

    /// <summary>Compiles the script. Faults in its text reach the caller.</summary>
    public virtual Script Parse(string text) => ScriptParser.LexAndParseScript(text, functions);

    public void Prepare(string text, GlobalRuntimeContext globalContext)
    {
        script = Parse(text);
        context = script.PrepareScript(globalContext);
    }

    public void Call(string function, params object?[] arguments) => Ask<object?>(function, null, arguments);

    public T Ask<T>(string function, T fallback, params object?[] arguments)
    {
        try
        {
            if (script is null || context is null) throw new InvalidOperationException("The script was not prepared");
            return script.ExecuteFunction<T>(function, context, arguments);
        }
        catch (Exception failure)
        {
            var isScripts = failure is ScriptRuntimeException;
            var header = isScripts ? "Runtime Error" : "Error";
            var message = $"{header}: \"{function}\" failed with error: {failure.Message}.";
            Log.Error(message, isScripts ? null : failure);
            ScriptFailures.Show(header, message);
            return fallback;
        }
    }
}
