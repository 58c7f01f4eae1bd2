namespace Quarl.Scripting;

/// <summary>
/// A text with expressions in it, as read: the format text holds an index in place of each expression,
/// and each expression has its own list of tokens.
/// </summary>
public sealed class InterpolatedString(TextPosition position, string formatString, IReadOnlyList<IReadOnlyList<Token>> arguments)
    : Token(position)
{
    public string FormatString { get; } = formatString;

    public IReadOnlyList<IReadOnlyList<Token>> Arguments { get; } = arguments;

    /// <summary>The tokens of the call that builds the text.</summary>
    public IEnumerable<Token> RewriteToken()
    {
        yield return new TypeToken(this, "string", typeof(string));
        yield return new OperatorToken(this, Operator.MemberAccess);
        yield return new IdentifierToken(this, nameof(string.Format));
        yield return new SeparatorToken(this, Separator.OpenParen);
        yield return new LiteralToken<string>(this, FormatString);
        yield return new SeparatorToken(this, Separator.Comma);
        yield return new KeywordToken(this, Keyword.New);
        yield return new TypeToken(this, "object[]", typeof(object[]));
        yield return new SeparatorToken(this, Separator.OpenCurlyBoi);
        for (var i = 0; i < Arguments.Count; i++)
        {
            if (i > 0) yield return new SeparatorToken(Arguments[i].FirstOrDefault() ?? this, Separator.Comma);
            foreach (var token in Arguments[i]) yield return token;
        }
        yield return new SeparatorToken(this, Separator.CloseCurlyBoi);
        yield return new SeparatorToken(this, Separator.CloseParen);
    }

    public override string ToString() =>
        $"$\"string.Format(\"{FormatString}\", {string.Join(", ", Arguments.Select(argument => string.Concat(argument)))}\"";
}
