/*
 * Strokes three quarters of a circle and keeps no angle of its own: the ContinuousRotation added
 * on creation turns the whole node.
 */
using SkiaSharp;

namespace Quarl.Host;

/// <summary>Turns while something takes its time.</summary>
public sealed class Spinner : Graphic
{
    private readonly SKPaint paint = new() { IsAntialias = true, IsStroke = true, StrokeWidth = 10, StrokeCap = SKStrokeCap.Round };

    public Spinner() => Tint = Theme.Accent;

    protected override void OnCreated() => Node.Add(new ContinuousRotation { Factor = -3.6, InRealTime = true });

    protected internal override void Draw(SKCanvas canvas, SKSize size, float opacity)
    {
        var area = SKRect.Create(size);
        // Half of the 10 wide stroke falls outside the arc's path, so 8 inwards leaves 3 spare.
        area.Inflate(-8, -8);
        paint.ColorF = Tint.Faded(opacity);
        canvas.DrawArc(area, 0, 270, false, paint);
    }
}
