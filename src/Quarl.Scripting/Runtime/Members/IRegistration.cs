using System.Reflection;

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

/// <summary>Marks what scripts may use of a type with a limited registration.</summary>
[AttributeUsage(AttributeTargets.Method | AttributeTargets.Property | AttributeTargets.Field)]
public sealed class ScriptingAccessAttribute : Attribute;

internal sealed class ClassRegistration(bool fullRegistration) : IRegistration
{
    public IExpression? GetPropertyExpression(Type type, IValueGetter? value, string propertyName, Token source)
    {
        if (type.GetProperty(propertyName, FlagsFor(value), null, null, [], null) is { } property && IsAccessible(property, property.PropertyType))
            return RegisteredGettableOperation.Create(value, property, source);
        return type.GetField(propertyName, FlagsFor(value)) is { } field && IsAccessible(field, field.FieldType)
            ? RegisteredGettableOperation.Create(value, field, source)
            : null;
    }

    public IExpression? GetMethodExpression(
        Type type, IValueGetter? value, Type[]? genericMethodArguments, InvocationArgument[] args, string methodName, Token source)
    {
        IEnumerable<MethodInfo> methods =
            from method in type.GetMember(methodName, MemberTypes.Method, FlagsFor(value)).Cast<MethodInfo>()
            where IsAccessible(method, method.ReturnType) && method.IsGenericMethodDefinition == (genericMethodArguments != null)
            select method;
        try
        {
            if (genericMethodArguments != null)
                methods = methods.Select(method => method.MakeGenericMethod(genericMethodArguments));
            return SelectMethod([.. methods], args.GetEffectiveTypes()) is { } chosen
                ? new RegisteredMethodOperation(value, chosen, args, source)
                : null;
        }
        catch (Exception exception) when (exception is AmbiguousMatchException or ArgumentException)
        {
            throw new ScriptParsingException(source, exception.Message, exception);
        }
    }

    private static MethodInfo? SelectMethod(MethodBase[] methods, Type[] argumentTypes) => methods.Length == 0
        ? null
        : (MethodInfo?)Type.DefaultBinder.SelectMethod(BindingFlags.Default, methods, argumentTypes, null);

    private static BindingFlags FlagsFor(IValueGetter? value) =>
        BindingFlags.Public | (value == null ? BindingFlags.Static | BindingFlags.FlattenHierarchy : BindingFlags.Instance);

    /// <summary>Scripts can't hold what may only live on the stack, such as a span.</summary>
    private bool IsAccessible(MemberInfo member, Type type) =>
        !type.IsByRefLike && !type.IsByRef && !type.IsPointer
        && (fullRegistration || member.IsDefined(typeof(ScriptingAccessAttribute)));
}

/// <summary>Offers the named values of an enumeration.</summary>
internal sealed class EnumRegistration : IRegistration
{
    public IExpression? GetPropertyExpression(Type type, IValueGetter? value, string propertyName, Token source)
    {
        if (value != null)
            return null;
        string[] names = Enum.GetNames(type);
        return names.Contains(propertyName)
            ? new EnumValueToken(source, Enum.Parse(type, propertyName), type)
            : throw new ScriptParsingException(
                source,
                $"Enum {type.FullText()} does not have a {propertyName} value. Valid values: {{{string.Join(", ", names)}}}");
    }

    public IExpression? GetMethodExpression(
        Type type, IValueGetter? value, Type[]? genericMethodArguments, InvocationArgument[] args, string methodName, Token source) => null;
}
