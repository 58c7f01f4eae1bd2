namespace Quarl.Scripting;

/// <summary>Compiles scripts: the reader's tokens pass through <see cref="TokenPasses"/> on their way to the parser.</summary>
public static class ScriptParser
{
    /// <param name="expectedFunctions">The functions that the caller will run; the script must declare them.</param>
    public static Script LexAndParseScript(string script, params FunctionSignature[] expectedFunctions) =>
        new(script, new TokenCursor(ReadTokens(script)), expectedFunctions);

    /// <summary>The tokens of a script as the parser takes them.</summary>
    public static IEnumerable<Token> ReadTokens(string script) =>
        new GeneralScriptReader(script).GetTokens()
            .ExpandInterpolatedStrings()
            .DropComments()
            .HandleArrays()
            .HandleElseIf()
            .HandleAmbiguousMinus()
            .CheckParens()
            .HandleGenericTypeArguments()
            .HandleCasting();
}
