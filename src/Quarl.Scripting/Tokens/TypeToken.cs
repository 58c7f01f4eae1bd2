namespace Quarl.Scripting;

public sealed class TypeToken(TextPosition position, string alias, Type type) : Token(position)
{
    /// <summary>The type as the script writes it.</summary>
    public string Alias { get; } = alias;

    public Type Type { get; } = type;

    /// <summary>The types that were written in angle brackets after the name.</summary>
    public Type[]? GenericArguments { get; private set; }

    public void ApplyGenericArguments(IEnumerable<Type> types)
    {
        if (GenericArguments != null)
            throw new ScriptParsingException(
                this, $"Attempted to apply generic arguments to type that already had generic arguments: {this}");
        GenericArguments = [.. types];
    }

    /// <summary>The type that the token denotes, generic arguments included.</summary>
    public Type BuildType()
    {
        if (GenericArguments == null)
            return Type;
        if (!Type.IsGenericTypeDefinition || Type.GetGenericArguments().Length != GenericArguments.Length)
            throw new ScriptParsingException(this, $"Type {Alias} does not take {GenericArguments.Length} generic arguments.");
        return Type.MakeGenericType(GenericArguments);
    }

    public override string ToString() => Type.FullText();
}

/// <summary>A type name in parentheses, before the value that it converts.</summary>
public sealed class CastingOperationToken(TextPosition position, Type type) : Token(position)
{
    public Type Type { get; } = type;

    public override string ToString() => Type.FullText();
}
