/*
 * Draws the current picture again and again along the top, left and right edges of its area, and
 * nothing while there is no cue. Draw sets the color and builds one outline around the origin;
 * DrawRow repeats that outline at even steps, and a small function for each edge turns the
 * distance along the row into a point. All rows share one paint, so its color is set once for each
 * drawing, but fill or stroke anew for each picture.
 */
using Quarl.Host;
using SkiaSharp;

namespace Halvard.Tovra.RaradovoDedaz;

/// <summary>Flashes one picture all around the board: above, and on both sides. Every second one is an outline.</summary>
internal sealed class CueRows : Graphic
{
    public const float CueSize = 110;

    /// <summary>From one picture to the next, as a part of its size.</summary>
    private const float Pitch = 1.1f;

    public static readonly Color Green = Color.Rgb(0x3DDC84);

    /// <summary>
    /// Draw looks the color up by index, so a color without an entry here throws while drawing.
    /// </summary>
    private static readonly Dictionary<CueColor, Color> Colors = new()
    {
        [CueColor.Green] = Green,
        [CueColor.Red] = Color.Rgb(0xFF5A52),
        [CueColor.White] = Color.White,
        [CueColor.Yellow] = Color.Rgb(0xFFD93B),
    };

    private readonly SKPaint paint = new() { IsAntialias = true, StrokeWidth = 10, StrokeJoin = SKStrokeJoin.Round };
    private Cue? cue;

    public Cue? Cue
    {
        get => cue;
        set => Change(ref cue, value);
    }

    protected override void Draw(SKCanvas canvas, SKSize size, float opacity)
    {
        if (cue is not { } shown) return;
        paint.ColorF = Colors[shown.Color].Faded(opacity);
        using var outline = Outline(shown.Shape);
        DrawRow(canvas, outline, size.Width, (along, across) => new(along, across));
        // The sides begin below the row above.
        DrawRow(canvas, outline, size.Height - CueSize, (along, across) => new(across, CueSize + along));
        DrawRow(canvas, outline, size.Height - CueSize, (along, across) => new(size.Width - across, CueSize + along));
    }

    private void DrawRow(SKCanvas canvas, SKPath outline, float length, Func<float, float, SKPoint> place)
    {
        // A step is 1.1 * 110 = 121. A row 1000 long holds 8 pictures, which take 968; the 32 left
        // over are halved, so the first centre lies at 16 + 60.5 = 76.5. A row shorter than one
        // step stays empty.
        const float step = Pitch * CueSize;
        var count = (int)(length / step);
        var margin = (length - step * count) / 2;
        for (var i = 0; i < count; i++)
        {
            var centre = place(margin + step * (i + 0.5f), CueSize / 2);
            // Without Save and Restore the translations would add up from picture to picture.
            canvas.Save();
            canvas.Translate(centre);
            paint.IsStroke = i % 2 == 1;
            canvas.DrawPath(outline, paint);
            canvas.Restore();
        }
    }

    /// <summary>All shapes cover about the same area.</summary>
    private static SKPath Outline(CueShape shape) => shape switch
    {
        CueShape.Circle => Polyline.Through(Corners(60, 36), closed: true),
        CueShape.Square => Polyline.Through([new(-32, -32), new(32, -32), new(32, 32), new(-32, 32)], closed: true),
        CueShape.Triangle => Polyline.Through(Corners(3, 50), closed: true),
        _ => Polyline.Through(Corners(5, 41), closed: true),
    };

    /// <summary>
    /// Begins at the top and goes clockwise, as y grows downwards on the canvas: with 3 corners and
    /// a radius of 50, the first is (0, -50).
    /// </summary>
    private static IEnumerable<SKPoint> Corners(int count, float radius) =>
        from corner in Enumerable.Range(0, count)
        let angle = corner * MathF.Tau / count
        select new SKPoint(radius * MathF.Sin(angle), -radius * MathF.Cos(angle));
}
