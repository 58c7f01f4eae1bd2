namespace Quarl.Scripting;

/// <summary>A place in a script's text; both numbers count from 0.</summary>
public readonly record struct TextPosition(int Line, int Column)
{
    /// <summary>The line as editors number it.</summary>
    public int ShownLine => Line + 1;

    /// <summary>The column as editors number it.</summary>
    public int ShownColumn => Column + 1;

    /// <summary>What is made from a token stands where that token stands.</summary>
    public static implicit operator TextPosition(Token? source) => source?.Position ?? default;
}

/// <summary>The smallest piece of script text that means something. Its text form appears in error messages.</summary>
public abstract class Token(TextPosition position)
{
    public TextPosition Position { get; } = position;
}

public sealed class EOFToken(TextPosition position) : Token(position)
{
    public override string ToString() => "EOF";
}

public abstract class CommentToken(TextPosition position, string comment) : Token(position)
{
    /// <summary>The text without its delimiters.</summary>
    public string Comment { get; } = comment;
}

public sealed class BlockCommentToken(TextPosition position, string comment) : CommentToken(position, comment)
{
    public override string ToString() => $"/*{Comment}*/";
}

public sealed class InlineCommentToken(TextPosition position, string comment) : CommentToken(position, comment)
{
    public override string ToString() => $"//{Comment}";
}
