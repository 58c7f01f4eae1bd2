using System.Numerics;

namespace Quarl.Scripting;

/// <summary>Code that is written once and made for each type.</summary>
public interface ITypeAction<out TResult>
{
    TResult Run<T>();
}

/// <summary>Code that is written once and made for each number type.</summary>
public interface INumberAction<out TResult>
{
    TResult Run<T>() where T : struct, INumber<T>, IMinMaxValue<T>;
}

/// <summary>Leads from a type that is only known as a value to code made for that type.</summary>
public static class BuiltInTypes
{
    /// <summary>
    /// Runs the action for the type itself if it is <c>bool</c>, <c>char</c> or a number type, and for <c>object</c> otherwise:
    /// strings, objects, enumerations and other structures travel as references.
    /// </summary>
    public static TResult Dispatch<TResult>(Type type, ITypeAction<TResult> action)
    {
        if (type == typeof(bool)) return action.Run<bool>();
        return IsNumeric(type) ? DispatchNumber(type, new AnyNumber<TResult>(action)) : action.Run<object?>();
    }

    /// <summary>Runs the action for a number type or <c>char</c>.</summary>
    public static TResult DispatchNumber<TResult>(Type type, INumberAction<TResult> action) => Type.GetTypeCode(type) switch
    {
        TypeCode.Int32 => action.Run<int>(),
        TypeCode.Double => action.Run<double>(),
        TypeCode.Char => action.Run<char>(),
        TypeCode.SByte => action.Run<sbyte>(),
        TypeCode.Byte => action.Run<byte>(),
        TypeCode.Int16 => action.Run<short>(),
        TypeCode.UInt16 => action.Run<ushort>(),
        TypeCode.UInt32 => action.Run<uint>(),
        TypeCode.Int64 => action.Run<long>(),
        TypeCode.UInt64 => action.Run<ulong>(),
        TypeCode.Single => action.Run<float>(),
        TypeCode.Decimal => action.Run<decimal>(),
        _ => throw new ArgumentException($"{type.Name} is no number type.", nameof(type)),
    };

    /// <summary>A number type or <c>char</c>.</summary>
    public static bool IsNumeric(Type type) =>
        !type.IsEnum && Type.GetTypeCode(type) is >= TypeCode.Char and <= TypeCode.Decimal;

    private readonly struct AnyNumber<TResult>(ITypeAction<TResult> action) : INumberAction<TResult>
    {
        public TResult Run<T>() where T : struct, INumber<T>, IMinMaxValue<T> => action.Run<T>();
    }
}
