/*
 * Computes a rotated copy or the smaller coordinate of a vector.
 */
using System.Numerics;

namespace Quarl.Extensions;

public static class Vector2Extension
{
    /// <summary>Turns a vector counter-clockwise, where y points upwards.</summary>
    public static Vector2 Rotate(this Vector2 v, float degrees)
    {
        // SinCos takes radians: 90 degrees gives sine 1 and cosine about 0, so (1, 0) becomes
        // about (0, 1).
        var (sine, cosine) = Math.SinCos(degrees * (Math.PI / 180));
        var (s, c) = ((float)sine, (float)cosine);
        return new Vector2(v.X * c - v.Y * s, v.X * s + v.Y * c);
    }

    public static float Min(this Vector2 v) => Math.Min(v.X, v.Y);
}
