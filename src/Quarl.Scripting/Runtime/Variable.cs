namespace Quarl.Scripting;

/// <summary>The name and the type of a global variable.</summary>
public readonly record struct KeyInfo(Type ValueType, string Key);

/// <summary>A variable outside functions: a member of a script, or a global that scripts and the app share.</summary>
public abstract class Variable(string key, Type valueType)
{
    public string Key { get; } = key;

    /// <summary>The declared type; it never changes.</summary>
    public Type ValueType { get; } = valueType;

    /// <summary>The value, boxed. It must fit the type as it is.</summary>
    public abstract object? Value { get; set; }

    public static Variable Create(string key, Type valueType, object? value) =>
        BuiltInTypes.Dispatch(valueType, new Creation(key, valueType, value));

    /// <summary>The type that messages name for a value.</summary>
    internal static Type TypeOf(object? value) => value?.GetType() ?? typeof(NullLiteralToken);

    /// <summary>Turns a value into one of another type, unless that type doesn't take such values.</summary>
    internal static bool TryWiden(object? value, Type type, out object? widened)
    {
        widened = value;
        if (value is null) return !type.IsValueType;
        if (type.IsInstanceOfType(value)) return true;
        if (!type.AssignableOrConvertibleFromType(value.GetType())) return false;
        widened = new ConstantToken(default, value, value.GetType()).GetBoxed(type)(null!);
        return true;
    }

    /// <summary>Stores a value, widened where needed. False if the type doesn't take it.</summary>
    internal bool TrySet(object? value)
    {
        if (!TryWiden(value, ValueType, out var widened)) return false;
        Value = widened;
        return true;
    }

    private readonly struct Creation(string key, Type valueType, object? value) : ITypeAction<Variable>
    {
        public Variable Run<T>() => new Variable<T>(key, valueType, (T)value!);
    }
}

/// <summary>Scripts read and write its content directly, at the type that <see cref="BuiltInTypes.Dispatch"/> leads to.</summary>
public sealed class Variable<T>(string key, Type valueType, T content) : Variable(key, valueType)
{
    public T Content = content;

    public override object? Value
    {
        get => Content;
        set => Content = (T)value!;
    }
}
