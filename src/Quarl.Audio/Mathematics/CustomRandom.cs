using Quarl.Host;

namespace Quarl.Mathematics;

/// <summary>Draws from the app's shared generator, on any thread, and the distributions that sounds are made of.</summary>
public static class CustomRandom
{
    public static Random GlobalRand => Chance.Shared;

    /// <summary>A generator of one's own.</summary>
    public static Random Spawn() => new(Next());

    public static double NextDouble() => GlobalRand.NextDouble();

    public static float NextFloat() => NextFloat(GlobalRand);

    public static int Next() => GlobalRand.Next();

    public static int Next(int min, int max) => GlobalRand.Next(min, max);

    public static float NextFloat(Random random) => (float)random.NextDouble();

    public static float NextFloat(Random random, float min, float max) => (float)NextDouble(random, min, max);

    public static double NextDouble(Random random, double min, double max) => (max - min) * random.NextDouble() + min;

    /// <summary>Turns a uniform number in [0, 1) into the length of a normally distributed vector in the plane.</summary>
    public static double RayleighDistribution(double input) => Math.Sqrt(-2 * Math.Log(1 - input));

    /// <inheritdoc cref="RayleighDistribution(double)"/>
    public static float RayleighDistribution(float input) => (float)RayleighDistribution((double)input);

    /// <summary>Turns two uniform numbers, in (0, 1] and [0, 1), into a normally distributed one.</summary>
    public static double NormalDistribution(double input1, double input2) =>
        Math.Sqrt(-2 * Math.Log(input1)) * Math.Cos(2 * Math.PI * input2);

    /// <inheritdoc cref="NormalDistribution(double, double)"/>
    public static double NormalDistribution(double sigma, double mean, double input1, double input2) =>
        NormalDistribution(input1, input2) * sigma + mean;
}
