/*
 * Holds an immutable complex number and does its arithmetic, polar forms, powers, logarithms and
 * trigonometry. Products, logarithms, powers and the inverse trigonometric functions are worked
 * out here, while quotients, square roots and the forward trigonometric functions pass through
 * System.Numerics.Complex by way of ToNumerics and From. Many static functions only forward to an
 * operator or instance method, so a rule is changed there. The Is... tests compare exactly,
 * whereas == goes through Equals and forgives rounding, so the two can disagree.
 */
using System.Numerics;

namespace Quarl.Mathematics;

/// <summary>
/// A complex number of two doubles. Equality forgives rounding: numbers are equal when both parts are within a few
/// units in the last place.
/// </summary>
public readonly struct Complex64(double real, double imaginary)
    : IEquatable<Complex64>, IFormattable, IAdditionOperators<Complex64, Complex64, Complex64>
{
    private readonly double realPart = real;
    private readonly double imaginaryPart = imaginary;

    public static readonly Complex64 Zero = new(0, 0);
    public static readonly Complex64 One = new(1, 0);
    public static readonly Complex64 ImaginaryOne = new(0, 1);
    public static readonly Complex64 PositiveInfinity = new(double.PositiveInfinity, double.PositiveInfinity);
    public static readonly Complex64 NaN = new(double.NaN, double.NaN);

    public double Real => realPart;

    public double Imaginary => imaginaryPart;

    /// <summary>The modulus, safe from overflow on the way; NaN as soon as one part is.</summary>
    public double Magnitude => IsNaN() ? double.NaN : double.Hypot(realPart, imaginaryPart);

    /// <summary>
    /// Spares the root, but overflows to infinity once a part passes about 1.3e154, where Magnitude
    /// can still be finite.
    /// </summary>
    public double MagnitudeSquared => realPart * realPart + imaginaryPart * imaginaryPart;

    /// <summary>The argument in (-π, π].</summary>
    public double Phase => imaginaryPart == 0 && realPart < 0 ? Math.PI : Math.Atan2(imaginaryPart, realPart);

    public void Deconstruct(out double real, out double imag) => (real, imag) = (realPart, imaginaryPart);

    /// <summary>
    /// Exact, though -0 counts as zero. 1e-308 fails this test and yet == Zero holds, because
    /// Approximately allows about 1.8e-307 around zero.
    /// </summary>
    public bool IsZero() => realPart == 0 && imaginaryPart == 0;

    public bool IsOne() => realPart == 1 && imaginaryPart == 0;

    public bool IsImaginaryOne() => realPart == 0 && imaginaryPart == 1;

    public bool IsReal() => imaginaryPart == 0;

    public bool IsRealNonNegative() => imaginaryPart == 0 && realPart >= 0;

    public bool IsNaN() => double.IsNaN(realPart) || double.IsNaN(imaginaryPart);

    /// <summary>
    /// Can hold together with IsNaN, as for (∞, NaN), so Equals asks for both.
    /// </summary>
    public bool IsInfinity() => double.IsInfinity(realPart) || double.IsInfinity(imaginaryPart);

    /// <summary>
    /// A negative magnitude is accepted and points the opposite way; BandpassCoefficients sums taps
    /// of either sign through this.
    /// </summary>
    public static Complex64 FromPolarCoordinates(double magnitude, double phase)
    {
        var (sin, cos) = Math.SinCos(phase);
        return new(magnitude * cos, magnitude * sin);
    }

    public static Complex64 operator +(Complex64 a, Complex64 b) => new(a.realPart + b.realPart, a.imaginaryPart + b.imaginaryPart);

    public static Complex64 operator -(Complex64 a, Complex64 b) => new(a.realPart - b.realPart, a.imaginaryPart - b.imaginaryPart);

    public static Complex64 operator -(Complex64 value) => new(-value.realPart, -value.imaginaryPart);

    /// <summary>
    /// (1, 2) * (3, 4) gives (3 - 8, 6 + 4) = (-5, 10).
    /// </summary>
    public static Complex64 operator *(Complex64 a, Complex64 b) =>
        new(a.realPart * b.realPart - a.imaginaryPart * b.imaginaryPart, a.imaginaryPart * b.realPart + a.realPart * b.imaginaryPart);

    /// <summary>
    /// Scales each part alone. Widening b to (b, 0) would add products with zero, and (∞, 1) * 2
    /// would get NaN from ∞ * 0 instead of (∞, 2). With the double on the left, the conversion and
    /// the full product are used.
    /// </summary>
    public static Complex64 operator *(Complex64 a, double b) => new(a.realPart * b, a.imaginaryPart * b);

    /// <summary>Anything divided by zero is infinite, except zero itself.</summary>
    public static Complex64 operator /(Complex64 a, Complex64 b)
    {
        // A zero divisor is sorted out before Complex sees it, since Complex would answer NaN for
        // any dividend.
        if (!b.IsZero()) return From(a.ToNumerics() / b.ToNumerics());
        return a.IsZero() ? NaN : PositiveInfinity;
    }

    public static Complex64 Add(Complex64 a, Complex64 b) => a + b;

    public static Complex64 Subtract(Complex64 a, Complex64 b) => a - b;

    public static Complex64 Negate(Complex64 value) => -value;

    public static Complex64 Multiply(Complex64 a, Complex64 b) => a * b;

    public static Complex64 Divide(Complex64 a, Complex64 b) => a / b;

    public Complex64 Conjugate() => new(realPart, -imaginaryPart);

    public static Complex64 Conjugate(Complex64 value) => value.Conjugate();

    /// <summary>One divided by this; zero for zero.</summary>
    public Complex64 Reciprocal() => IsZero() ? Zero : One / this;

    public static Complex64 Reciprocal(Complex64 value) => value.Reciprocal();

    public Complex64 Square() => new(realPart * realPart - imaginaryPart * imaginaryPart, imaginaryPart * (realPart + realPart));

    public Complex64 SquareRoot() => From(Complex.Sqrt(ToNumerics()));

    public static Complex64 Sqrt(Complex64 value) => value.SquareRoot();

    public Complex64 Exponential() => FromPolarCoordinates(Math.Exp(realPart), imaginaryPart);

    public static Complex64 Exp(Complex64 value) => value.Exponential();

    /// <summary>
    /// The principal value: -1 gives (0, π). Zero gives a real part of -∞, so Power handles a zero
    /// base before coming here.
    /// </summary>
    public Complex64 NaturalLogarithm() => new(Math.Log(Magnitude), Phase);

    public static Complex64 Log(Complex64 value) => value.NaturalLogarithm();

    /// <summary>The magnitude's logarithm to base 10, with the phase as it is.</summary>
    public Complex64 CommonLogarithm() => new(Math.Log10(Magnitude), Phase);

    public static Complex64 Log10(Complex64 value) => value.CommonLogarithm();

    /// <summary>
    /// Divides both parts, unlike CommonLogarithm: -100 to base 10 gives (2, 1.364) here and (2, π)
    /// there. Base 1 divides by zero, which yields infinity, or NaN for the value 1.
    /// </summary>
    public Complex64 Logarithm(double baseValue) => NaturalLogarithm() / Math.Log(baseValue);

    public static Complex64 Log(Complex64 value, double baseValue) => value.Logarithm(baseValue);

    public Complex64 Power(Complex64 exponent)
    {
        // Uses e^(w ln z), so rounding shows even for whole exponents: i to the power 2 gives (-1,
        // 1.2e-16), which is not == -1. Square avoids the detour.
        if (!IsZero()) return (NaturalLogarithm() * exponent).Exponential();
        if (exponent.IsZero()) return One;
        if (exponent.realPart > 0) return Zero;
        // For a zero base the sign of the exponent's real part decides. A purely imaginary
        // exponent, or a NaN real part, passes every comparison and ends as NaN.
        return exponent.realPart < 0 ? new(double.PositiveInfinity, exponent.IsReal() ? 0 : double.PositiveInfinity) : NaN;
    }

    public static Complex64 Pow(Complex64 value, Complex64 power) => value.Power(power);

    public static Complex64 Pow(Complex64 value, double power) => value.Power(power);

    public static double Abs(Complex64 value) => value.Magnitude;

    public static Complex64 Sin(Complex64 value) => From(Complex.Sin(value.ToNumerics()));

    public static Complex64 Cos(Complex64 value) => From(Complex.Cos(value.ToNumerics()));

    public static Complex64 Tan(Complex64 value) => From(Complex.Tan(value.ToNumerics()));

    public static Complex64 Sinh(Complex64 value) => From(Complex.Sinh(value.ToNumerics()));

    public static Complex64 Cosh(Complex64 value) => From(Complex.Cosh(value.ToNumerics()));

    public static Complex64 Tanh(Complex64 value) => From(Complex.Tanh(value.ToNumerics()));

    /// <summary>
    /// Computes -i ln(iz + √(1 - z²)) only where the two terms don't cancel. At 1e9i they would be
    /// -1e9 and 1e9, leaving ln 0, so that half-plane uses asin(z) = -asin(-z). The negated value
    /// fails the condition, so the recursion goes one level deep.
    /// </summary>
    public static Complex64 Asin(Complex64 value) => value.imaginaryPart > 0 || value.imaginaryPart == 0 && value.realPart < 0
        ? -Asin(-value)
        : -ImaginaryOne * (ImaginaryOne * value + (One - value.Square()).SquareRoot()).NaturalLogarithm();

    /// <summary>
    /// The same precaution for z + i√(1 - z²), which cancels in the other half-plane and on the
    /// real axis above 1; there acos(z) = π - acos(-z) is used, again one level deep.
    /// </summary>
    public static Complex64 Acos(Complex64 value) => value.imaginaryPart < 0 || value.imaginaryPart == 0 && value.realPart > 0
        ? Math.PI - Acos(-value)
        : -ImaginaryOne * (value + ImaginaryOne * (One - value.Square()).SquareRoot()).NaturalLogarithm();

    public static Complex64 Atan(Complex64 value)
    {
        // For z = 1 the logarithms' phases are -π/4 and π/4; their difference, -iπ/2, times i/2
        // gives π/4.
        var turned = ImaginaryOne * value;
        return new Complex64(0, 0.5) * ((One - turned).NaturalLogarithm() - (One + turned).NaturalLogarithm());
    }

    /// <summary>This number turned by an angle in radians.</summary>
    public Complex64 Rotation(double phase) => this * FromPolarCoordinates(1, phase);

    /// <summary>The real part of <see cref="Rotation"/>.</summary>
    public double RealRotation(double phase)
    {
        var (sin, cos) = Math.SinCos(phase);
        return realPart * cos - imaginaryPart * sin;
    }

    /// <summary>The real part of the product.</summary>
    public double RealProduct(Complex64 other) => realPart * other.realPart - imaginaryPart * other.imaginaryPart;

    /// <summary>
    /// Infinities need their own case, because ∞ - ∞ is NaN and Approximately would refuse them;
    /// all match, whatever their direction. NaN equals nothing, itself included, so use IsNaN.
    /// Tolerance is taken per part: (1, 1e-16) differs from (1, 0) however small that is beside the
    /// 1.
    /// </summary>
    public bool Equals(Complex64 other) => IsInfinity() && other.IsInfinity() && !IsNaN() && !other.IsNaN()
        || GeneralMath.Approximately(realPart, other.realPart) && GeneralMath.Approximately(imaginaryPart, other.imaginaryPart);

    /// <summary>
    /// A boxed double is not equal, as the implicit conversion doesn't apply to objects.
    /// </summary>
    public override bool Equals(object? obj) => obj is Complex64 other && Equals(other);

    public static bool operator ==(Complex64 a, Complex64 b) => a.Equals(b);

    public static bool operator !=(Complex64 a, Complex64 b) => !a.Equals(b);

    /// <summary>The same for all: whatever tells numbers apart by their digits would tell some apart that are equal.</summary>
    public override int GetHashCode() => 4563;

    public override string ToString() => ToString(null, null);

    public string ToString(IFormatProvider? provider) => ToString(null, provider);

    /// <summary>
    /// A null provider means the current culture, where a decimal comma makes (1,5, 2,5) of 1.5 and
    /// 2.5.
    /// </summary>
    public string ToString(string? format, IFormatProvider? provider = null) =>
        $"({realPart.ToString(format, provider)}, {imaginaryPart.ToString(format, provider)})";

    /// <summary>
    /// Lets real numbers stand in complex formulas, such as Math.PI - Acos(-value).
    /// </summary>
    public static implicit operator Complex64(double value) => new(value, 0);

    public static implicit operator Complex64(Complex32 value) => new(value.Real, value.Imaginary);

    /// <summary>
    /// Explicit because a double holds fewer digits than a decimal.
    /// </summary>
    public static explicit operator Complex64(decimal value) => new((double)value, 0);

    private Complex ToNumerics() => new(realPart, imaginaryPart);

    private static Complex64 From(Complex value) => new(value.Real, value.Imaginary);
}
