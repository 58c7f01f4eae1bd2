/*
 * Draws a rounded bar over its whole area in the ground colour, then the done part over it in the
 * tint, both faded by the opacity that is passed in.
 */
using SkiaSharp;

namespace Quarl.Host;

/// <summary>Shows how much of something is done.</summary>
public sealed class ProgressBar : Graphic
{
    private readonly SKPaint paint = new() { IsAntialias = true };
    private float share;
    private Color ground = Theme.Border;

    public ProgressBar() => Tint = Theme.Accent;

    /// <summary>The colour of what isn't done.</summary>
    public Color Ground
    {
        get => ground;
        set => Change(ref ground, value);
    }

    /// <summary>From 0 to 1.</summary>
    public float Share
    {
        get => share;
        set => Change(ref share, Math.Clamp(value, 0, 1));
    }

    protected internal override void Draw(SKCanvas canvas, SKSize size, float opacity)
    {
        var round = size.Height / 2;
        paint.ColorF = ground.Faded(opacity);
        canvas.DrawRoundRect(0, 0, size.Width, size.Height, round, round, paint);
        if (share <= 0) return;
        paint.ColorF = Tint.Faded(opacity);
        // Never narrower than it is high, so that the round ends keep their shape: at 200 by 20, a
        // share of 0.05 gives 20 instead of 10.
        canvas.DrawRoundRect(0, 0, Math.Max(size.Height, size.Width * share), size.Height, round, round, paint);
    }
}
