namespace Quarl.Scripting;

public static class ScriptParser
{
    private static readonly TimeSpan TimeBudget = TimeSpan.FromSeconds(10);

    /// <summary>Compiles a script.</summary>
    /// <param name="expectedFunctions">The functions that the caller will run; the script must declare them.</param>
    public static Script LexAndParseScript(string script, params FunctionSignature[] expectedFunctions) =>
        Compile(script, TimeBudget, expectedFunctions);

    internal static Script Compile(string script, TimeSpan budget, params FunctionSignature[] expectedFunctions) =>
        CompileTime.Limit(budget, () => new Script(script, new TokenCursor(ReadTokens(script)), expectedFunctions));

    /// <summary>The tokens of a script as the parser takes them, up to and including the end of the text.</summary>
    public static List<Token> ReadTokens(string script) => TokenPasses.Run(new GeneralScriptReader(script).GetTokens());
}
