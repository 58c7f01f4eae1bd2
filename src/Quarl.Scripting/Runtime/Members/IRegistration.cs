namespace Quarl.Scripting;

/// <summary>
/// What scripts may use of a registered type. Each operation answers null for a member that it doesn't offer.
/// <c>type</c> is the registered type itself or, for a generic one, the constructed form in question;
/// without a value, the member is a static one.
/// </summary>
internal interface IRegistration
{
    IExpression? GetPropertyExpression(Type type, IValueGetter? value, string propertyName, Token source);

    IExpression? GetMethodExpression(
        Type type, IValueGetter? value, Type[]? genericMethodArguments, InvocationArgument[] args, string methodName, Token source);
}

/// <summary>
/// Marks what scripts may use of a type with a limited registration: single members or, on a type made for scripts, all that it
/// declares itself.
/// </summary>
[AttributeUsage(
    AttributeTargets.Class | AttributeTargets.Interface | AttributeTargets.Method | AttributeTargets.Property | AttributeTargets.Field)]
public sealed class ScriptingAccessAttribute : Attribute;
