using MathNet.Numerics;

namespace Quarl.Mathematics;

/// <summary>Modified Bessel functions of the first kind: the weights of a modulation's side bands.</summary>
public static class Bessel
{
    /// <summary>I of the orders asked for so far, at one argument. A cache belongs to one thread.</summary>
    public class DoubleBesselCache
    {
        private readonly Dictionary<int, double> values = [];

        /// <summary>NaN before the first use.</summary>
        public double LastArgument { get; private set; } = double.NaN;

        public double this[int order]
        {
            get => values[order];
            set => values[order] = value;
        }

        public bool Contains(int order) => values.ContainsKey(order);

        public void ClearCache(double newArgument)
        {
            values.Clear();
            LastArgument = newArgument;
        }
    }

    public static double Bessi0(double x) => SpecialFunctions.BesselI0(x);

    public static double Bessi1(double x) => SpecialFunctions.BesselI1(x);

    public static double Bessi(int order, double argument, DoubleBesselCache? cache = null)
    {
        if (order < 0)
        {
            throw new ArgumentOutOfRangeException(nameof(order), $"Bessel order must be greater than or equal to 0.  Received: {order}");
        }

        if (cache is null) return Evaluate(order, argument, Bessi0(argument));
        if (cache.LastArgument != argument)
        {
            cache.ClearCache(argument);
            cache[0] = Bessi0(argument);
        }

        if (!cache.Contains(order)) cache[order] = Evaluate(order, argument, cache[0]);
        return cache[order];
    }

    private static double Evaluate(int order, double argument, double zeroth)
    {
        if (order == 0) return zeroth;
        if (order == 1) return Bessi1(argument);
        if (argument == 0) return 0;

        // Upwards the recurrence drowns in rounding errors; downwards, from any start far enough above, it settles on
        // multiples of the true values, and the zeroth gives the scale.
        var factor = 2 / Math.Abs(argument);
        var (previous, current, wanted) = (0.0, 1.0, 0.0);
        for (var j = 2 * (order + (int)Math.Sqrt(40 * order)); j > 0; j--)
        {
            (previous, current) = (current, previous + j * factor * current);
            if (current > 1e10) (previous, current, wanted) = (previous / current, 1, wanted / current);

            if (j == order) wanted = previous;
        }

        var value = wanted * zeroth / current;
        return argument < 0 && order % 2 == 1 ? -value : value;
    }
}
