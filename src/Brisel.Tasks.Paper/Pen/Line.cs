using System.Numerics;
using Quarl.Host;
using SkiaSharp;

namespace Brisel.Tasks.Paper;

/// <summary>One line on a <see cref="DrawingCanvas"/>. It can grow and change its colour until it is settled.</summary>
internal sealed class Line(Vector2 start, Color color, float radius)
{
    private readonly SKPathBuilder way = Begin(start);
    private SKPath? path;

    public Color Color { get; set; } = color;

    public void Add(Vector2 place)
    {
        way.LineTo(place.X, place.Y);
        path = null;
    }

    public void Draw(SKCanvas canvas, SKPaint paint, float opacity)
    {
        paint.ColorF = Color.Faded(opacity);
        paint.StrokeWidth = 2 * radius;
        canvas.DrawPath(path ??= way.Snapshot(), paint);
    }

    /// <summary>A line that leads nowhere is a dot.</summary>
    private static SKPathBuilder Begin(Vector2 start)
    {
        var way = new SKPathBuilder();
        way.MoveTo(start.X, start.Y);
        way.LineTo(start.X, start.Y);
        return way;
    }
}
