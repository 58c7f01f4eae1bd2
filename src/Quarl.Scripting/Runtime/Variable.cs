namespace Quarl.Scripting;

/// <summary>A variable outside functions: a member of a script, or a global that scripts and the app share.</summary>
public abstract class Variable(string key, Type valueType)
{
    public string Key { get; } = key;

    /// <summary>The declared type; it never changes.</summary>
    public Type ValueType { get; } = valueType;

    /// <summary>The value, boxed.</summary>
    public abstract object? Value { get; set; }

    public static Variable Create(string key, Type valueType, object? value) =>
        BuiltInTypes.Dispatch(valueType, new Creation(key, valueType, value));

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
