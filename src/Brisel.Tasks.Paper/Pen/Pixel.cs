using System.Numerics;

namespace Brisel.Tasks.Paper;

/// <summary>A place on a canvas, counted from its lower left.</summary>
internal readonly record struct Pixel(int X, int Y)
{
    public static Pixel At(Vector2 place) => new((int)place.X, (int)place.Y);

    /// <summary>The pixel nearest to a place.</summary>
    public static Pixel Nearest(Vector2 place) => new((int)MathF.Round(place.X), (int)MathF.Round(place.Y));

    public Vector2 ToVector() => new(X, Y);

    public float DistanceTo(Pixel other) => Vector2.Distance(ToVector(), other.ToVector());
}
