using System.Numerics;
using SkiaSharp;

namespace Quarl.Host;

/// <summary>How the flat picture of a node, turned and seen in perspective, lies on a surface.</summary>
internal static class Plane
{
    /// <summary>The part of the matrix that moves points whose depth is 0.</summary>
    public static SKMatrix ToSkia(in Matrix4x4 matrix) => new(
        matrix.M11, matrix.M21, matrix.M41,
        matrix.M12, matrix.M22, matrix.M42,
        matrix.M14, matrix.M24, matrix.M44);

    /// <summary>The point of the plane that the matrix puts at a place, or null when the plane is seen from its edge.</summary>
    public static Vector2? Unproject(in Matrix4x4 matrix, Vector2 place)
    {
        // Two equations, from x·W = X and y·W = Y.
        float a = matrix.M11 - place.X * matrix.M14, b = matrix.M21 - place.X * matrix.M24, c = place.X * matrix.M44 - matrix.M41;
        float d = matrix.M12 - place.Y * matrix.M14, e = matrix.M22 - place.Y * matrix.M24, f = place.Y * matrix.M44 - matrix.M42;
        var determinant = a * e - b * d;
        if (MathF.Abs(determinant) < 1e-12f) return null;
        return new((c * e - b * f) / determinant, (a * f - c * d) / determinant);
    }
}
