namespace Quarl.Audio.Filters;

/// <summary>
/// A second-order filter: y[n] = A0 x[n] + A1 x[n-1] + A2 x[n-2] - B1 y[n-1] - B2 y[n-2]. The shapes are analog ones,
/// scaled to K = tan(angle) and brought to samples by the bilinear transform; the angle is π · frequency / sampling rate.
/// </summary>
internal readonly record struct BiQuadCoefficients(double A0, double A1, double A2, double B1, double B2)
{
    private const double Butterworth = 0.7071067811865475;

    public static BiQuadCoefficients LowPass(double angle, double q) => Resonant(angle, q, (q, k) => new(0, 0, q * k * k));

    public static BiQuadCoefficients HighPass(double angle, double q) => Resonant(angle, q, (q, k) => new(q, 0, 0));

    public static BiQuadCoefficients BandPass(double angle, double q) => Resonant(angle, q, (q, k) => new(0, k, 0));

    public static BiQuadCoefficients Notch(double angle, double q) => Resonant(angle, q, (q, k) => new(q, 0, q * k * k));

    public static BiQuadCoefficients LowShelf(double angle, double decibels)
    {
        var (k, v) = (Scale(angle), Math.Pow(10, Math.Abs(decibels) / 20));
        return Shelf(k, decibels, new(1, Math.Sqrt(2 * v) * k, v * k * k));
    }

    public static BiQuadCoefficients HighShelf(double angle, double decibels)
    {
        var (k, v) = (Scale(angle), Math.Pow(10, Math.Abs(decibels) / 20));
        return Shelf(k, decibels, new(v, Math.Sqrt(2 * v) * k, k * k));
    }

    /// <param name="q">The quality factor; not a finite number stands for a Butterworth filter's.</param>
    private static BiQuadCoefficients Resonant(double angle, double q, Func<double, double, Quadratic> numerator)
    {
        if (!double.IsFinite(q)) q = Butterworth;
        if (q < 0) throw new StreamCompositionException($"A filter with a quality of {q} would grow louder without limit.");
        var k = Scale(angle);
        return Divide(numerator(q, k), new(q, k, q * k * k));
    }

    private static BiQuadCoefficients Shelf(double k, double decibels, Quadratic raised)
    {
        var flat = new Quadratic(1, Math.Sqrt(2) * k, k * k);
        return decibels >= 0 ? Divide(raised, flat) : Divide(flat, raised);
    }

    /// <summary>From half the sampling rate on, a section would feed on itself and grow without limit.</summary>
    private static double Scale(double angle) => Math.Tan(Math.Clamp(angle, 1e-9, 0.4999 * Math.PI));

    private static BiQuadCoefficients Divide(Quadratic numerator, Quadratic denominator)
    {
        var (a0, a1, a2) = numerator.Bilinear();
        var (b0, b1, b2) = denominator.Bilinear();
        return new(a0 / b0, a1 / b0, a2 / b0, b1 / b0, b2 / b0);
    }

    /// <summary>Second s² + First s + Constant.</summary>
    private readonly record struct Quadratic(double Second, double First, double Constant)
    {
        public (double, double, double) Bilinear() => (Second + First + Constant, 2 * (Constant - Second), Second - First + Constant);
    }
}

/// <summary>The two memories of a second-order filter, and the step from one sample to the next.</summary>
internal struct BiQuadSection
{
    private double z1;
    private double z2;

    public float Process(float sample, in BiQuadCoefficients by)
    {
        var output = by.A0 * sample + z1;
        z1 = by.A1 * sample + z2 - by.B1 * output;
        z2 = by.A2 * sample - by.B2 * output;
        return (float)output;
    }
}
