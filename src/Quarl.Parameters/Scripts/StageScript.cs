using Quarl.Scripting;

namespace Quarl.Parameters;

/// <summary>
/// The script of a battery stage, or of its condition. It is compiled when somebody first needs it, and anew after an edit.
/// Whatever goes wrong reaches the caller.
/// </summary>
/// <param name="function">The one function that the stage calls.</param>
public sealed class StageScript(FunctionSignature function)
{
    private Script? script;

    public Script Parse(string text)
    {
        if (script?.ScriptText != text) script = ScriptParser.LexAndParseScript(text, function);
        return script;
    }

    /// <summary>Gives the script its variables. What it keeps between calls lives in the result.</summary>
    public ScriptRuntimeContext Prepare(string text, GlobalRuntimeContext globalContext) => Parse(text).PrepareScript(globalContext);

    public T Call<T>(string text, ScriptRuntimeContext context) => Parse(text).ExecuteFunction<T>(function.Name, context);

    public T Call<T>(string text, GlobalRuntimeContext globalContext) => Call<T>(text, Prepare(text, globalContext));

    /// <summary>Why the text is no script, if it isn't.</summary>
    public SettingsFault? FindFault(string text)
    {
        if (text.Length == 0) return "There is no script.";
        try
        {
            Parse(text);
            return null;
        }
        catch (ScriptParsingException fault)
        {
            return $"A parsing error occurred on Line {fault.Position.ShownLine}, Column {fault.Position.ShownColumn}:\n{fault.Reason}";
        }
    }
}
