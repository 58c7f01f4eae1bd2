namespace Quarl.Scripting;

/// <summary>
/// Reads tokens, forward only. <see cref="Current"/> is the first token that nobody has consumed yet.
/// Every advance fails where the script ends too early; callers clear <c>checkEOF</c> only after a semicolon or a closing
/// brace, the only tokens with which a script may end.
/// </summary>
/// <param name="tokens">At least one token; the last one marks the end.</param>
public sealed class TokenCursor(List<Token> tokens)
{
    private int index;

    public Token Current { get; private set; } = tokens[0];

    public void CautiousAdvance(bool checkEOF = true)
    {
        if (index + 1 == tokens.Count) throw EndedUnexpectedly();
        CompileTime.EnsureLeft(Current);
        Current = tokens[++index];
        if (checkEOF && Current is EOFToken) throw EndedUnexpectedly();
    }

    public bool TestWithoutAdvancing(Separator separator) => Current is SeparatorToken token && token.Separator == separator;

    public bool TestWithoutAdvancing(Keyword keyword) => Current is KeywordToken token && token.Keyword == keyword;

    public bool TestWithoutAdvancing(Operator operatorType) =>
        Current is OperatorToken token && token.OperatorType == operatorType;

    public bool TestAndConditionallyAdvance(Separator separator, bool checkEOF = true) =>
        AdvanceIf(TestWithoutAdvancing(separator), checkEOF);

    public bool TestAndConditionallyAdvance(Keyword keyword) => AdvanceIf(TestWithoutAdvancing(keyword));

    public bool TestAndConditionallyAdvance(Operator operatorType) => AdvanceIf(TestWithoutAdvancing(operatorType));

    public void AssertAndAdvance(Separator separator, bool checkEOF = true)
    {
        if (!TestAndConditionallyAdvance(separator, checkEOF)) throw Expected(separator);
    }

    public void AssertAndAdvance(Keyword keyword)
    {
        if (!TestAndConditionallyAdvance(keyword)) throw Expected(keyword);
    }

    public void AssertAndAdvance(Operator operatorType)
    {
        if (!TestAndConditionallyAdvance(operatorType)) throw Expected(operatorType);
    }

    /// <summary>The current token, which must be a <typeparamref name="T"/>.</summary>
    public T GetTokenWithoutAdvancing<T>() where T : Token => Current as T ?? throw Expected(typeof(T).Name);

    public T GetTokenAndAdvance<T>() where T : Token
    {
        var token = GetTokenWithoutAdvancing<T>();
        CautiousAdvance();
        return token;
    }

    /// <summary>A name. Members may be named like a registered type, so the name of one counts too.</summary>
    public IdentifierToken GetIdentifierAndAdvance()
    {
        var identifier = Current switch
        {
            IdentifierToken token => token,
            TypeToken token => new IdentifierToken(token, token.Alias, token.GenericArguments),
            _ => throw new ScriptParsingException(Current, $"Expected IdentifierToken or TypeToken but found: {Current}"),
        };
        CautiousAdvance();
        return identifier;
    }

    /// <summary>The keyword that may stand before an argument.</summary>
    public ArgumentType GetArgumentType()
    {
        var argumentType = (Current as KeywordToken)?.Keyword switch
        {
            Keyword.In => ArgumentType.In,
            Keyword.Ref => ArgumentType.Ref,
            Keyword.Out => ArgumentType.Out,
            Keyword.Params => ArgumentType.Params,
            _ => ArgumentType.Standard,
        };
        AdvanceIf(argumentType != ArgumentType.Standard);
        return argumentType;
    }

    public Type ReadTypeAndAdvance()
    {
        if (Current is not TypeToken token)
        {
            throw new ScriptParsingException(Current, $"Expected a Type keyword, but instead found: {Current}");
        }
        var type = token.BuildType();
        CautiousAdvance();
        return type;
    }

    private bool AdvanceIf(bool condition, bool checkEOF = true)
    {
        if (condition) CautiousAdvance(checkEOF);
        return condition;
    }

    private ScriptParsingException Expected(object expected) => new(Current, $"Expected {expected} but found: {Current}");

    private ScriptParsingException EndedUnexpectedly() => new(Current, $"Script ended unexpectedly: {Current}");
}
