using SkiaSharp;

namespace Quarl.Host;

/// <summary>
/// Draws its node with all below it in linear light: colours mix as light does, in steps far finer than the screen's.
/// What is finer than a step of the screen is spread over neighbouring pixels by faint noise, so that even a pattern of
/// half a step's contrast reaches the eye. It is quickest where few things lie on a plain box that fills the window.
/// </summary>
public sealed class LinearLight : Component;

/// <summary>The off-screen surface of a panel in linear light, and its way to the screen.</summary>
internal sealed class LinearSurface : IDisposable
{
    /// <summary>
    /// Half the light of white, on which faint patterns lie: they can go as far up as down. The surface holds the difference from
    /// it: its numbers are the finer the nearer they are to 0.
    /// </summary>
    private const float Mean = 0.5f;

    /// <summary>More parts than these take longer than the whole.</summary>
    private const int MostParts = 100;

    /// <summary>Turns the light that a pixel program paints into that difference; the drawing library does so with all else.</summary>
    public static readonly SKColorFilter FromLight =
        SKRuntimeEffect.BuildColorFilter($"half4 main(half4 c) {{ return half4(c.rgb - {Mean} * c.a, c.a); }}").Build();

    private static readonly SKColorSpace Difference = SKColorSpace.CreateRgb(new(1, 1, 0, 1, 0, Mean, Mean), SKColorSpaceXyz.Srgb);

    /// <summary>Half a step of the screen up or down, the same for all that is painted at a place.</summary>
    private const string Noise = $$"""
        uniform float seed;

        {{PixelProgram.Chance}}

        float noise(float2 place) { return (chance(place, float2(seed)) - 0.5) / 255; }
        """;

    /// <summary>
    /// The screen's curve, 1.055 l^(1/2.4) - 0.055, is computed as a polynomial of the fourth root, which takes a third of
    /// the time and errs by a hundredth of the screen's step.
    /// </summary>
    private const string Encoder = $$"""
        uniform shader light;
        uniform float mean;

        {{Noise}}

        half4 main(float2 place) {
            float4 c = light.eval(place);
            float3 l = max(c.rgb / max(c.a, 0.0001) + mean, 0);
            float3 r = sqrt(sqrt(l));
            float3 curve = (((0.0788558 * r - 0.32937187) * r + 1.117347) * r + 0.19804078) * r - 0.06484378;
            float3 screen = max(curve, min(12.92 * l, 0.0404));
            return half4((screen + noise(place)) * c.a, c.a);
        }
        """;

    /// <summary>Paints the ground as the encoder would, in a third of its time.</summary>
    private const string Filler = $$"""
        uniform float3 ground;

        {{Noise}}

        half4 main(float2 place) { return half4(ground + noise(place), 1); }
        """;

    private static readonly Lazy<SKRuntimeEffect> Encoding = new(() => Compile(Encoder));
    private static readonly Lazy<SKRuntimeEffect> Filling = new(() => Compile(Filler));
    private readonly SKSurface surface;

    /// <summary>
    /// Where something is drawn, in pixels: rectangles that don't overlap. On a computer without a graphics card, every pixel more
    /// takes its time.
    /// </summary>
    private readonly List<SKRectI> parts = [];

    /// <summary>The colour that fills the window behind them; null if they lie on whatever is there.</summary>
    private Color? ground;

    public LinearSurface(SKSizeI size, GRContext? graphics)
    {
        Size = size;
        Graphics = graphics;
        var info = new SKImageInfo(size.Width, size.Height, SKColorType.RgbaF16, SKAlphaType.Premul, Difference);
        surface = (graphics is null ? null : SKSurface.Create(graphics, true, info)) ?? SKSurface.Create(info);
    }

    public SKSizeI Size { get; }

    public GRContext? Graphics { get; }

    private bool IsWhole => parts is [var part] && part.Size == Size;

    /// <summary>Tells where something is going to be drawn.</summary>
    public void Include(SKRect area)
    {
        var part = SKRectI.Intersect(SKRectI.Ceiling(area, outwards: true), SKRectI.Create(Size));
        if (part.IsEmpty) return;
        for (var i = 0; i < parts.Count; i++)
        {
            if (!parts[i].IntersectsWith(part)) continue;
            part.Union(parts[i]);
            parts.RemoveAt(i);
            i = -1; // the larger part may reach others
        }
        parts.Add(part);
    }

    /// <summary>Gives out the surface for all that was included.</summary>
    /// <param name="ground">The colour that fills the window behind it; null if it lies on whatever is there.</param>
    public SKCanvas Begin(Color? ground)
    {
        this.ground = ground;
        if (ground is not { } color)
        {
            surface.Canvas.Clear(SKColors.Transparent);
            return surface.Canvas;
        }
        var area = parts.Sum(part => part.Width * part.Height);
        if (parts.Count > MostParts || area > Size.Width * Size.Height / 2) Include(SKRect.Create(Size));
        using var paint = new SKPaint { ColorF = color };
        PaintParts(surface.Canvas, paint);
        return surface.Canvas;
    }

    /// <summary>Encodes the light for the screen and lays it over what is there.</summary>
    public void Show(SKCanvas screen, float seed)
    {
        screen.ResetMatrix();
        if (ground is { } color && !IsWhole) Fill(screen, color, seed);
        using var image = surface.Snapshot();
        using var light = image.ToRawShader();
        using var uniforms = new SKRuntimeEffectUniforms(Encoding.Value) { ["mean"] = Mean, ["seed"] = seed };
        using var children = new SKRuntimeEffectChildren(Encoding.Value) { ["light"] = light };
        using var shader = Encoding.Value.ToShader(uniforms, children);
        // On a ground nothing shines through, and blending would only take time.
        using var paint = new SKPaint { Shader = shader, BlendMode = ground is null ? SKBlendMode.SrcOver : SKBlendMode.Src };
        PaintParts(screen, paint);
        parts.Clear();
    }

    public void Dispose() => surface.Dispose();

    private void Fill(SKCanvas screen, Color color, float seed)
    {
        using var uniforms = new SKRuntimeEffectUniforms(Filling.Value) { ["ground"] = new[] { color.R, color.G, color.B }, ["seed"] = seed };
        using var shader = Filling.Value.ToShader(uniforms);
        using var paint = new SKPaint { Shader = shader, BlendMode = SKBlendMode.Src };
        screen.DrawRect(SKRect.Create(Size), paint);
    }

    private void PaintParts(SKCanvas canvas, SKPaint paint)
    {
        foreach (var part in parts) canvas.DrawRect(part, paint);
    }

    private static SKRuntimeEffect Compile(string program) =>
        SKRuntimeEffect.CreateShader(program, out var errors) ?? throw new InvalidOperationException(errors);
}
