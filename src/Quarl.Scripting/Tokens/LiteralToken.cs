namespace Quarl.Scripting;

/// <summary>A value that is known while the script is compiled. It stands in the expression tree as it is.</summary>
public abstract class LiteralToken(TextPosition position, Type valueType) : Token(position), IValueGetter
{
    public Type ValueType { get; } = valueType;

    public OperatorToken? Quotient { get; init; }

    /// <summary>The value, boxed.</summary>
    public abstract object? Value { get; }

    public Type GetValueType() => ValueType;

    public abstract Delegate BindGetter();

    public Exception Refusal(Type requested) =>
        new ScriptParsingException(this, $"Tried to use a {ValueType.Name} literal as {requested.Name}");

    /// <summary>The literal as a constant is declared to hold it. Unlike anywhere else, this may round it or parse its text.</summary>
    public LiteralToken ConvertTo(Type type)
    {
        if (type.IsAssignableFrom(ValueType)) return this;
        try
        {
            return new ConstantToken(this, ValueText.ConvertTo(type, Value), type);
        }
        catch (Exception exception) when (exception is InvalidCastException or FormatException or OverflowException)
        {
            throw new ScriptParsingException(this, exception.Message, exception);
        }
    }

    public override string ToString() => ValueText.Of(Value) ?? "";
}

/// <summary>A number, a text or a truth value as the script spells it.</summary>
public sealed class LiteralToken<TLiteral>(TextPosition position, TLiteral value) : LiteralToken(position, typeof(TLiteral))
    where TLiteral : notnull
{
    private readonly TLiteral value = value;

    public override object Value => value;

    public override Delegate BindGetter()
    {
        var constant = value;
        return (Getter<TLiteral>)(_ => constant);
    }
}

/// <summary>A declared constant where it is used, or the result of an operation on literals.</summary>
public sealed class ConstantToken(TextPosition position, object? value, Type valueType) : LiteralToken(position, valueType)
{
    public override object? Value { get; } = value;

    public override Delegate BindGetter() => BuiltInTypes.Dispatch(ValueType, new Constant(Value));
}

/// <summary>The word <c>null</c>. This class is also the type of its value, which fits every type that may be null.</summary>
public sealed class NullLiteralToken(TextPosition position) : LiteralToken(position, typeof(NullLiteralToken))
{
    public override object? Value => null;

    public override Delegate BindGetter() => (Getter<object?>)(_ => null);

    public override string ToString() => typeof(NullLiteralToken).FullText();
}

/// <summary>A named value of an enumeration.</summary>
public sealed class EnumValueToken : LiteralToken
{
    public EnumValueToken(TextPosition position, object value, Type valueType) : base(position, valueType)
    {
        if (!valueType.IsEnum)
        {
            throw new ScriptParsingException(position, $"EnumValueToken must be for an Enum type: received {valueType.FullText()}");
        }
        Value = value;
    }

    public override object Value { get; }

    public override Delegate BindGetter() => BuiltInTypes.Dispatch(ValueType, new Constant(Value));

    public override string ToString() => $"{ValueType.Name}.{Value}";
}

file readonly struct Constant(object? value) : ITypeAction<Delegate>
{
    public Delegate Run<T>()
    {
        var constant = (T)value!;
        return (Getter<T>)(_ => constant);
    }
}
