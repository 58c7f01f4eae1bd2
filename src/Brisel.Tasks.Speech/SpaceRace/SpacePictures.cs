/*
 * Draws the sky and the finish line of the race as two graphics that let the pointer through. Both
 * work out their shapes from the given size at each draw, and keep nothing but a paint.
 */
using Quarl.Host;
using SkiaSharp;

namespace Brisel.Tasks.Speech;

/// <summary>Stars, the same ones each time.</summary>
internal sealed class StarrySky : Graphic
{
    private const int Stars = 70;

    private readonly SKPaint paint = new() { IsAntialias = true };

    public StarrySky() => CatchesPointer = false;

    protected override void Draw(SKCanvas canvas, SKSize size, float opacity)
    {
        // The fixed seed repeats the same numbers at each draw, so the stars stay put. They depend
        // on the order of the calls below: alpha, x, y, radius.
        var random = new Random(5);
        for (var star = 0; star < Stars; star++)
        {
            paint.ColorF = Tint.WithAlpha(0.15f + 0.6f * random.NextSingle()).Faded(opacity);
            canvas.DrawCircle(size.Width * random.NextSingle(), size.Height * random.NextSingle(), 1 + 2 * random.NextSingle(), paint);
        }
    }
}

/// <summary>Two rows of squares.</summary>
internal sealed class FinishLine : Graphic
{
    private readonly SKPaint paint = new();

    public FinishLine() => CatchesPointer = false;

    protected override void Draw(SKCanvas canvas, SKSize size, float opacity)
    {
        var side = size.Height / 2;
        // The cast drops a column that doesn't fit whole: 105 by 20 gives a side of 10 and 10
        // columns, with 5 left bare.
        for (var column = 0; column < (int)(size.Width / side); column++)
        {
            for (var row = 0; row < 2; row++)
            {
                paint.ColorF = ((column + row) % 2 == 0 ? Color.White : Color.Gray(0.25f)).Faded(opacity);
                canvas.DrawRect(column * side, row * side, side, side, paint);
            }
        }
    }
}
