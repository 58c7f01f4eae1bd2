using System.Buffers;

namespace Quarl.Mathematics;

/// <summary>Discrete Fourier transforms in place, of any length. Forward divides by the length, inverse doesn't.</summary>
public static class Fourier
{
    /// <summary>
    /// 2 MB, which a second of sound takes. What is longer isn't kept for the next transform. A power of two, as the pool's buffers are.
    /// </summary>
    internal const int LongestKept = 131072;

    /// <summary>From samples to their spectrum: the mean of x[n] · e^(-i2πkn/N).</summary>
    public static void Forward(Span<Complex64> samples)
    {
        Transform(samples, inverse: false);
        foreach (ref var value in samples) value *= 1.0 / samples.Length;
    }

    /// <summary>From a spectrum to its samples: the sum of X[k] · e^(i2πkn/N).</summary>
    public static void Inverse(Span<Complex64> spectrum) => Transform(spectrum, inverse: true);

    /// <inheritdoc cref="Forward(Span{Complex64})"/>
    public static void Forward(Span<Complex32> samples) => InDoubles(samples, Forward);

    /// <inheritdoc cref="Inverse(Span{Complex64})"/>
    public static void Inverse(Span<Complex32> spectrum) => InDoubles(spectrum, Inverse);

    /// <summary>Either sum, as it is.</summary>
    internal static void Transform(Span<Complex64> values, bool inverse)
    {
        if (values.Length < 2) return;
        if (GeneralMath.IsPowerOfTwo(values.Length)) PowerOfTwoTransform.For(values.Length).Run(values, inverse);
        else ChirpTransform.For(values.Length).Run(values, inverse);
    }

    /// <summary>
    /// Room to work in, with anything in it. Short buffers come again and again; long ones, which a whole sound takes, would lie in the
    /// pool for ever.
    /// </summary>
    internal static Complex64[] Rent(int length) => length <= LongestKept
        ? ArrayPool<Complex64>.Shared.Rent(length)
        : GC.AllocateUninitializedArray<Complex64>(length);

    internal static void Return(Complex64[] buffer)
    {
        if (buffer.Length <= LongestKept) ArrayPool<Complex64>.Shared.Return(buffer);
    }

    private static void InDoubles(Span<Complex32> values, Action<Span<Complex64>> transform)
    {
        var rented = Rent(values.Length);
        var wide = rented.AsSpan(0, values.Length);
        for (var i = 0; i < wide.Length; i++) wide[i] = values[i];
        transform(wide);
        for (var i = 0; i < wide.Length; i++) values[i] = new((float)wide[i].Real, (float)wide[i].Imaginary);
        Return(rented);
    }
}
