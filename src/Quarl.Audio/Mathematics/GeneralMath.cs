using System.Numerics;

namespace Quarl.Mathematics;

/// <summary>
/// Small functions of numbers. Scripts call them by name, so each type has its own overload; the rules are written
/// once, below.
/// </summary>
public static class GeneralMath
{
#pragma warning disable IDE1006 // Stored scripts know these names.
    public const double dPI = Math.PI;
    public const double d2PI = 2 * Math.PI;
    public const float fPI = MathF.PI;
    public const float f2PI = 2 * MathF.PI;

    public const double dDeg2Rad = Math.PI / 180;
    public const float fDeg2Rad = (float)dDeg2Rad;
    public const double dRad2Deg = 180 / Math.PI;
    public const float fRad2Deg = (float)dRad2Deg;

    public const float FLOAT_MANTISSA_LOWER_BOUND = 1.1920929e-7f;
    public const float FLOAT_SMALLEST_NORMAL = 1.17549435e-38f;
    public const float FLOAT_COMPARISON_MAX_FACTOR = 8 * FLOAT_MANTISSA_LOWER_BOUND;
    public const float FLOAT_COMPARISON_LOWER_BOUND = 8 * FLOAT_SMALLEST_NORMAL;
    public const double DOUBLE_MANTISSA_LOWER_BOUND = 2.220446e-16;
    public const double DOUBLE_SMALLEST_NORMAL = 2.2250738585072014e-308;
    public const double DOUBLE_COMPARISON_MAX_FACTOR = 8 * DOUBLE_MANTISSA_LOWER_BOUND;
    public const double DOUBLE_COMPARISON_LOWER_BOUND = 8 * DOUBLE_SMALLEST_NORMAL;
#pragma warning restore IDE1006

    /// <summary>The remainder in [0, <paramref name="m"/>), also for negative numbers.</summary>
    public static int Mod(int x, int m) => (x % m + m) % m;

    /// <inheritdoc cref="Mod(int, int)"/>
    public static float Mod(float x, float m) => (x % m + m) % m;

    public static double Sinh(double angle) => Math.Sinh(angle);

    public static float Sinh(float angle) => (float)Math.Sinh(angle);

    public static double Cosh(double angle) => Math.Cosh(angle);

    public static float Cosh(float angle) => (float)Math.Cosh(angle);

    public static double Tanh(double angle) => Math.Tanh(angle);

    public static float Tanh(float angle) => (float)Math.Tanh(angle);

    /// <summary>sin(πx) / πx.</summary>
    public static double Sinc(double value) => value == 0 ? 1 : Math.Sin(Math.PI * value) / (Math.PI * value);

    public static bool IsPowerOfTwo(int number) => BitOperations.IsPow2(number);

    /// <summary>The smallest power of two that is not below <paramref name="v"/>; 0 for 0 and less.</summary>
    public static int CeilingToPowerOfTwo(int v) => v <= 0 ? 0 : (int)BitOperations.RoundUpToPowerOf2((uint)v);

    /// <summary>The exponent of <see cref="CeilingToPowerOfTwo"/>.</summary>
    public static int ToNextExponentOf2(int x) => x <= 1 ? 0 : BitOperations.Log2((uint)x - 1) + 1;

    /// <summary>Limits a value; <paramref name="min"/> wins when the limits are reversed.</summary>
    public static decimal Clamp(decimal value, decimal min, decimal max) => Math.Max(min, Math.Min(max, value));

    /// <inheritdoc cref="Clamp(decimal, decimal, decimal)"/>
    public static double Clamp(double value, double min, double max) => Math.Max(min, Math.Min(max, value));

    /// <inheritdoc cref="Clamp(decimal, decimal, decimal)"/>
    public static float Clamp(float value, float min, float max) => Math.Max(min, Math.Min(max, value));

    /// <inheritdoc cref="Clamp(decimal, decimal, decimal)"/>
    public static long Clamp(long value, long min, long max) => Math.Max(min, Math.Min(max, value));

    /// <inheritdoc cref="Clamp(decimal, decimal, decimal)"/>
    public static ulong Clamp(ulong value, ulong min, ulong max) => Math.Max(min, Math.Min(max, value));

    /// <inheritdoc cref="Clamp(decimal, decimal, decimal)"/>
    public static int Clamp(int value, int min, int max) => Math.Max(min, Math.Min(max, value));

    /// <inheritdoc cref="Clamp(decimal, decimal, decimal)"/>
    public static uint Clamp(uint value, uint min, uint max) => Math.Max(min, Math.Min(max, value));

    /// <inheritdoc cref="Clamp(decimal, decimal, decimal)"/>
    public static short Clamp(short value, short min, short max) => Math.Max(min, Math.Min(max, value));

    /// <inheritdoc cref="Clamp(decimal, decimal, decimal)"/>
    public static ushort Clamp(ushort value, ushort min, ushort max) => Math.Max(min, Math.Min(max, value));

    /// <inheritdoc cref="Clamp(decimal, decimal, decimal)"/>
    public static byte Clamp(byte value, byte min, byte max) => Math.Max(min, Math.Min(max, value));

    /// <inheritdoc cref="Clamp(decimal, decimal, decimal)"/>
    public static sbyte Clamp(sbyte value, sbyte min, sbyte max) => Math.Max(min, Math.Min(max, value));

    public static decimal Clamp01(decimal value) => Clamp(value, 0, 1);

    public static double Clamp01(double value) => Clamp(value, 0, 1);

    public static float Clamp01(float value) => Clamp(value, 0, 1);

    /// <summary>The value a fraction <paramref name="t"/> of the way, never beyond the ends.</summary>
    public static decimal Lerp(decimal initial, decimal final, decimal t) => Between(initial, final, Clamp01(t));

    /// <inheritdoc cref="Lerp(decimal, decimal, decimal)"/>
    public static double Lerp(double initial, double final, double t) => Between(initial, final, Clamp01(t));

    /// <inheritdoc cref="Lerp(decimal, decimal, decimal)"/>
    public static float Lerp(float initial, float final, float t) => Between(initial, final, Clamp01(t));

    public static decimal LerpUnclamped(decimal initial, decimal final, decimal t) => Between(initial, final, t);

    public static double LerpUnclamped(double initial, double final, double t) => Between(initial, final, t);

    public static float LerpUnclamped(float initial, float final, float t) => Between(initial, final, t);

    /// <summary>How far a value is on its way, from 0 to 1; 0 when there is no way to go.</summary>
    public static decimal InverseLerp(decimal initial, decimal final, decimal value) =>
        initial == final ? 0 : Clamp01((value - initial) / (final - initial));

    /// <inheritdoc cref="InverseLerp(decimal, decimal, decimal)"/>
    public static double InverseLerp(double initial, double final, double value) =>
        initial == final ? 0 : Clamp01((value - initial) / (final - initial));

    /// <inheritdoc cref="InverseLerp(decimal, decimal, decimal)"/>
    public static float InverseLerp(float initial, float final, float value) =>
        initial == final ? 0 : Clamp01((value - initial) / (final - initial));

    /// <summary>Like <see cref="Lerp(decimal, decimal, decimal)"/>, at rest at both ends.</summary>
    public static decimal SmoothStep(decimal initial, decimal final, decimal t) => Between(initial, final, Ease(Clamp01(t)));

    /// <inheritdoc cref="SmoothStep(decimal, decimal, decimal)"/>
    public static double SmoothStep(double initial, double final, double t) => Between(initial, final, Ease(Clamp01(t)));

    /// <inheritdoc cref="SmoothStep(decimal, decimal, decimal)"/>
    public static float SmoothStep(float initial, float final, float t) => Between(initial, final, Ease(Clamp01(t)));

    /// <summary>Wraps a value into the range, which repeats on both sides.</summary>
    public static decimal Repeat(decimal value, decimal min, decimal max) => Wrap(value, min, max);

    /// <inheritdoc cref="Repeat(decimal, decimal, decimal)"/>
    public static double Repeat(double value, double min, double max) => Wrap(value, min, max);

    /// <inheritdoc cref="Repeat(decimal, decimal, decimal)"/>
    public static float Repeat(float value, float min, float max) => Wrap(value, min, max);

    /// <inheritdoc cref="Repeat(decimal, decimal, decimal)"/>
    public static long Repeat(long value, long min, long max) => Wrap(value, min, max);

    /// <inheritdoc cref="Repeat(decimal, decimal, decimal)"/>
    public static int Repeat(int value, int min, int max) => Wrap(value, min, max);

    /// <summary>Moves a value to and fro between the limits.</summary>
    public static decimal PingPong(decimal value, decimal min, decimal max) => min + Bounce(value - min, max - min);

    /// <inheritdoc cref="PingPong(decimal, decimal, decimal)"/>
    public static double PingPong(double value, double min, double max) => min + Bounce(value - min, max - min);

    /// <inheritdoc cref="PingPong(decimal, decimal, decimal)"/>
    public static float PingPong(float value, float min, float max) => min + Bounce(value - min, max - min);

    /// <inheritdoc cref="PingPong(decimal, decimal, decimal)"/>
    public static long PingPong(long value, long min, long max) => min + Bounce(value - min, max - min);

    /// <inheritdoc cref="PingPong(decimal, decimal, decimal)"/>
    public static int PingPong(int value, int min, int max) => min + Bounce(value - min, max - min);

    /// <summary>Moves a value to and fro between 0 and <paramref name="length"/>.</summary>
    public static decimal PingPong(decimal value, decimal length) => Bounce(value, length);

    /// <inheritdoc cref="PingPong(decimal, decimal)"/>
    public static double PingPong(double value, double length) => Bounce(value, length);

    /// <inheritdoc cref="PingPong(decimal, decimal)"/>
    public static float PingPong(float value, float length) => Bounce(value, length);

    /// <inheritdoc cref="PingPong(decimal, decimal)"/>
    public static long PingPong(long value, long length) => Bounce(value, length);

    /// <inheritdoc cref="PingPong(decimal, decimal)"/>
    public static int PingPong(int value, int length) => Bounce(value, length);

    /// <summary>
    /// Moves toward a target like a critically damped spring, never past it, and returns the new position and velocity.
    /// </summary>
    public static (decimal position, decimal velocity) SmoothDamp(
        decimal currentPosition, decimal targetPosition, decimal currentVelocity, decimal smoothTime, decimal maxSpeed, decimal deltaTime) =>
        Damp(currentPosition, targetPosition, currentVelocity, smoothTime, maxSpeed, deltaTime);

    /// <inheritdoc cref="SmoothDamp(decimal, decimal, decimal, decimal, decimal, decimal)"/>
    public static (double position, double velocity) SmoothDamp(
        double currentPosition, double targetPosition, double currentVelocity, double smoothTime, double maxSpeed, double deltaTime) =>
        Damp(currentPosition, targetPosition, currentVelocity, smoothTime, maxSpeed, deltaTime);

    /// <inheritdoc cref="SmoothDamp(decimal, decimal, decimal, decimal, decimal, decimal)"/>
    public static (float position, float velocity) SmoothDamp(
        float currentPosition, float targetPosition, float currentVelocity, float smoothTime, float maxSpeed, float deltaTime) =>
        Damp(currentPosition, targetPosition, currentVelocity, smoothTime, maxSpeed, deltaTime);

    /// <summary>Whether two numbers differ by no more than eight units in the last place.</summary>
    public static bool Approximately(float a, float b) =>
        Math.Abs(b - a) <= Math.Max(Math.Max(Math.Abs(a), Math.Abs(b)) * FLOAT_COMPARISON_MAX_FACTOR, FLOAT_COMPARISON_LOWER_BOUND);

    /// <inheritdoc cref="Approximately(float, float)"/>
    public static bool Approximately(double a, double b) =>
        Math.Abs(b - a) <= Math.Max(Math.Max(Math.Abs(a), Math.Abs(b)) * DOUBLE_COMPARISON_MAX_FACTOR, DOUBLE_COMPARISON_LOWER_BOUND);

    public static double Accuracy(double hits, double trials) => hits == 0 ? 0 : hits / trials;

    /// <summary>The mean, or <paramref name="defaultValue"/> where there is nothing to take it of.</summary>
    public static double SafeAverage(IEnumerable<double>? source, double defaultValue = 0) =>
        source?.Select(value => (double?)value).Average() ?? defaultValue;

    private static T Between<T>(T initial, T final, T t) where T : INumber<T> => t * final + (T.One - t) * initial;

    private static T Ease<T>(T t) where T : INumber<T> => t * t * (T.CreateChecked(3) - t - t);

    private static T Wrap<T>(T value, T min, T max) where T : INumber<T>
    {
        var rest = (value - min) % (max - min);
        return rest >= T.Zero ? rest + min : rest + max;
    }

    private static T Bounce<T>(T value, T length) where T : INumber<T>
    {
        var rest = value % (length + length);
        return length - T.Abs((rest < T.Zero ? rest + length + length : rest) - length);
    }

    private static (T Position, T Velocity) Damp<T>(T position, T target, T velocity, T smoothTime, T maxSpeed, T deltaTime) where T : INumber<T>
    {
        var time = T.Max(T.CreateChecked(0.0001), smoothTime);
        var stiffness = T.CreateChecked(2) / time;
        var x = stiffness * deltaTime;
        var decay = T.One / (T.One + x + T.CreateChecked(0.48) * x * x + T.CreateChecked(0.235) * x * x * x);

        var change = T.Max(-maxSpeed * time, T.Min(maxSpeed * time, position - target));
        var push = (velocity + stiffness * change) * deltaTime;
        var next = position - change + (change + push) * decay;
        return target > position != target < next
            ? (next, (velocity - stiffness * push) * decay)
            : (target, (next - target) / deltaTime);
    }
}
