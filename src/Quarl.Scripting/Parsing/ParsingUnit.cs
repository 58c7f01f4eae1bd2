namespace Quarl.Scripting;

/// <summary>A member as an expression names it; without arguments it is a field or a property.</summary>
internal sealed record MemberAccess(string Identifier, InvocationArgument[]? Arguments, Type[]? GenericMethodArguments);

/// <summary>
/// A piece of an expression that is not reduced yet: a bare token, a finished node, or an access to whatever stands before it.
/// </summary>
internal sealed class ParsingUnit(Token firstToken, Operator operatorType = Operator.MAX)
{
    /// <summary>Where the piece begins; failures are reported there.</summary>
    public Token FirstToken { get; } = firstToken;

    /// <summary><see cref="Operator.MAX"/> for everything that is no operator.</summary>
    public Operator OperatorType { get; } = operatorType;

    public IExpression? Expression { get; private init; }

    public IValueGetter? AsValueGetter => Expression as IValueGetter;

    public IValue? AsValue => Expression as IValue;

    /// <summary>The token, if the piece is nothing else: a type, a cast, an operator or a stray keyword.</summary>
    public Token? BareToken { get; private init; }

    /// <summary>The index of an access in square brackets.</summary>
    public IValueGetter? Index { get; private init; }

    public MemberAccess? Member { get; private init; }

    public static ParsingUnit Of(Token token) =>
        new(token, (token as OperatorToken)?.OperatorType ?? Operator.MAX) { BareToken = token };

    public static ParsingUnit Of(Token firstToken, IExpression? expression) => new(firstToken) { Expression = expression };

    public static ParsingUnit Of(Token firstToken, MemberAccess member) => new(firstToken, Operator.MemberAccess) { Member = member };

    public static ParsingUnit OfIndex(Token firstToken, IValueGetter index) => new(firstToken, Operator.Indexing) { Index = index };
}
