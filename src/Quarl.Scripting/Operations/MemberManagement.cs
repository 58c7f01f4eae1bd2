/*
 * Turns a name that a script writes after a type or a value into an expression by asking
 * ClassRegistrar. The absence of arguments selects the property or member lookup and their
 * presence the method lookup. A lookup that returns null becomes a parsing exception placed at the
 * source token.
 */
namespace Quarl.Scripting;

/// <summary>Finds the members of host types that expressions name.</summary>
internal static class MemberManagement
{
    /// <summary>
    /// Only null means that no call was written. An argument list that is empty but not null still
    /// takes the method branch.
    /// </summary>
    public static IExpression HandleStaticExpression(Type type, MemberAccess member, Token source) => member.Arguments is null
        ? ClassRegistrar.GetStaticExpression(type, member.Identifier, source)
          ?? throw Missing(type, "static property", member, source)
        : ClassRegistrar.GetStaticMethodExpression(type, member.GenericMethodArguments, member.Arguments, member.Identifier, source)
          ?? throw Missing(type, "static method", member, source);

    public static IExpression HandleMemberExpression(IValueGetter value, MemberAccess member, Token source) => member.Arguments is null
        ? ClassRegistrar.GetMemberExpression(value, member.Identifier, source)
          ?? throw Missing(value.GetValueType(), "member", member, source)
        : ClassRegistrar.GetMethodExpression(value, member.GenericMethodArguments, member.Arguments, member.Identifier, source)
          ?? throw Missing(value.GetValueType(), "method", member, source);

    private static ScriptParsingException Missing(Type type, string kind, MemberAccess member, Token source) =>
        new(source, $"Type \"{type.Name}\" has no registered {kind} \"{member.Identifier}\"");
}
