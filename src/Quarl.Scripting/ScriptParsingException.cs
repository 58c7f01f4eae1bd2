namespace Quarl.Scripting;

/// <summary>A fault in the text or the meaning of a script, found while it is compiled.</summary>
public sealed class ScriptParsingException(TextPosition position, string message, Exception? cause = null)
    : Exception($"Script parsing exception on Line {position.ShownLine}, Column {position.Column}: {message}", cause)
{
    public TextPosition Position => position;

    /// <summary>The message without the place.</summary>
    public string Reason => message;
}
