using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>The script of a stage. It is compiled when somebody first needs it, and anew after an edit.</summary>
/// <param name="function">The one function that the stage calls.</param>
internal sealed class StageScript(FunctionSignature function)
{
    private Script? compiled;

    /// <summary>Faults in the text reach the caller.</summary>
    public Script Parse(string text) =>
        compiled?.ScriptText == text ? compiled : compiled = ScriptParser.LexAndParseScript(text, function);

    public ScriptRuntimeContext Prepare(string text, GlobalRuntimeContext globalContext) => Parse(text).PrepareScript(globalContext);

    public T Call<T>(string text, ScriptRuntimeContext context) => Parse(text).ExecuteFunction<T>(function.Name, context);

    /// <summary>Tells the user where a fault in the text is.</summary>
    public bool IsValid(string text)
    {
        if (text.Length == 0) return false;
        try
        {
            Parse(text);
            return true;
        }
        catch (ScriptParsingException fault)
        {
            ModalDialog.ShowSimpleModal(
                ModalDialog.Mode.Accept, "Parsing Error", $"A parsing error occurred on Line {fault.Line}, Column {fault.Column}:\n{fault.Message}");
            return false;
        }
    }
}
