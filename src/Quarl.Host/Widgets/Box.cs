using SkiaSharp;

namespace Quarl.Host;

/// <summary>A plain rectangle, with round corners, an edge and a soft shadow where they are asked for.</summary>
public sealed class Box : Graphic
{
    private const float BlurRadius = 14;
    private const int ShadowReach = (int)(3 * BlurRadius);
    private static readonly Color ShadowColor = Color.Black.WithAlpha(0.14f);
    private static readonly SKMaskFilter Blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, BlurRadius);
    private readonly SKPaint paint = new() { IsAntialias = true };
    private float corner;
    private Color edge = Color.Clear;
    private float edgeWidth = Theme.LineWidth;
    private bool shadow;
    private SKImage? softShape;
    private (float Width, float Height, float Round) painted;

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

    protected override void OnDestroyed()
    {
        softShape?.Dispose();
        softShape = null;
    }

    private void DrawShadow(SKCanvas canvas, SKRect area, float round, float opacity)
    {
        var shape = area;
        shape.Offset(0, 8);
        var (outer, inner) = (shape, area);
        outer.Inflate(ShadowReach, ShadowReach);
        inner.Inflate(-round, -round);
        // The shadow is drawn in four strips around the face. Under the face, which may fade, none may show.
        ReadOnlySpan<SKRect> strips =
        [
            new(outer.Left, outer.Top, outer.Right, inner.Top), new(outer.Left, inner.Bottom, outer.Right, outer.Bottom),
            new(outer.Left, inner.Top, inner.Left, inner.Bottom), new(inner.Right, inner.Top, outer.Right, inner.Bottom),
        ];
        // Only OpenGL takes long to blur round corners, above all without a graphics card. So there the shadow is blurred once, and stretched.
        var soft = canvas.Context is null || round <= 0 ? null : PaintSoftly(area.Size, round);
        paint.MaskFilter = soft is null ? Blur : null;
        paint.ColorF = ShadowColor.Faded(opacity);
        using var face = new SKRoundRect(area, round);
        canvas.Save();
        canvas.ClipRoundRect(face, SKClipOperation.Difference, antialias: true);
        foreach (var strip in strips)
        {
            canvas.Save();
            canvas.ClipRect(strip);
            if (soft is null) Fill(canvas, shape, round, ShadowColor, opacity);
            else DrawStretched(canvas, soft, outer);
            canvas.Restore();
        }
        canvas.Restore();
        paint.MaskFilter = null;
    }

    /// <summary>The shadow of the box, or of a smaller one that can be stretched to its size.</summary>
    private SKImage PaintSoftly(SKSize size, float round)
    {
        var least = 2 * (ShadowReach + MathF.Ceiling(round)) + 1;
        var now = (Width: Math.Min(size.Width, least), Height: Math.Min(size.Height, least), round);
        if (softShape is not null && now == painted) return softShape;
        softShape?.Dispose();
        painted = now;
        var (width, height) = (MathF.Ceiling(now.Width) + 2 * ShadowReach, MathF.Ceiling(now.Height) + 2 * ShadowReach);
        using var surface = SKSurface.Create(new SKImageInfo((int)width, (int)height, SKColorType.Alpha8));
        using var blurred = new SKPaint { IsAntialias = true, MaskFilter = Blur };
        surface.Canvas.DrawRoundRect(SKRect.Create(ShadowReach, ShadowReach, now.Width, now.Height), round, round, blurred);
        return softShape = surface.Snapshot();
    }

    /// <summary>Stretches one line and one column in the middle, around which the shadow is even.</summary>
    private void DrawStretched(SKCanvas canvas, SKImage soft, SKRect outer)
    {
        var middle = SKRectI.Create(soft.Width / 2, soft.Height / 2, 1, 1);
        // A small box that isn't stretched may end between two pixels of its image.
        var (width, height) = (Math.Max(outer.Width, soft.Width), Math.Max(outer.Height, soft.Height));
        canvas.DrawImageNinePatch(soft, middle, SKRect.Create(outer.Left, outer.Top, width, height), SKFilterMode.Linear, paint);
    }

    private void Fill(SKCanvas canvas, SKRect area, float round, Color color, float opacity)
    {
        paint.ColorF = color.Faded(opacity);
        if (round > 0) canvas.DrawRoundRect(area, round, round, paint);
        else canvas.DrawRect(area, paint);
    }
}
