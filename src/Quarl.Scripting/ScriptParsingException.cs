namespace Quarl.Scripting;

/// <summary>
/// A script that can't be compiled. Its message counts lines and columns from 0, as tokens do; what people read about it, from 1.
/// </summary>
public sealed class ScriptParsingException : Exception
{
    public ScriptParsingException(TextPosition position, string message, Exception? cause = null)
        : base($"Script parsing exception on Line {position.Line}, Column {position.Column}: {message}", cause) =>
        (Position, Reason) = (position, message);

    /// <param name="message">Names other places too, and is told whether they count from 0 or from 1.</param>
    public ScriptParsingException(TextPosition position, Func<int, string> message) : this(position, message(0)) => Reason = message(1);

    public TextPosition Position { get; }

    /// <summary>The message for people, without the place.</summary>
    public string Reason { get; }
}
