namespace Quarl.Scripting;

/// <summary>
/// Settles what the reader can't decide from one token alone. Each rule waits for the token that completes its pattern and then
/// looks back at the tokens before it.
/// </summary>
internal sealed class TokenPasses
{
    private readonly List<Token> tokens = [];
    private readonly Stack<Separator> closers = new();

    public static List<Token> Run(IEnumerable<Token> source)
    {
        var passes = new TokenPasses();
        foreach (var token in source) passes.Add(token);
        return passes.tokens;
    }

    private void Add(Token token)
    {
        switch (token)
        {
            case CommentToken:
                break;
            case InterpolatedString interpolated:
                foreach (var part in interpolated.RewriteToken()) Add(part);
                break;
            case SeparatorToken separator:
                CheckParens(separator);
                tokens.Add(separator.Separator switch
                {
                    Separator.CloseIndexer => HandleArrays(separator),
                    Separator.CloseParen => HandleCasting(separator),
                    _ => separator,
                });
                break;
            case OperatorToken { OperatorType: Operator.AmbiguousMinus }:
                tokens.Add(HandleAmbiguousMinus(token));
                break;
            case OperatorToken { OperatorType: Operator.IsGreaterThan }:
                tokens.Add(HandleGenericTypeArguments(token));
                break;
            case KeywordToken { Keyword: Keyword.If }:
                tokens.Add(HandleElseIf(token));
                break;
            default:
                tokens.Add(token);
                break;
        }
    }

    /// <summary>Checks that brackets close in the right order. One that nobody closes is missed by whoever parses it.</summary>
    private void CheckParens(SeparatorToken token)
    {
        var separator = token.Separator;
        if (separator.IsOpener()) closers.Push(separator.Closer());
        if (!separator.IsCloser()) return;
        if (!closers.TryPop(out var expected)) throw new ScriptParsingException(token, $"Unmatched CloseParen: {separator}");
        if (separator != expected)
        {
            throw new ScriptParsingException(token, $"Unexpected separator {separator}.  Expected separator: {expected}");
        }
    }

    /// <summary>Joins a type and the empty brackets after it into one type.</summary>
    private Token HandleArrays(Token closer)
    {
        if (tokens is not [.., TypeToken { GenericArguments: null } item, SeparatorToken { Separator: Separator.OpenIndexer }])
        {
            return closer;
        }
        RemoveLast(2);
        return item.MakeArray();
    }

    /// <summary>Makes one cast of a type in parentheses.</summary>
    private Token HandleCasting(Token closer)
    {
        if (tokens is not [.., SeparatorToken { Separator: Separator.OpenParen }, TypeToken type]) return closer;
        RemoveLast(2);
        return new CastingOperationToken(type, type.BuildType());
    }

    /// <summary>Makes one keyword of <c>else</c> and the <c>if</c> after it.</summary>
    private Token HandleElseIf(Token token)
    {
        if (tokens is not [.., KeywordToken { Keyword: Keyword.Else }]) return token;
        RemoveLast(1);
        return new KeywordToken(token, Keyword.ElseIf);
    }

    /// <summary>A minus after something that can end a value subtracts; everywhere else it is a sign.</summary>
    private OperatorToken HandleAmbiguousMinus(Token token)
    {
        var subtracts = tokens is [.., LiteralToken or IdentifierToken or TypeToken or CastingOperationToken
            or SeparatorToken { Separator: Separator.CloseParen or Separator.CloseIndexer }];
        return new OperatorToken(token, subtracts ? Operator.Minus : Operator.Negate);
    }

    /// <summary>
    /// Attaches the types in angle brackets to the name before them. Everything else that ends like this is a comparison.
    /// </summary>
    private Token HandleGenericTypeArguments(Token closer)
    {
        var opener = tokens.Count;
        do
        {
            opener -= 2;
            if (opener < 1 || tokens[opener + 1] is not TypeToken) return closer;
        }
        while (tokens[opener] is SeparatorToken { Separator: Separator.Comma });

        if (tokens[opener] is not OperatorToken { OperatorType: Operator.IsLessThan }) return closer;
        var target = tokens[opener - 1];
        var types = tokens.Skip(opener).OfType<TypeToken>().Select(type => type.BuildType());
        if (target is TypeToken typeToken) typeToken.ApplyGenericArguments(types);
        else if (target is IdentifierToken identifier) identifier.ApplyGenericArguments(types);
        else return closer;
        RemoveLast(tokens.Count - opener + 1);
        return target;
    }

    private void RemoveLast(int count) => tokens.RemoveRange(tokens.Count - count, count);
}
