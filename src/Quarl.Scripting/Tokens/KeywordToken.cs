/*
 * Defines the script's keywords and the token that carries one with its place.
 */
namespace Quarl.Scripting;

public enum Keyword
{
    If, ElseIf, Else, Switch, While, For, ForEach, In, Continue, Break, Return, Case, Default, Global, Extern, Const, New, Out, Ref, Params,
}

public sealed class KeywordToken(TextPosition position, Keyword keyword) : Token(position)
{
    public Keyword Keyword { get; } = keyword;

    /// <summary>
    /// Lowercasing turns ForEach into "foreach", but ElseIf needs a space.
    /// </summary>
    public override string ToString() => Keyword == Keyword.ElseIf ? "else if" : Keyword.ToString().ToLowerInvariant();
}
