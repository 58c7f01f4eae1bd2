using System.Collections;
using System.Collections.Concurrent;
using Quarl.DataStructures.Generic;

namespace Quarl.Scripting;

/// <summary>
/// The types that scripts may name, and whose members they may use. All member access is resolved here while a script is
/// compiled, from the static type of the value. What is not registered does not exist for scripts.
/// </summary>
public static class ClassRegistrar
{
    private static readonly ConcurrentDictionary<string, Type> AliasLookup = new();
    private static readonly ConcurrentDictionary<Type, IRegistration> ClassLookup = new();
    private static readonly Lock Registering = new();

    static ClassRegistrar()
    {
        TryRegisterClass(typeof(object), "object", limited: false);
        TryRegisterClass(typeof(bool), "bool", limited: false);
        TryRegisterClass(typeof(byte), "byte", limited: false);
        TryRegisterClass(typeof(sbyte), "sbyte", limited: false);
        TryRegisterClass(typeof(short), "short", limited: false);
        TryRegisterClass(typeof(ushort), "ushort", limited: false);
        TryRegisterClass(typeof(int), "int", limited: false);
        TryRegisterClass(typeof(uint), "uint", limited: false);
        TryRegisterClass(typeof(long), "long", limited: false);
        TryRegisterClass(typeof(ulong), "ulong", limited: false);
        TryRegisterClass(typeof(float), "float", limited: false);
        TryRegisterClass(typeof(double), "double", limited: false);
        TryRegisterClass(typeof(decimal), "decimal", limited: false);
        TryRegisterClass(typeof(char), "char", limited: false);
        TryRegisterClass(typeof(string), "string", limited: false);
        foreach (var type in (Type[])
        [
            typeof(DateTime), typeof(DateTimeOffset), typeof(TimeSpan), typeof(Random), typeof(Math),
            typeof(IList), typeof(IEnumerable), typeof(IDepletable<>),
            typeof(List<>), typeof(Queue<>), typeof(Stack<>), typeof(HashSet<>), typeof(Dictionary<,>),
            typeof(DepletableList<>), typeof(DepletableBag<>), typeof(RingBuffer<>),
        ])
        {
            TryRegisterClass(type, limited: false);
        }
    }

    /// <summary>
    /// Lets scripts use a type. Projects above this one add theirs when the program starts, before any script is compiled.
    /// The first type to claim a name keeps it, and a type keeps its first name.
    /// </summary>
    /// <param name="registerAs">The name in scripts; if empty, the type's own.</param>
    /// <param name="limited">
    /// Whether scripts see only what is marked with <see cref="ScriptingAccessAttribute"/>. Anybody may write a script: nothing
    /// should be theirs only because it is public.
    /// </param>
    /// <returns>False if the type or the name is taken.</returns>
    public static bool TryRegisterClass(Type type, string registerAs = "", bool limited = true)
    {
        var name = registerAs.Length > 0 ? registerAs : type.Name.Split('`')[0];
        lock (Registering)
        {
            if (ClassLookup.ContainsKey(type) || !AliasLookup.TryAdd(name, type)) return false;
            IRegistration registration = type.IsEnum ? new EnumRegistration() : new ClassRegistration(!limited);
            ClassLookup[type] = type == typeof(string) || ValueText.IsNumber(type) ? new TextRegistration(registration) : registration;
            return true;
        }
    }

    public static bool TryRegisterClass<T>(string registerAs = "", bool limited = true) =>
        TryRegisterClass(typeof(T), registerAs, limited);

    /// <summary>All names of types, in alphabetical order.</summary>
    public static IEnumerable<string> Names => AliasLookup.Keys.Order();

    /// <summary>How scripts write a type; if they don't know it, its own name.</summary>
    public static string NameOf(Type type)
    {
        if (type.IsArray) return $"{NameOf(type.GetElementType()!)}[]";
        if (!type.IsConstructedGenericType) return AliasLookup.FirstOrDefault(entry => entry.Value == type).Key ?? type.Name;
        var items = string.Join(", ", type.GetGenericArguments().Select(NameOf));
        // Two brackets without a blank would be an operator.
        return $"{NameOf(type.GetGenericTypeDefinition())}<{items}{(items.EndsWith('>') ? " " : "")}>";
    }

    public static Type? LookUpClass(string className) => AliasLookup.GetValueOrDefault(className);

    /// <summary>The access to a field or a property, or null if no registration knows it.</summary>
    public static IExpression? GetMemberExpression(IValueGetter value, string memberName, Token source) =>
        Find(value.GetValueType(), (registration, type) => registration.GetPropertyExpression(type, value, memberName, source));

    /// <summary>The call of a method, or null if no registration knows one that takes the arguments.</summary>
    public static IExpression? GetMethodExpression(
        IValueGetter value, Type[]? genericMethodArguments, InvocationArgument[] args, string methodName, Token source) => Find(
        value.GetValueType(),
        (registration, type) => registration.GetMethodExpression(type, value, genericMethodArguments, args, methodName, source));

    public static IExpression? GetStaticExpression(Type type, string memberName, Token source) =>
        Find(type, (registration, found) => registration.GetPropertyExpression(found, null, memberName, source));

    public static IExpression? GetStaticMethodExpression(
        Type type, Type[]? genericMethodArguments, InvocationArgument[] args, string methodName, Token source) => Find(
        type,
        (registration, found) => registration.GetMethodExpression(found, null, genericMethodArguments, args, methodName, source));

    /// <summary>Asks the registrations of the type, of its base classes and then of its interfaces, until one answers.</summary>
    private static IExpression? Find(Type type, Func<IRegistration, Type, IExpression?> ask)
    {
        foreach (var candidate in GetTypes(type))
        {
            if (ClassLookup.TryGetValue(candidate, out var registration) && ask(registration, candidate) is { } expression)
            {
                return expression;
            }
            if (candidate.IsGenericType
                && ClassLookup.TryGetValue(candidate.GetGenericTypeDefinition(), out registration)
                && ask(registration, candidate) is { } generic)
            {
                return generic;
            }
        }

        return null;
    }

    /// <summary>Every value is an object, but that alone makes nothing of it accessible.</summary>
    private static IEnumerable<Type> GetTypes(Type type)
    {
        yield return type;
        for (var ancestor = type.BaseType; ancestor is not null && ancestor != typeof(object); ancestor = ancestor.BaseType)
        {
            yield return ancestor;
        }
        foreach (var contract in type.GetInterfaces()) yield return contract;
    }
}
