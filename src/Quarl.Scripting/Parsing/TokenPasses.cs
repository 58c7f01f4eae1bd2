namespace Quarl.Scripting;

/// <summary>
/// What the reader can't decide from one token alone. Each pass rewrites the stream while it is pulled and looks back at a
/// few tokens at most.
/// </summary>
internal static class TokenPasses
{
    /// <summary>Replaces every text with expressions in it by the call that builds it, at every depth.</summary>
    public static IEnumerable<Token> ExpandInterpolatedStrings(this IEnumerable<Token> tokens)
    {
        foreach (Token token in tokens)
        {
            if (token is not InterpolatedString interpolated)
            {
                yield return token;
                continue;
            }

            var pending = new Stack<IEnumerator<Token>>([interpolated.RewriteToken().GetEnumerator()]);
            while (pending.TryPeek(out IEnumerator<Token>? inner))
            {
                if (!inner.MoveNext())
                    pending.Pop();
                else if (inner.Current is InterpolatedString nested)
                    pending.Push(nested.RewriteToken().GetEnumerator());
                else
                    yield return inner.Current;
            }
        }
    }

    public static IEnumerable<Token> DropComments(this IEnumerable<Token> tokens)
    {
        foreach (Token token in tokens)
        {
            if (token is not CommentToken)
                yield return token;
        }
    }

    /// <summary>Joins a type and the empty brackets after it into one type.</summary>
    public static IEnumerable<Token> HandleArrays(this IEnumerable<Token> tokens)
    {
        TypeToken? type = null;
        Token? opener = null;
        foreach (Token token in tokens)
        {
            Separator? separator = (token as SeparatorToken)?.Separator;
            if (opener != null && separator == Separator.CloseIndexer)
            {
                type = type!.MakeArray();
                opener = null;
                continue;
            }

            if (type != null && opener == null && separator == Separator.OpenIndexer)
            {
                opener = token;
                continue;
            }

            if (type != null)
                yield return type;
            if (opener != null)
                yield return opener;
            opener = null;
            type = token as TypeToken;
            if (type == null)
                yield return token;
        }
    }

    /// <summary>Makes one keyword of <c>else</c> and the <c>if</c> after it.</summary>
    public static IEnumerable<Token> HandleElseIf(this IEnumerable<Token> tokens)
    {
        KeywordToken? pendingElse = null;
        foreach (Token token in tokens)
        {
            var keyword = token as KeywordToken;
            if (pendingElse != null && keyword?.Keyword == Keyword.If)
            {
                pendingElse = null;
                yield return new KeywordToken(token, Keyword.ElseIf);
                continue;
            }

            if (pendingElse != null)
                yield return pendingElse;
            pendingElse = keyword?.Keyword == Keyword.Else ? keyword : null;
            if (pendingElse == null)
                yield return token;
        }
    }

    /// <summary>A minus after something that can be a value subtracts; everywhere else it is a sign.</summary>
    public static IEnumerable<Token> HandleAmbiguousMinus(this IEnumerable<Token> tokens)
    {
        Token? previous = null;
        foreach (Token token in tokens)
        {
            if (token is OperatorToken { OperatorType: Operator.AmbiguousMinus })
            {
                bool subtracts = previous is LiteralToken or IdentifierToken or TypeToken
                    or SeparatorToken { Separator: Separator.CloseParen or Separator.CloseIndexer };
                yield return new OperatorToken(token, subtracts ? Operator.Minus : Operator.Negate);
            }
            else
            {
                yield return token;
            }

            previous = token;
        }
    }

    /// <summary>Checks that brackets close in the right order. A bracket that nobody closes is missed by whoever parses it.</summary>
    public static IEnumerable<Token> CheckParens(this IEnumerable<Token> tokens)
    {
        var closers = new Stack<Separator>();
        foreach (Token token in tokens)
        {
            if (token is SeparatorToken { Separator: var separator })
            {
                if (separator.IsOpener())
                {
                    closers.Push(separator.Closer());
                }
                else if (separator.IsCloser())
                {
                    if (!closers.TryPop(out Separator expected))
                        throw new ScriptParsingException(token, $"Unmatched CloseParen: {separator}");
                    if (separator != expected)
                        throw new ScriptParsingException(token, $"Unexpected separator {separator}.  Expected separator: {expected}");
                }
            }

            yield return token;
        }
    }

    /// <summary>
    /// Attaches the types in angle brackets to the name before them. What turns out to be a comparison is given back as it was.
    /// </summary>
    public static IEnumerable<Token> HandleGenericTypeArguments(this IEnumerable<Token> tokens)
    {
        using IEnumerator<Token> stream = tokens.GetEnumerator();
        stream.MoveNext();
        while (stream.Current is not EOFToken)
        {
            Token token = stream.Current;
            stream.MoveNext();
            if (token is not (IdentifierToken or TypeToken) || !IsOperator(stream.Current, Operator.IsLessThan))
            {
                yield return token;
                continue;
            }

            foreach (Token collapsed in CollapseGenericArguments(token, stream))
                yield return collapsed;
        }

        yield return stream.Current;
    }

    /// <summary>
    /// Reads a list of type arguments, standing on its opening bracket. The result is the name alone if the list is whole,
    /// else the name and all tokens that were read.
    /// </summary>
    private static List<Token> CollapseGenericArguments(Token target, IEnumerator<Token> stream)
    {
        Nesting.EnsureStack();
        var read = new List<Token> { target };
        var types = new List<Type>();
        do
        {
            read.Add(stream.Current);
            stream.MoveNext();
            if (stream.Current is not TypeToken argument)
                return read;
            stream.MoveNext();
            if (IsOperator(stream.Current, Operator.IsLessThan))
            {
                List<Token> inner = CollapseGenericArguments(argument, stream);
                read.AddRange(inner);
                if (inner.Count > 1)
                    return read;
            }
            else
            {
                read.Add(argument);
            }

            types.Add(argument.BuildType());
        }
        while (stream.Current is SeparatorToken { Separator: Separator.Comma });

        if (!IsOperator(stream.Current, Operator.IsGreaterThan))
            return read;
        stream.MoveNext();
        if (target is TypeToken type)
            type.ApplyGenericArguments(types);
        else
            ((IdentifierToken)target).ApplyGenericArguments(types);
        return [target];
    }

    /// <summary>Makes one cast of a type in parentheses.</summary>
    public static IEnumerable<Token> HandleCasting(this IEnumerable<Token> tokens)
    {
        Token? opener = null;
        TypeToken? type = null;
        foreach (Token token in tokens)
        {
            if (type != null && token is SeparatorToken { Separator: Separator.CloseParen })
            {
                yield return new CastingOperationToken(type, type.BuildType());
                opener = type = null;
                continue;
            }

            if (opener != null && type == null && token is TypeToken typeToken)
            {
                type = typeToken;
                continue;
            }

            if (opener != null)
                yield return opener;
            if (type != null)
                yield return type;
            type = null;
            opener = token is SeparatorToken { Separator: Separator.OpenParen } ? token : null;
            if (opener == null)
                yield return token;
        }
    }

    private static bool IsOperator(Token token, Operator operatorType) =>
        token is OperatorToken { OperatorType: var found } && found == operatorType;
}
