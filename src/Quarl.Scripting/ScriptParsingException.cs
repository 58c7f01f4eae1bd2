namespace Quarl.Scripting;

/// <summary>A fault in the text or the meaning of a script, found while it is compiled.</summary>
public sealed class ScriptParsingException(TextPosition position, string message, Exception? cause = null)
    : Exception($"Script parsing exception on Line {position.Line}, Column {position.Column}: {message}", cause)
{
    public int Line => position.Line;

    public int Column => position.Column;
}
