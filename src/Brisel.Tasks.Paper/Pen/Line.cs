using System.Numerics;
using Quarl.Host;
using SkiaSharp;

namespace Brisel.Tasks.Paper;

/// <summary>One line on a <see cref="DrawingCanvas"/>. It can grow and change its colour until it is settled.</summary>
internal sealed class Line(Vector2 start, Color color, float radius) : IDisposable
{
    /// <summary>In points. What is longer is kept in pieces, which are drawn only once while the line grows and fades.</summary>
    private const int LongestPiece = 300;

    private readonly List<SKPath> pieces = [];
    private readonly LastingPicture picture = new(SKColorType.Alpha8);
    private SKPathBuilder way = Begin(start);
    private SKPath? path;
    private int points;

    public Color Color { get; set; } = color;

    public void Add(Vector2 place)
    {
        way.LineTo(place.X, place.Y);
        path = null;
        if (++points < LongestPiece) return;
        pieces.Add(way.Detach());
        (way, points) = (Begin(place), 0);
    }

    /// <summary>Draws a line that may be drawn again soon, and look otherwise then.</summary>
    /// <param name="sheet">On which it lies.</param>
    public void DrawForNow(SKCanvas canvas, SKSize sheet, SKPaint paint, float opacity)
    {
        picture.Draw(canvas, sheet, Color.Faded(opacity), pieces.Count, (target, from) => DrawPaths(target, paint, Color.Black, pieces[from..]));
        DrawPaths(canvas, paint, Color.Faded(opacity), [LastPiece]);
    }

    public void Draw(SKCanvas canvas, SKPaint paint) => DrawPaths(canvas, paint, Color, [.. pieces, LastPiece]);

    /// <summary>Forgets how it looks. It can be drawn all the same.</summary>
    public void Dispose() => picture.Dispose();

    private SKPath LastPiece => path ??= way.Snapshot();

    /// <summary>A line that leads nowhere is a dot.</summary>
    private static SKPathBuilder Begin(Vector2 start)
    {
        var way = new SKPathBuilder();
        way.MoveTo(start.X, start.Y);
        way.LineTo(start.X, start.Y);
        return way;
    }

    private void DrawPaths(SKCanvas canvas, SKPaint paint, Color color, List<SKPath> paths)
    {
        paint.ColorF = color;
        paint.StrokeWidth = 2 * radius;
        foreach (var piece in paths) canvas.DrawPath(piece, paint);
    }
}
