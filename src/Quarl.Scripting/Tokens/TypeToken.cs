namespace Quarl.Scripting;

public sealed class TypeToken(TextPosition position, string alias, Type type) : Token(position)
{
    private const int DeepestNesting = 16;

    /// <summary>The type as the script writes it.</summary>
    public string Alias { get; } = alias;

    public Type Type { get; } = type;

    /// <summary>The types that were written in angle brackets after the name.</summary>
    public Type[]? GenericArguments { get; private set; }

    public void ApplyGenericArguments(IEnumerable<Type> types)
    {
        if (GenericArguments is not null)
        {
            throw new ScriptParsingException(
                this, $"Attempted to apply generic arguments to type that already had generic arguments: {this}");
        }
        GenericArguments = [.. types];
    }

    /// <summary>The type that the token denotes, generic arguments included.</summary>
    public Type BuildType()
    {
        var expected = Type.IsGenericTypeDefinition ? Type.GetGenericArguments().Length : 0;
        var given = GenericArguments?.Length ?? 0;
        if (expected != given)
        {
            throw new ScriptParsingException(this, $"Type {Alias} takes {expected} generic arguments, but found {given}.");
        }
        if (given == 0) return Type;
        foreach (var argument in GenericArguments!) EnsureItemType(argument);
        return Type.MakeGenericType(GenericArguments);
    }

    /// <summary>The token for an array of this type.</summary>
    public TypeToken MakeArray()
    {
        var item = BuildType();
        EnsureItemType(item);
        return new TypeToken(this, Alias + "[]", item.MakeArrayType());
    }

    public override string ToString() => Type.FullText();

    /// <summary>The runtime itself fails, and not gently, when types nest by the thousand.</summary>
    private void EnsureItemType(Type item)
    {
        if (item == typeof(void) || NestingOf(item) >= DeepestNesting)
        {
            throw new ScriptParsingException(this, $"Type {Alias} can't hold items of type {item.Name}.");
        }
    }

    private static int NestingOf(Type type) =>
        type.IsArray ? 1 + NestingOf(type.GetElementType()!)
        : type.IsGenericType ? 1 + type.GetGenericArguments().Max(NestingOf)
        : 0;
}

/// <summary>A type name in parentheses, before the value that it converts.</summary>
public sealed class CastingOperationToken(TextPosition position, Type type) : Token(position)
{
    public Type Type { get; } = type;

    public override string ToString() => Type.FullText();
}
