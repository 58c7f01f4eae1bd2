/*
 * Finds by reflection the public property, field or method that a script names on a registered
 * type, and wraps it in an operation that reads, writes or calls it. Both lookups take their
 * binding flags from FlagsFor and pass what they find through IsAccessible. Null means that
 * nothing usable was found, while a call that is ambiguous or can't be fitted ends in a
 * ScriptParsingException. For IList, the arguments go through FitItem before the call is built.
 */
using System.Collections;
using System.Reflection;

namespace Quarl.Scripting;

internal sealed class ClassRegistration(bool fullRegistration) : IRegistration
{
    public IExpression? GetPropertyExpression(Type type, IValueGetter? value, string propertyName, Token source)
    {
        var flags = FlagsFor(value);
        // The empty list of index types asks for a property without index parameters, so an
        // indexer isn't found by its name.
        if (type.GetProperty(propertyName, flags, null, null, [], null) is { } property && IsAccessible(property, property.PropertyType))
        {
            return RegisteredGettableOperation.Create(value, property, source);
        }
        return type.GetField(propertyName, flags) is { } field && IsAccessible(field, field.FieldType)
            ? RegisteredGettableOperation.Create(value, field, source)
            : null;
    }

    public IExpression? GetMethodExpression(
        Type type, IValueGetter? value, Type[]? genericMethodArguments, InvocationArgument[] args, string methodName, Token source)
    {
        var methods =
            from method in type.GetMember(methodName, MemberTypes.Method, FlagsFor(value)).Cast<MethodInfo>()
            where IsAccessible(method, method.ReturnType) && method.IsGenericMethodDefinition == (genericMethodArguments is not null)
            select method;
        try
        {
            // The query is lazy: MakeGenericMethod runs when the candidates are enumerated. A
            // wrong number of type arguments or a broken constraint throws an ArgumentException,
            // which becomes a parsing error only inside this try.
            if (genericMethodArguments is not null) methods = methods.Select(method => method.MakeGenericMethod(genericMethodArguments));
            return OperationUtility.SelectMethod(methods, args.GetEffectiveTypes()) is { } chosen
                ? new RegisteredMethodOperation(value, chosen, type == typeof(IList) ? FitItem(value!, chosen, args, source) : args, source)
                : null;
        }
        catch (AmbiguousMatchException exception)
        {
            throw new ScriptParsingException(source, "Ambiguous match found.", exception);
        }
        catch (ArgumentException exception)
        {
            throw new ScriptParsingException(source, exception.Message, exception);
        }
    }

    /// <summary>
    /// What the methods of a list don't take comes to those that any list has, as an object. Such a value wouldn't be found for anybody, or
    /// would fail to go in when the script runs. So it is widened to an item, or refused if it can never be one.
    /// </summary>
    private static InvocationArgument[] FitItem(IValueGetter list, MethodInfo method, InvocationArgument[] args, Token source)
    {
        // Add(object) and Insert(int, object) go on from here, while RemoveAt(int) and Clear() get
        // their arguments back unchanged.
        if (method.GetParameters() is not [.., { ParameterType: var taken }] || taken != typeof(object)) return args;
        var item = list.GetValueType().GetIndexingReturnType();
        var given = args[^1].GetValueType();
        // These cases need no conversion or can't be judged before the run: a value typed object
        // may turn out to be a string for a list of strings, and an interface may be implemented
        // by a type that isn't known yet.
        if (item is null || item.IsInterface || given.IsInterface || given == typeof(NullLiteralToken)
            || item.IsAssignableFrom(given) || given.IsAssignableFrom(item))
        {
            return args;
        }
        return item.AssignableOrConvertibleFromType(given)
            ? [.. args[..^1], new InvocationArgument(new CastOperation((IValueGetter)args[^1].Expression, item), ArgumentType.Standard)]
            : throw new ScriptParsingException(
                source, $"Type {ClassRegistrar.NameOf(list.GetValueType())} can't hold items of type {ClassRegistrar.NameOf(given)}.");
    }

    /// <summary>
    /// Reflection leaves out the static members of base classes unless FlattenHierarchy is set;
    /// inherited instance members come without it.
    /// </summary>
    private static BindingFlags FlagsFor(IValueGetter? value) =>
        BindingFlags.Public | (value is null ? BindingFlags.Static | BindingFlags.FlattenHierarchy : BindingFlags.Instance);

    /// <summary>Scripts can't hold what may only live on the stack, such as a span.</summary>
    private bool IsAccessible(MemberInfo member, Type type) =>
        !type.IsByRefLike && !type.IsByRef && !type.IsPointer
        && (fullRegistration || IsMarked(member) || IsMarked(member.DeclaringType!));

    /// <summary>
    /// The mark must stand on the member or on the type that declares it. Marking a derived class
    /// therefore doesn't open what it inherits, such as a ToString that it doesn't override.
    /// </summary>
    private static bool IsMarked(MemberInfo member) => member.IsDefined(typeof(ScriptingAccessAttribute), inherit: false);
}
