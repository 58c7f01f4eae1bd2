using System.Numerics;

namespace Quarl.Scripting;

/// <summary>
/// An explicit conversion. Any type and operand compile; a pair that can't be converted fails when it is evaluated.
/// Between the primitive number types the value is cut off, never rounded and never refused.
/// </summary>
public sealed class CastOperation(IValueGetter arg, Type valueType) : IValueGetter
{
    public Type GetValueType() => valueType;

    public Delegate BindGetter()
    {
        Proofreader.Current?.CheckRest(arg, valueType);
        var source = arg.ResultType;
        var isReal = source == typeof(double) || source == typeof(float);
        if (isReal && valueType != typeof(ulong) && (valueType.IsIntegralType() || valueType == typeof(char)))
        {
            // A real number becomes a whole one first, so that a narrow type takes its low bits.
            var real = arg.GetAs<double>();
            return BuiltInTypes.DispatchNumber(valueType, new ToNumber<long>(context => (long)real(context)));
        }

        if (IsPrimitiveNumber(source) && (IsPrimitiveNumber(valueType) || (valueType == typeof(decimal) && !isReal)))
        {
            return BuiltInTypes.DispatchNumber(source, new FromNumber(arg, valueType));
        }
        var value = arg.GetAs<object?>();
        return (Getter<object?>)(context => CastAs(value(context), valueType));
    }

    public Exception Refusal(Type requested) =>
        new ScriptRuntimeException($"Tried to retrieve result of applying ({valueType.FullText()}) as type {requested.Name}");

    /// <summary>Converts a value whose type only shows now.</summary>
    private static object CastAs(object? value, Type target)
    {
        if (value is null) throw new ScriptRuntimeException($"Cannot cast null to {target.FullText()}");
        var source = value.GetType();
        if (target.IsInstanceOfType(value)) return value;
        if (target == typeof(string) && BuiltInTypes.IsNumeric(source)) return ValueText.Of(value)!;
        if (IsPrimitiveNumber(source) && IsPrimitiveNumber(target))
        {
            return new CastOperation(new ConstantToken(default, value, source), target).GetBoxed(target)(null!)!;
        }
        if ((source == typeof(bool) && IsPrimitiveNumber(target)) || (IsPrimitiveNumber(source) && target == typeof(bool)))
        {
            throw new ScriptRuntimeException($"Cannot cast from {source.FullText()} to {target.FullText()}");
        }
        return target.IsEnum && (source == typeof(bool) || IsPrimitiveNumber(source))
            ? Enum.ToObject(target, Convert.ToInt32(value))
            : ValueText.ConvertTo(target, value)!;
    }

    private static bool IsPrimitiveNumber(Type type) => type.IsPrimitive && BuiltInTypes.IsNumeric(type);

    private readonly struct FromNumber(IValueGetter arg, Type target) : INumberAction<Delegate>
    {
        public Delegate Run<T>() where T : struct, INumber<T>, IMinMaxValue<T> =>
            BuiltInTypes.DispatchNumber(target, new ToNumber<T>(arg.GetAs<T>()));
    }

    private readonly struct ToNumber<TFrom>(Getter<TFrom> value) : INumberAction<Delegate>
    {
        public Delegate Run<T>() where T : struct, INumber<T>, IMinMaxValue<T>
        {
            var read = value;
            var convert = Conversion<TFrom, T>.Convert;
            return (Getter<T>)(context => convert(read(context)));
        }
    }
}
