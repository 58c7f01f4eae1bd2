namespace Quarl.Extensions.Linq;

public static class EnumerableExtensions
{
    /// <summary>The n-th root of the product of n numbers; 1 for none.</summary>
    public static double GeometricMean(this IEnumerable<double> source)
    {
        // The product of a few hundred thresholds leaves the range of a double, though their mean doesn't. So its power
        // of two is counted apart.
        var product = 1.0;
        var exponent = 0L;
        var count = 0;
        foreach (var value in source)
        {
            product = TakeExponent(product * TakeExponent(value));
            count++;
        }
        return count == 0 ? 1 : Math.Pow(product, 1.0 / count) * Math.Pow(2, (double)exponent / count);

        double TakeExponent(double number)
        {
            if (number == 0 || !double.IsFinite(number)) return number;
            var power = Math.ILogB(number);
            exponent += power;
            return Math.ScaleB(number, -power);
        }
    }

    /// <inheritdoc cref="GeometricMean(IEnumerable{double})"/>
    public static float GeometricMean(this IEnumerable<float> source) => (float)source.Select(value => (double)value).GeometricMean();

    public static IEnumerable<T> ToSingleItemEnumerable<T>(this T item)
    {
        yield return item;
    }
}
