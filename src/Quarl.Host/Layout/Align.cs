using System.Numerics;

namespace Quarl.Host;

/// <summary>Names for places within a rectangle, as fractions of it from the lower left.</summary>
public static class Align
{
    public static readonly Vector2 UpperLeft = new(0, 1);
    public static readonly Vector2 UpperCenter = new(0.5f, 1);
    public static readonly Vector2 UpperRight = new(1, 1);
    public static readonly Vector2 MiddleLeft = new(0, 0.5f);
    public static readonly Vector2 Center = new(0.5f, 0.5f);
    public static readonly Vector2 MiddleRight = new(1, 0.5f);
    public static readonly Vector2 LowerLeft = new(0, 0);
    public static readonly Vector2 LowerCenter = new(0.5f, 0);
    public static readonly Vector2 LowerRight = new(1, 0);
}
