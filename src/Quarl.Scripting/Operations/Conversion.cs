using System.Numerics;

namespace Quarl.Scripting;

/// <summary>
/// Turns values of one type into another. Numbers keep what fits in the new type, low bits first; everything else is boxed,
/// unboxed or cast.
/// </summary>
internal static class Conversion<TFrom, TTo>
{
    public static readonly Func<TFrom, TTo> Convert =
        BuiltInTypes.IsNumeric(typeof(TFrom)) && BuiltInTypes.IsNumeric(typeof(TTo))
            ? (Func<TFrom, TTo>)BuiltInTypes.DispatchNumber(typeof(TFrom), new FromNumber(typeof(TTo)))
            : value => (TTo)(object?)value!;
}

file readonly struct FromNumber(Type to) : INumberAction<Delegate>
{
    public Delegate Run<T>() where T : struct, INumber<T>, IMinMaxValue<T> => BuiltInTypes.DispatchNumber(to, new ToNumber<T>());
}

file readonly struct ToNumber<TFrom> : INumberAction<Delegate>
    where TFrom : struct, INumber<TFrom>
{
    public Delegate Run<T>() where T : struct, INumber<T>, IMinMaxValue<T> => (Func<TFrom, T>)T.CreateTruncating;
}
