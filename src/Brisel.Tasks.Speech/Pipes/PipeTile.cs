/*
 * Draws a tile whose pipe can turn and fill with water, and a tank with a water level. A tile is
 * drawn in a square of 100 units scaled to its size: first the plate, then the pipe in a base
 * position that is rotated into place, the water over it, and the end pieces on top. The tank is
 * drawn in its real size. Each graphic reuses one paint, so colour and stroke must be set before
 * each shape.
 */
using Quarl.Host;
using SkiaSharp;

namespace Brisel.Tasks.Speech;

/// <summary>A pipe on its plate, with a window through which water can be seen.</summary>
public sealed class PipeTile : Graphic
{
    // In a square of 100. Each begins at the left, and is turned from there.
    private static readonly SKPath Corner = SKPath.ParseSvgPathData("M0,50 A50,50 0 0 0 50,0"), Straight = SKPath.ParseSvgPathData("M0,50 H100");
    /// <summary>
    /// The bars across the openings are 42 long, so they stand out 2 units on either side of the
    /// widest layer, which is 38.
    /// </summary>
    private static readonly SKPath CornerEnds = SKPath.ParseSvgPathData("M4,29 V71 M29,4 H71"), StraightEnds = SKPath.ParseSvgPathData("M4,29 V71 M96,29 V71");

    /// <summary>
    /// Widest first, as each layer is painted over the one before and leaves only its edges
    /// visible. The end pieces take their colours from the first two by index.
    /// </summary>
    private static readonly (Color Color, float Width)[] Layers =
    [
        (Color.Rgb(0x0B141C), 38), (Color.Rgb(0x8498AA), 32), (Color.Rgb(0xB4C4D2), 24), (Color.Rgb(0x22313E), 14),
    ];

    private static readonly Color Plate = Color.Rgb(0x2B3C4B), Rim = Color.Rgb(0x3C5062), Water = Color.Rgb(0x38C6F4), Foam = Color.Rgb(0xC9F2FF);

    private readonly SKPaint paint = new() { IsAntialias = true };
    private PipeType type = PipeType.Max;
    private float spin;
    private float filled;

    public PipeType Type
    {
        get => type;
        set => Change(ref type, value);
    }

    /// <summary>How many degrees the pipe still has to turn clockwise until it lies as it should.</summary>
    public float Spin
    {
        get => spin;
        set => Change(ref spin, value);
    }

    /// <summary>The share of the pipe that water has run through.</summary>
    public float Filled
    {
        get => filled;
        set => Change(ref filled, value);
    }

    /// <summary>Where the water comes from.</summary>
    public Side Entrance { get; set; }

    /// <summary>The side at which the drawing begins once it is turned.</summary>
    private Side Begin => type.IsStraight() ? (Side)(type - PipeType.LR) : (Side)type;

    protected override void Draw(SKCanvas canvas, SKSize size, float opacity)
    {
        canvas.Save();
        canvas.Scale(size.Width / 100, size.Height / 100);
        // DrawPipe leaves the paint set to stroke, so it must be set back before the plate is
        // filled.
        paint.IsStroke = false;
        Use(Rim, opacity);
        canvas.DrawRoundRect(1.5f, 1.5f, 97, 97, 10, 10, paint);
        Use(Plate, opacity);
        canvas.DrawRoundRect(3, 3, 94, 94, 9, 9, paint);
        if (type != PipeType.Max) DrawPipe(canvas, opacity);
        canvas.Restore();
    }

    private void DrawPipe(SKCanvas canvas, float opacity)
    {
        var (path, ends) = type.IsStraight() ? (Straight, StraightEnds) : (Corner, CornerEnds);
        // Unrotated, the paths are LT and LR, and positive angles turn clockwise. RB begins at the
        // right, which gives 180 degrees; with a Spin of 90 it is drawn at 90, looking like RT,
        // and reaches its place as Spin falls to 0.
        canvas.RotateDegrees(90 * (int)Begin - spin, 50, 50);
        paint.IsStroke = true;
        foreach (var (color, width) in Layers) Stroke(canvas, path, color, width, opacity);
        if (filled > 0)
        {
            using var measure = new SKPathMeasure(path);
            using var segment = new SKPathBuilder();
            var length = measure.Length;
            // Water entering at the path's other end must grow backwards from there. RT begins at
            // the top, so with water from the right and Filled at 0.25, the last quarter of the
            // path is drawn.
            if (Entrance == Begin) measure.GetSegment(0, filled * length, segment, startWithMoveTo: true);
            else measure.GetSegment((1 - filled) * length, length, segment, startWithMoveTo: true);
            using var wet = segment.Detach();
            Stroke(canvas, wet, Water, 15, opacity);
            Stroke(canvas, wet, Foam, 4, opacity);
        }
        // Comes after the water, so that the bars cover its ends at the openings.
        Stroke(canvas, ends, Layers[0].Color, 10, opacity);
        Stroke(canvas, ends, Layers[1].Color, 6, opacity);
    }

    private void Stroke(SKCanvas canvas, SKPath path, Color color, float width, float opacity)
    {
        paint.StrokeWidth = width;
        Use(color, opacity);
        canvas.DrawPath(path, paint);
    }

    private void Use(Color color, float opacity) => paint.ColorF = (color * Tint).Faded(opacity);
}

/// <summary>A glass tank beside the board. Water runs from one to the other.</summary>
public sealed class WaterTank : Graphic
{
    private static readonly Color Glass = Color.Rgb(0x56708A), Air = Color.Rgb(0x1D2B38), Water = Color.Rgb(0x2AA9DB), Surface = Color.Rgb(0x9BE4FB);

    private readonly SKPaint paint = new() { IsAntialias = true };
    private float level;

    /// <summary>How full it is, from 0 to 1.</summary>
    public float Level
    {
        get => level;
        set => Change(ref level, value);
    }

    protected override void Draw(SKCanvas canvas, SKSize size, float opacity)
    {
        const float round = 18, wall = 5;
        var inside = SKRect.Create(wall, wall, size.Width - 2 * wall, size.Height - 2 * wall);
        paint.ColorF = Glass.Faded(opacity);
        canvas.DrawRoundRect(SKRect.Create(size), round, round, paint);
        paint.ColorF = Air.Faded(opacity);
        canvas.DrawRoundRect(inside, round - wall, round - wall, paint);
        // Must stay before Save, or an empty tank would leave the canvas state unbalanced.
        if (level <= 0) return;
        canvas.Save();
        // The water is drawn as plain rectangles; the clip fits them to the rounded corners and
        // cuts off the surface strip where it is taller than the water.
        using (var shape = new SKRoundRect(inside, round - wall)) canvas.ClipRoundRect(shape, antialias: true);
        // Y grows downwards, so the surface is measured up from the bottom. In a tank 200 high the
        // inside runs from 5 to 195, and a level of 0.5 puts the surface at 100.
        var top = inside.Bottom - level * inside.Height;
        paint.ColorF = Water.Faded(opacity);
        canvas.DrawRect(inside.Left, top, inside.Width, inside.Bottom - top, paint);
        paint.ColorF = Surface.Faded(opacity);
        canvas.DrawRect(inside.Left, top, inside.Width, 6, paint);
        canvas.Restore();
    }
}
