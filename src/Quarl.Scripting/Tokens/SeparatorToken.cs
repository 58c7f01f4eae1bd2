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

public static class Brackets
{
    public static bool IsOpener(this Separator separator) =>
        separator is Separator.OpenParen or Separator.OpenCurlyBoi or Separator.OpenIndexer;

    public static bool IsCloser(this Separator separator) =>
        separator is Separator.CloseParen or Separator.CloseCurlyBoi or Separator.CloseIndexer;

    /// <summary>How much deeper into brackets a token leads: 1, 0 or -1.</summary>
    internal static int Depth(this Token token) =>
        token is not SeparatorToken { Separator: var separator } ? 0 : separator.IsOpener() ? 1 : separator.IsCloser() ? -1 : 0;

    /// <summary>The bracket that closes an opening one; each pair stands together in the enumeration.</summary>
    public static Separator Closer(this Separator opener) => opener + 1;
}
