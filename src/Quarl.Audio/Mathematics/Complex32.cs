/*
 * Holds a complex number as an immutable pair of floats. Sums, products and tests of the parts are
 * worked out directly in floats. Division, powers, logarithms and trigonometric functions widen
 * the value to Complex64, through Wide or by implicit conversion of the argument, and come back
 * through Round or a cast, so the narrowing to float happens once, at the end. Static methods that
 * have an operator or instance counterpart merely forward to it. Equality is approximate, whereas
 * IsZero and its relatives compare exactly.
 */
namespace Quarl.Mathematics;

/// <summary>A complex number of two floats. What needs more than products and sums is worked out in <see cref="Complex64"/>.</summary>
public readonly struct Complex32(float real, float imaginary) : IEquatable<Complex32>, IFormattable
{
    private readonly float realPart = real;
    private readonly float imaginaryPart = imaginary;

    public static readonly Complex32 Zero = new(0, 0);
    public static readonly Complex32 One = new(1, 0);
    public static readonly Complex32 ImaginaryOne = new(0, 1);
    /// <summary>
    /// Both parts are infinite here, though IsInfinity is content with one.
    /// </summary>
    public static readonly Complex32 PositiveInfinity = new(float.PositiveInfinity, float.PositiveInfinity);
    public static readonly Complex32 NaN = new(float.NaN, float.NaN);

    public float Real => realPart;

    public float Imaginary => imaginaryPart;

    public float Magnitude => (float)Wide.Magnitude;

    /// <summary>
    /// Stays in floats and needs no root, but overflows early: a part of 2e19 already gives
    /// infinity, since 4e38 is beyond the largest float, while Magnitude goes through doubles.
    /// </summary>
    public float MagnitudeSquared => realPart * realPart + imaginaryPart * imaginaryPart;

    /// <summary>The argument in (-π, π].</summary>
    public float Phase => (float)Wide.Phase;

    /// <summary>
    /// Widening loses nothing, as a double holds every float exactly, and it leaves room for
    /// intermediate results: 3e20 squared is 9e40, too large for a float.
    /// </summary>
    private Complex64 Wide => this;

    public void Deconstruct(out float real, out float imag) => (real, imag) = (realPart, imaginaryPart);

    /// <summary>
    /// Exact, unlike ==, so a tiny rounding residue makes it false; negative zero counts as zero.
    /// </summary>
    public bool IsZero() => realPart == 0 && imaginaryPart == 0;

    public bool IsOne() => realPart == 1 && imaginaryPart == 0;

    /// <summary>
    /// The real part must be exactly 0: a residue of 6e-17, which is what the cosine of π/2 comes
    /// to in doubles, is enough to fail.
    /// </summary>
    public bool IsImaginaryOne() => realPart == 0 && imaginaryPart == 1;

    public bool IsReal() => imaginaryPart == 0;

    public bool IsRealNonNegative() => imaginaryPart == 0 && realPart >= 0;

    public bool IsNaN() => float.IsNaN(realPart) || float.IsNaN(imaginaryPart);

    /// <summary>
    /// One infinite part suffices, so a number with an infinite and a NaN part answers true here
    /// and to IsNaN.
    /// </summary>
    public bool IsInfinity() => float.IsInfinity(realPart) || float.IsInfinity(imaginaryPart);

    public static Complex32 FromPolarCoordinates(double magnitude, double phase) => Round(Complex64.FromPolarCoordinates(magnitude, phase));

    public static Complex32 operator +(Complex32 a, Complex32 b) => new(a.realPart + b.realPart, a.imaginaryPart + b.imaginaryPart);

    public static Complex32 operator -(Complex32 a, Complex32 b) => new(a.realPart - b.realPart, a.imaginaryPart - b.imaginaryPart);

    public static Complex32 operator -(Complex32 value) => new(-value.realPart, -value.imaginaryPart);

    /// <summary>
    /// (1, 2) times (3, 4) gives (3 - 8, 6 + 4) = (-5, 10). The partial products are floats, so
    /// large factors can overflow, and infinity minus infinity leaves NaN in the real part.
    /// </summary>
    public static Complex32 operator *(Complex32 a, Complex32 b) =>
        new(a.realPart * b.realPart - a.imaginaryPart * b.imaginaryPart, a.imaginaryPart * b.realPart + a.realPart * b.imaginaryPart);

    /// <summary>Anything divided by zero is infinite, except zero itself.</summary>
    public static Complex32 operator /(Complex32 a, Complex32 b) => Round(a.Wide / b.Wide);

    public static Complex32 Add(Complex32 a, Complex32 b) => a + b;

    public static Complex32 Subtract(Complex32 a, Complex32 b) => a - b;

    public static Complex32 Negate(Complex32 value) => -value;

    public static Complex32 Multiply(Complex32 a, Complex32 b) => a * b;

    public static Complex32 Divide(Complex32 a, Complex32 b) => a / b;

    public Complex32 Conjugate() => new(realPart, -imaginaryPart);

    public static Complex32 Conjugate(Complex32 value) => value.Conjugate();

    /// <summary>One divided by this; zero for zero.</summary>
    public Complex32 Reciprocal() => Round(Wide.Reciprocal());

    public static Complex32 Reciprocal(Complex32 value) => value.Reciprocal();

    /// <summary>
    /// Goes through doubles, unlike value * value, so the partial products of large floats don't
    /// overflow before they are subtracted.
    /// </summary>
    public Complex32 Square() => Round(Wide.Square());

    public Complex32 SquareRoot() => Round(Wide.SquareRoot());

    public static Complex32 Sqrt(Complex32 value) => value.SquareRoot();

    public Complex32 Exponential() => Round(Wide.Exponential());

    public static Complex32 Exp(Complex32 value) => value.Exponential();

    public Complex32 NaturalLogarithm() => Round(Wide.NaturalLogarithm());

    public static Complex32 Log(Complex32 value) => value.NaturalLogarithm();

    /// <inheritdoc cref="Complex64.CommonLogarithm"/>
    public Complex32 CommonLogarithm() => Round(Wide.CommonLogarithm());

    public static Complex32 Log10(Complex32 value) => value.CommonLogarithm();

    public Complex32 Logarithm(float baseValue) => Round(Wide.Logarithm(baseValue));

    public static Complex32 Log(Complex32 value, float baseValue) => value.Logarithm(baseValue);

    public Complex32 Power(Complex32 exponent) => Round(Wide.Power(exponent));

    public static Complex32 Pow(Complex32 value, Complex32 power) => value.Power(power);

    /// <summary>
    /// The float exponent becomes a Complex32 with imaginary part 0 through the implicit conversion
    /// from double.
    /// </summary>
    public static Complex32 Pow(Complex32 value, float power) => value.Power(power);

    public static float Abs(Complex32 value) => value.Magnitude;

    public static Complex32 Sin(Complex32 value) => Round(Complex64.Sin(value));

    public static Complex32 Cos(Complex32 value) => Round(Complex64.Cos(value));

    public static Complex32 Tan(Complex32 value) => Round(Complex64.Tan(value));

    public static Complex32 Sinh(Complex32 value) => Round(Complex64.Sinh(value));

    public static Complex32 Cosh(Complex32 value) => Round(Complex64.Cosh(value));

    public static Complex32 Tanh(Complex32 value) => Round(Complex64.Tanh(value));

    public static Complex32 Asin(Complex32 value) => Round(Complex64.Asin(value));

    public static Complex32 Acos(Complex32 value) => Round(Complex64.Acos(value));

    public static Complex32 Atan(Complex32 value) => Round(Complex64.Atan(value));

    /// <summary>This number turned by an angle in radians.</summary>
    public Complex32 Rotation(float phase) => Round(Wide.Rotation(phase));

    /// <summary>The real part of <see cref="Rotation"/>.</summary>
    public float RealRotation(float phase) => (float)Wide.RealRotation(phase);

    /// <summary>The real part of the product.</summary>
    public float RealProduct(Complex32 other) => realPart * other.realPart - imaginaryPart * other.imaginaryPart;

    /// <summary>
    /// Infinities without a NaN part are equal whatever their signs or infinite parts: (∞, 0)
    /// equals (0, -∞). Everything else is compared part by part within the tolerance of
    /// Approximately. GetHashCode must stay in step with this.
    /// </summary>
    public bool Equals(Complex32 other) => IsInfinity() && other.IsInfinity() && !IsNaN() && !other.IsNaN()
        || GeneralMath.Approximately(realPart, other.realPart) && GeneralMath.Approximately(imaginaryPart, other.imaginaryPart);

    public override bool Equals(object? obj) => obj is Complex32 other && Equals(other);

    /// <summary>
    /// Real numbers can stand on either side, since they convert implicitly: value == 2 compares
    /// with (2, 0).
    /// </summary>
    public static bool operator ==(Complex32 a, Complex32 b) => a.Equals(b);

    public static bool operator !=(Complex32 a, Complex32 b) => !a.Equals(b);

    /// <summary>The same for all: whatever tells numbers apart by their digits would tell some apart that are equal.</summary>
    public override int GetHashCode() => 4563;

    public override string ToString() => ToString(null, null);

    public string ToString(IFormatProvider? provider) => ToString(null, provider);

    /// <summary>
    /// Format and provider apply to each part alone; the parentheses and the comma between the
    /// parts are fixed. A null provider means the current culture, so (1.5, 2) may read (1,5, 2).
    /// </summary>
    public string ToString(string? format, IFormatProvider? provider = null) =>
        $"({realPart.ToString(format, provider)}, {imaginaryPart.ToString(format, provider)})";

    /// <summary>
    /// Also takes floats and integers, which widen to double first. The narrowing is silent: digits
    /// beyond float precision are lost, and 1e39 becomes infinity.
    /// </summary>
    public static implicit operator Complex32(double value) => new((float)value, 0);

    /// <summary>
    /// Needs a cast, and keeps about 7 of up to 29 digits; it can't overflow, as the largest
    /// decimal is near 7.9e28.
    /// </summary>
    public static explicit operator Complex32(decimal value) => new((float)value, 0);

    /// <summary>
    /// Rounds to the nearest float, not to whole numbers. Parts beyond the float range become
    /// infinite, and those too small for it become zero.
    /// </summary>
    private static Complex32 Round(Complex64 value) => new((float)value.Real, (float)value.Imaginary);
}
