using SkiaSharp;

namespace Quarl.Host;

/// <summary>A plain rectangle, with round corners, an edge and a soft shadow where they are asked for.</summary>
public sealed class Box : Graphic
{
    private const float BlurRadius = 14;
    private const float ShadowReach = 3 * BlurRadius;
    private static readonly Color ShadowColor = Color.Black.WithAlpha(0.14f);
    private static readonly SKMaskFilter Blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, BlurRadius);
    private readonly SKPaint paint = new() { IsAntialias = true };
    private float corner;
    private Color edge = Color.Clear;
    private float edgeWidth = Theme.LineWidth;
    private bool shadow;

    public float Corner
    {
        get => corner;
        set => Change(ref corner, value);
    }

    /// <summary>Colour of the line along the inside of the edge.</summary>
    public Color Edge
    {
        get => edge;
        set => Change(ref edge, value);
    }

    public float EdgeWidth
    {
        get => edgeWidth;
        set => Change(ref edgeWidth, value);
    }

    public bool Shadow
    {
        get => shadow;
        set => Change(ref shadow, value);
    }

    /// <summary>Whether the box is nothing but a rectangle that hides what lies behind it.</summary>
    internal bool IsPlain => Tint.A >= 1 && corner <= 0 && edge.A <= 0 && !shadow;

    protected internal override void Draw(SKCanvas canvas, SKSize size, float opacity)
    {
        var area = SKRect.Create(size);
        var round = Math.Min(corner, Math.Min(size.Width, size.Height) / 2);
        if (shadow) DrawShadow(canvas, area, round, opacity);
        if (Tint.A > 0) Fill(canvas, area, round, Tint, opacity);
        if (edge.A <= 0 || edgeWidth <= 0) return;
        area.Inflate(-edgeWidth / 2, -edgeWidth / 2);
        paint.IsStroke = true;
        paint.StrokeWidth = edgeWidth;
        Fill(canvas, area, Math.Max(0, round - edgeWidth / 2), edge, opacity);
        paint.IsStroke = false;
    }

    private void DrawShadow(SKCanvas canvas, SKRect area, float round, float opacity)
    {
        var shape = area;
        shape.Offset(0, 8);
        paint.MaskFilter = Blur;
        // Blurring is dear, so the shadow is drawn in four strips around the face. Under the face, which may fade, none may show.
        var (outer, inner) = (shape, area);
        outer.Inflate(ShadowReach, ShadowReach);
        inner.Inflate(-round, -round);
        ReadOnlySpan<SKRect> strips =
        [
            new(outer.Left, outer.Top, outer.Right, inner.Top), new(outer.Left, inner.Bottom, outer.Right, outer.Bottom),
            new(outer.Left, inner.Top, inner.Left, inner.Bottom), new(inner.Right, inner.Top, outer.Right, inner.Bottom),
        ];
        using var face = new SKRoundRect(area, round);
        canvas.Save();
        canvas.ClipRoundRect(face, SKClipOperation.Difference, antialias: true);
        foreach (var strip in strips)
        {
            canvas.Save();
            canvas.ClipRect(strip);
            Fill(canvas, shape, round, ShadowColor, opacity);
            canvas.Restore();
        }
        canvas.Restore();
        paint.MaskFilter = null;
    }

    private void Fill(SKCanvas canvas, SKRect area, float round, Color color, float opacity)
    {
        paint.ColorF = color.Faded(opacity);
        if (round > 0) canvas.DrawRoundRect(area, round, round, paint);
        else canvas.DrawRect(area, paint);
    }
}
