/*
 * Turns a name after an enumeration type into a constant token; a member asked of a value gets
 * null, but an unknown name throws, so that the script's writer sees the valid ones.
 */
namespace Quarl.Scripting;

/// <summary>Offers the named values of an enumeration.</summary>
internal sealed class EnumRegistration : IRegistration
{
    public IExpression? GetPropertyExpression(Type type, IValueGetter? value, string propertyName, Token source)
    {
        if (value is not null) return null;
        var names = Enum.GetNames(type);
        // Enum.Parse would also take numbers such as "1", so the name is checked first.
        return names.Contains(propertyName)
            ? new EnumValueToken(source, Enum.Parse(type, propertyName), type)
            : throw new ScriptParsingException(
                source,
                $"Enum {type.FullText()} does not have a {propertyName} value. Valid values: {{{string.Join(", ", names)}}}");
    }

    public IExpression? GetMethodExpression(
        Type type, IValueGetter? value, Type[]? genericMethodArguments, InvocationArgument[] args, string methodName, Token source) => null;
}
