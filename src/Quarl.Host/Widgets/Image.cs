using SkiaSharp;

namespace Quarl.Host;

/// <summary>Shows a picture: whole, in part, or stretched between fixed corners.</summary>
public sealed class Image : Graphic, ISized
{
    /// <summary>Multiplies colours, below a <see cref="LinearLight"/> as a filter before a lamp does.</summary>
    private static readonly SKRuntimeEffect Tinted = SKRuntimeEffect.CreateColorFilter("""
        layout(color) uniform half4 tint;

        half4 main(half4 c) {
            return half4(fromLinearSrgb(toLinearSrgb(c.rgb / max(c.a, 0.0001)) * toLinearSrgb(tint.rgb)) * c.a, c.a);
        }
        """, out _);

    private readonly SKPaint paint = new() { IsAntialias = true };
    private Picture? picture;
    private bool keepAspect;
    private Margins? slices;
    private float shown = 1;
    private Axis shownAlong = Axis.X;
    private bool smooth = true;
    private Color filter = Color.White;

    public Picture? Picture
    {
        get => picture;
        set
        {
            if (picture is not null) picture.Changed -= Invalidate;
            Change(ref picture, value);
            if (picture is not null) picture.Changed += Invalidate;
        }
    }

    /// <summary>Whether the picture keeps its shape, in the middle of the node, instead of filling it.</summary>
    public bool KeepAspect
    {
        get => keepAspect;
        set => Change(ref keepAspect, value);
    }

    /// <summary>The widths of the picture's edges that keep their size while the middle is stretched.</summary>
    public Margins? Slices
    {
        get => slices;
        set => Change(ref slices, value);
    }

    /// <summary>The share of the picture that is shown, from the left or from below.</summary>
    public float Shown
    {
        get => shown;
        set => Change(ref shown, Math.Clamp(value, 0, 1));
    }

    public Axis ShownAlong
    {
        get => shownAlong;
        set => Change(ref shownAlong, value);
    }

    /// <summary>Whether enlarged pixels blend into each other.</summary>
    public bool Smooth
    {
        get => smooth;
        set => Change(ref smooth, value);
    }

    public AxisSize? Wish(Axis axis) => picture is null ? null : new(0, axis == Axis.X ? picture.Width : picture.Height);

    protected internal override void Draw(SKCanvas canvas, SKSize size, float opacity)
    {
        if (picture?.Image is not { } image || shown <= 0) return;
        var area = SKRect.Create(size);
        if (keepAspect) area = area.AspectFit(new(picture.Width, picture.Height));
        if (shown < 1)
        {
            canvas.ClipRect(shownAlong == Axis.X
                ? new(area.Left, area.Top, area.Left + area.Width * shown, area.Bottom)
                : new(area.Left, area.Bottom - area.Height * shown, area.Right, area.Bottom));
        }
        paint.ColorF = Color.White.WithAlpha(Tint.A * opacity);
        if (Tint.WithAlpha(1) != filter)
        {
            filter = Tint.WithAlpha(1);
            using var uniforms = new SKRuntimeEffectUniforms(Tinted) { ["tint"] = (SKColorF)filter };
            paint.ColorFilter = filter == Color.White ? null : Tinted.ToColorFilter(uniforms);
        }
        var (filterMode, mipmaps) = smooth ? (SKFilterMode.Linear, SKMipmapMode.Linear) : (SKFilterMode.Nearest, SKMipmapMode.None);
        if (slices is not { } edges)
        {
            canvas.DrawImage(image, area, new SKSamplingOptions(filterMode, mipmaps), paint);
            return;
        }
        var middle = new SKRectI((int)edges.Left, (int)edges.Top, picture.Width - (int)edges.Right, picture.Height - (int)edges.Bottom);
        canvas.DrawImageNinePatch(image, middle, area, filterMode, paint);
    }

    protected override void OnDestroyed() => Picture = null;
}
