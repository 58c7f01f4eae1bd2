using System.Runtime.Intrinsics;

namespace Quarl.Mathematics;

/// <summary>
/// The fast transform (Stockham's, four branches at a time), with two complex numbers side by side in each register.
/// It writes its results in order as it goes, from one buffer to another and back, so nothing is ever shuffled.
/// </summary>
internal sealed unsafe class PowerOfTwoTransform
{
    /// <summary>Shorter ones don't fill the registers.</summary>
    private const int Shortest = 8;

    /// <summary>The short ones, by their exponents.</summary>
    private static readonly PowerOfTwoTransform?[] Known = new PowerOfTwoTransform?[31];

    /// <summary>The latest long one, until its memory is needed.</summary>
    private static readonly WeakReference<PowerOfTwoTransform?> Latest = new(null);

    private static readonly Vector256<double> MinusReal = Vector256.Create(-0.0, 0, -0.0, 0);
    private static readonly Vector256<double> MinusImaginary = Vector256.Create(0, -0.0, 0, -0.0);

    private readonly int length;

    /// <summary>e^(-i2πk/N)</summary>
    private readonly Complex64[] roots;

    private PowerOfTwoTransform(int length)
    {
        this.length = length;
        roots = new Complex64[length];
        for (var k = 0; k < length; k++) roots[k] = Complex64.FromPolarCoordinates(1, -2 * Math.PI * k / length);
    }

    public static PowerOfTwoTransform For(int length)
    {
        if (length <= Fourier.LongestKept) return Known[GeneralMath.ToNextExponentOf2(length)] ??= new(length);
        if (Latest.TryGetTarget(out var known) && known.length == length) return known;
        known = new(length);
        Latest.SetTarget(known);
        return known;
    }

    public void Run(Span<Complex64> values, bool inverse)
    {
        var rented = Fourier.Rent(length);
        var other = rented.AsSpan(0, length);
        if (length < Shortest) RunDirectly(values, other, inverse);
        else RunFast(values, other, inverse ? MinusImaginary : MinusReal);
        Fourier.Return(rented);
    }

    private void RunDirectly(Span<Complex64> values, Span<Complex64> other, bool inverse)
    {
        values.CopyTo(other);
        for (var k = 0; k < length; k++)
        {
            var sum = Complex64.Zero;
            for (var n = 0; n < length; n++)
            {
                var root = roots[k * n % length];
                sum += other[n] * (inverse ? root.Conjugate() : root);
            }

            values[k] = sum;
        }
    }

    /// <param name="values">What to transform.</param>
    /// <param name="other">As much room again.</param>
    /// <param name="quarter">
    /// The signs that make a number with exchanged parts i times itself, or -i times for the inverse.
    /// </param>
    private void RunFast(Span<Complex64> values, Span<Complex64> other, Vector256<double> quarter)
    {
        fixed (Complex64* first = values, second = other, root = roots)
        {
            var (a, b) = ((nint)first, (nint)second);
            var rest = length;
            for (var stride = 1; rest >= 4; stride *= 4, rest /= 4)
            {
                if (stride == 1) FirstStep((double*)a, (double*)b, root, quarter);
                else Step((double*)a, (double*)b, rest, stride, root, quarter);
                (a, b) = (b, a);
            }

            if (rest == 2)
            {
                LastStep((double*)a, (double*)b);
                (a, b) = (b, a);
            }

            if (a != (nint)first) other.CopyTo(values);
        }
    }

    /// <summary>The butterflies of neighbours side by side: their roots differ, and their results lie apart.</summary>
    private void FirstStep(double* from, double* to, Complex64* root, Vector256<double> quarter)
    {
        for (var p = 0; p < length / 4; p += 2)
        {
            var (sum, first, second, third) = Butterfly(from + 2 * p, length / 2, quarter);
            first = Multiply(first, root[p], root[p + 1], quarter);
            second = Multiply(second, root[2 * p], root[2 * p + 2], quarter);
            third = Multiply(third, root[3 * p], root[3 * p + 3], quarter);
            var target = to + 8 * p;
            Vector256.Create(sum.GetLower(), first.GetLower()).Store(target);
            Vector256.Create(second.GetLower(), third.GetLower()).Store(target + 4);
            Vector256.Create(sum.GetUpper(), first.GetUpper()).Store(target + 8);
            Vector256.Create(second.GetUpper(), third.GetUpper()).Store(target + 12);
        }
    }

    private void Step(double* from, double* to, int rest, int stride, Complex64* root, Vector256<double> quarter)
    {
        for (var p = 0; p < rest / 4; p++)
        {
            var (re1, im1) = Spread(root[p * stride], quarter);
            var (re2, im2) = Spread(root[2 * p * stride], quarter);
            var (re3, im3) = Spread(root[3 * p * stride], quarter);
            var source = from + 2 * stride * p;
            var target = to + 8 * stride * p;
            for (var q = 0; q < 2 * stride; q += 4)
            {
                var (sum, first, second, third) = Butterfly(source + q, length / 2, quarter);
                sum.Store(target + q);
                Multiply(first, re1, im1).Store(target + q + 2 * stride);
                Multiply(second, re2, im2).Store(target + q + 4 * stride);
                Multiply(third, re3, im3).Store(target + q + 6 * stride);
            }
        }
    }

    /// <summary>What four branches at a time leave over when the length is twice a power of four.</summary>
    private void LastStep(double* from, double* to)
    {
        for (var i = 0; i < length; i += 4)
        {
            var (a, b) = (Vector256.Load(from + i), Vector256.Load(from + length + i));
            (a + b).Store(to + i);
            (a - b).Store(to + length + i);
        }
    }

    /// <summary>The transform of four numbers that lie a quarter of the buffer apart.</summary>
    private static (Vector256<double> Sum, Vector256<double> First, Vector256<double> Second, Vector256<double> Third) Butterfly(
        double* source, int distance, Vector256<double> quarter)
    {
        var (a, b) = (Vector256.Load(source), Vector256.Load(source + distance));
        var (c, d) = (Vector256.Load(source + 2 * distance), Vector256.Load(source + 3 * distance));
        var (even, odd) = (a + c, b + d);
        var (difference, turned) = (a - c, ExchangeParts(b - d) ^ quarter);
        return (even + odd, difference - turned, even - odd, difference + turned);
    }

    private static Vector256<double> ExchangeParts(Vector256<double> values) => Vector256.Shuffle(values, Vector256.Create(1L, 0, 3, 2));

    private static (Vector256<double> Real, Vector256<double> Imaginary) Spread(Complex64 root, Vector256<double> quarter) =>
        (Vector256.Create(root.Real), Vector256.Create(root.Imaginary) ^ quarter);

    private static Vector256<double> Multiply(Vector256<double> values, Complex64 first, Complex64 second, Vector256<double> quarter) =>
        Multiply(
            values,
            Vector256.Create(first.Real, first.Real, second.Real, second.Real),
            Vector256.Create(first.Imaginary, first.Imaginary, second.Imaginary, second.Imaginary) ^ quarter);

    private static Vector256<double> Multiply(Vector256<double> values, Vector256<double> real, Vector256<double> imaginary) =>
        Vector256.MultiplyAddEstimate(values, real, ExchangeParts(values) * imaginary);
}
