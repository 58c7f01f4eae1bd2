/*
 * Converts between decibels and amplitude factors; 20 dB is 10.
 */
namespace Quarl.Audio;

internal static class Decibels
{
    public static double ToFactor(double decibels) => Math.Pow(10, decibels / 20);

    public static double FromFactor(double factor) => 20 * Math.Log10(factor);
}
