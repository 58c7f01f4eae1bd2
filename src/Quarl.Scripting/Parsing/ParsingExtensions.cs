using Quarl.DataStructures.Generic;

namespace Quarl.Scripting;

/// <summary>The static typing rules of the language.</summary>
public static class ParsingExtensions
{
    /// <summary>
    /// A built-in number converts to another by itself when the other has the higher rank and takes its sign.
    /// <c>decimal</c> and <c>float</c> share a rank, so neither becomes the other.
    /// </summary>
    private static readonly Dictionary<Type, (int Rank, bool Signed)> Numbers = new()
    {
        [typeof(byte)] = (1, false),
        [typeof(sbyte)] = (1, true),
        [typeof(short)] = (2, true),
        [typeof(ushort)] = (2, false),
        [typeof(char)] = (2, false),
        [typeof(int)] = (4, true),
        [typeof(uint)] = (4, false),
        [typeof(long)] = (8, true),
        [typeof(ulong)] = (8, false),
        [typeof(decimal)] = (9, true),
        [typeof(float)] = (9, true),
        [typeof(double)] = (10, true),
    };

    /// <summary>The type's name with its namespace, generic arguments in brackets.</summary>
    public static string FullText(this Type type) => type.ToString();

    /// <summary><c>bool</c>, <c>char</c>, the number types and <c>string</c>.</summary>
    public static bool IsExtendedPrimitive(this Type type) =>
        type == typeof(bool) || type == typeof(string) || Numbers.ContainsKey(type);

    public static bool IsSmallIntegralType(this Type type) =>
        type == typeof(byte) || type == typeof(sbyte) || type == typeof(short) || type == typeof(ushort);

    /// <summary>The whole-number types; <c>char</c> is none.</summary>
    public static bool IsIntegralType(this Type type) =>
        type.IsSmallIntegralType() || type == typeof(int) || type == typeof(uint) || type == typeof(long) || type == typeof(ulong);

    /// <summary>What an enumeration value can be moved by.</summary>
    public static bool IsEnumCompatible(this Type type) =>
        type.IsSmallIntegralType() || type == typeof(int) || type == typeof(char);

    /// <summary>Whether a place of this type takes values of another, if need be by widening them.</summary>
    public static bool AssignableOrConvertibleFromType(this Type target, Type source)
    {
        if (target == source || target.IsAssignableFrom(source)) return true;
        if (Numbers.TryGetValue(target, out var to) && Numbers.TryGetValue(source, out var from)) return Widens(target, to, source, from);
        return source == typeof(NullLiteralToken) && !target.IsValueType;
    }

    private static bool Widens(Type target, (int Rank, bool Signed) to, Type source, (int Rank, bool Signed) from)
    {
        if (target == typeof(char) || (target == typeof(double) && source == typeof(decimal))) return false;
        if (target == typeof(ushort) && source == typeof(char)) return true;
        return from.Rank < to.Rank && (to.Signed || !from.Signed);
    }

    /// <summary>The type of an index into a value of this type, or null if it takes none.</summary>
    public static Type? GetIndexingType(this Type type)
    {
        if (type.IsArray || type == typeof(string) || type.IsMadeFrom(typeof(List<>), typeof(RingBuffer<>))) return typeof(int);
        return type.IsMadeFrom(typeof(Dictionary<,>)) ? type.GetGenericArguments()[0] : null;
    }

    /// <summary>The type of an indexed element, or null if the type takes no index.</summary>
    public static Type? GetIndexingReturnType(this Type type)
    {
        if (type.IsArray) return type.GetElementType();
        if (type == typeof(string)) return typeof(char);
        return type.GetIndexingType() is null ? null : type.GetGenericArguments()[^1];
    }

    /// <summary>The type of the items in an initializer list, or null if the type takes no such list.</summary>
    public static Type? GetInitializerItemType(this Type type)
    {
        if (type.IsArray) return type.GetElementType();
        return type.IsMadeFrom(
            typeof(List<>), typeof(Queue<>), typeof(Stack<>), typeof(HashSet<>),
            typeof(RingBuffer<>), typeof(DepletableBag<>), typeof(DepletableList<>))
            ? type.GetGenericArguments()[0]
            : null;
    }

    /// <summary>The type of <c>-</c> or <c>~</c> applied to a value of this type.</summary>
    public static Type GetUnaryPromotedType(OperatorToken source, Type type)
    {
        var negates = source.OperatorType == Operator.Negate;
        if (type == typeof(uint)) return typeof(long);
        if (type == typeof(int) || type == typeof(long)) return type;
        if (type.IsSmallIntegralType() || type == typeof(char)) return typeof(int);
        if (negates && (type == typeof(float) || type == typeof(double) || type == typeof(decimal))) return type;
        throw new ScriptParsingException(
            source, $"Cannot perform unary operation {source.OperatorType} on a value of type {type.FullText()}");
    }

    /// <summary>The common type in which a binary operation on numbers is done, or null if there is none.</summary>
    public static Type? GetBinaryPromotedType(Type left, Type right)
    {
        if (Either(typeof(decimal))) return Either(typeof(float)) || Either(typeof(double)) ? null : typeof(decimal);
        if (Either(typeof(double))) return typeof(double);
        if (Either(typeof(float))) return typeof(float);
        var signed = Either(typeof(sbyte)) || Either(typeof(short)) || Either(typeof(int));
        if (Either(typeof(ulong))) return signed || Either(typeof(long)) ? null : typeof(ulong);
        if (Either(typeof(long))) return typeof(long);
        if (Either(typeof(uint))) return signed ? typeof(long) : typeof(uint);
        if (left.IsEnum) return left;
        return right.IsEnum ? right : typeof(int);

        bool Either(Type type) => left == type || right == type;
    }

    /// <summary>The common type in which a binary operation on numbers is done; fails at the operator if there is none.</summary>
    public static Type GetBinaryPromotedType(Token source, Type left, Type right) =>
        GetBinaryPromotedType(left, right) ?? throw new ScriptParsingException(
            source, $"Cannot perform a binary operation on values of types {left.FullText()} and {right.FullText()}");

    private static bool IsMadeFrom(this Type type, params ReadOnlySpan<Type> definitions) =>
        type.IsGenericType && definitions.Contains(type.GetGenericTypeDefinition());
}
