namespace Quarl.Scripting;

/// <summary>The order matters: <see cref="OperatorSymbols"/> follows it, and several checks test ranges of it.</summary>
public enum Operator
{
    Assignment, Plus, Minus, Times, Divide, Modulo,
    BitwiseAnd, BitwiseOr, BitwiseXOr, BitwiseComplement, BitwiseLeftShift, BitwiseRightShift,
    PlusEquals, MinusEquals, TimesEquals, DivideEquals, ModuloEquals, Increment, Decrement, Negate, Not,
    IsEqualTo, IsNotEqualTo, IsGreaterThan, IsGreaterThanOrEqualTo, IsLessThan, IsLessThanOrEqualTo, And, Or, Ternary,
    AndEquals, OrEquals, BitwiseXOrEquals, BitwiseLeftShiftEquals, BitwiseRightShiftEquals,

    /// <summary>No operator at all.</summary>
    MAX,
    MemberAccess, Indexing,

    /// <summary>A minus before it is known whether it subtracts or negates.</summary>
    AmbiguousMinus,
}

public sealed class OperatorToken(TextPosition position, Operator operatorType) : Token(position)
{
    public Operator OperatorType { get; } = operatorType;

    public override string ToString() => OperatorType.Symbol();
}

public static class OperatorSymbols
{
    private static readonly string[] Symbols =
    [
        "=", "+", "-", "*", "/", "%", "&", "|", "^", "~", "<<", ">>",
        "+=", "-=", "*=", "/=", "%=", "++", "--", "-", "!",
        "==", "!=", ">", ">=", "<", "<=", "&&", "||", "?",
        "&=", "|=", "^=", "<<=", ">>=",
        "", ".", "[]", "-",
    ];

    public static string Symbol(this Operator operatorType) => Symbols[(int)operatorType];
}
