/*
 * Holds a name and its generic arguments, which can be given at construction or applied once
 * afterwards.
 */
namespace Quarl.Scripting;

public sealed class IdentifierToken(TextPosition position, string identifier, Type[]? genericArguments = null) : Token(position)
{
    public string Identifier { get; } = identifier;

    /// <summary>The types that were written in angle brackets after the name.</summary>
    public Type[]? GenericArguments { get; private set; } = genericArguments;

    public void ApplyGenericArguments(IEnumerable<Type> types)
    {
        // Only null means that none were applied: even an empty sequence leaves an empty array,
        // after which a second call throws.
        if (GenericArguments is not null)
        {
            throw new ScriptParsingException(this, $"Attempted to apply genericArguments when already non-null: {this}");
        }
        GenericArguments = [.. types];
    }

    public override string ToString() =>
        GenericArguments is null ? Identifier : $"{Identifier}<{string.Join(",", GenericArguments.Select(type => type.Name))}>";
}
