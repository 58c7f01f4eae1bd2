namespace Quarl.Scripting;

public enum Separator
{
    Colon, Semicolon, Comma, Arrow, OpenParen, CloseParen, OpenCurlyBoi, CloseCurlyBoi, OpenIndexer, CloseIndexer,
}

public sealed class SeparatorToken(TextPosition position, Separator separator) : Token(position)
{
    private static readonly string[] Texts = [":", ";", ",", "=>", "(", ")", "{", "}", "[", "]"];

    public Separator Separator { get; } = separator;

    public override string ToString() => Texts[(int)Separator];
}
