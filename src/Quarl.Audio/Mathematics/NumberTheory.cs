namespace Quarl.Mathematics;

public static class NumberTheory
{
    /// <summary>The primes up to a number, itself included.</summary>
    public static IEnumerable<int> PrimesUpTo(int number)
    {
        var crossed = new bool[Math.Max(0, number) + 1];
        for (var candidate = 2; candidate <= number; candidate++)
        {
            if (crossed[candidate]) continue;
            yield return candidate;
            for (var multiple = (long)candidate * candidate; multiple <= number; multiple += candidate) crossed[multiple] = true;
        }
    }

    /// <summary>The prime factors of a number, each as often as it divides it.</summary>
    public static IEnumerable<int> Factorize(int number)
    {
        for (var factor = 2; factor <= number / factor; factor++)
        {
            for (; number % factor == 0; number /= factor) yield return factor;
        }

        if (number > 1) yield return number;
    }

    /// <summary>The prime factors of the numbers' least common multiple.</summary>
    public static IEnumerable<int> MergedFactorization(IEnumerable<int>? numbers) =>
        (numbers ?? []).SelectMany(number => Factorize(number).CountBy(factor => factor))
            .GroupBy(factor => factor.Key, factor => factor.Value)
            .OrderBy(factor => factor.Key)
            .SelectMany(factor => Enumerable.Repeat(factor.Key, factor.Max()));

    public static int LeastCommonMultiple(IEnumerable<int> numbers) =>
        MergedFactorization(numbers).Aggregate(1, (product, factor) => product * factor);
}
