using SkiaSharp;

namespace Quarl.Host;

/// <summary>
/// Draws its node with all below it in linear light: colours mix as light does, in steps far finer than the screen's.
/// What is finer than a step of the screen is spread over neighbouring pixels by faint noise, so that even a pattern of
/// half a step's contrast reaches the eye.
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

    /// <summary>Turns the light that a pixel program paints into that difference; the drawing library does so with all else.</summary>
    public static readonly SKColorFilter FromLight =
        SKRuntimeEffect.BuildColorFilter($"half4 main(half4 c) {{ return half4(c.rgb - {Mean} * c.a, c.a); }}").Build();

    private static readonly SKColorSpace Difference = SKColorSpace.CreateRgb(new(1, 1, 0, 1, 0, Mean, Mean), SKColorSpaceXyz.Srgb);

    /// <summary>
    /// The screen's curve, 1.055 l^(1/2.4) - 0.055, is computed as a polynomial of the fourth root, which takes a third of
    /// the time and errs by a hundredth of the screen's step.
    /// </summary>
    private const string Encoder = $$"""
        uniform shader light;
        uniform float mean;
        uniform float seed;

        {{PixelProgram.Chance}}

        half4 main(float2 place) {
            float4 c = light.eval(place);
            float3 l = max(c.rgb / max(c.a, 0.0001) + mean, 0);
            float3 r = sqrt(sqrt(l));
            float3 curve = (((0.0788558 * r - 0.32937187) * r + 1.117347) * r + 0.19804078) * r - 0.06484378;
            float3 screen = max(curve, min(12.92 * l, 0.0404));
            return half4((screen + (chance(place, float2(seed)) - 0.5) / 255) * c.a, c.a);
        }
        """;

    private static readonly Lazy<SKRuntimeEffect> Effect = new(() =>
        SKRuntimeEffect.CreateShader(Encoder, out var errors) ?? throw new InvalidOperationException(errors));
    private readonly SKSurface surface;

    /// <summary>Where something was drawn, in pixels. On a computer without a graphics card, every pixel more takes its time.</summary>
    private SKRect drawn;

    public LinearSurface(SKSizeI size, GRContext? graphics)
    {
        Size = size;
        Graphics = graphics;
        var info = new SKImageInfo(size.Width, size.Height, SKColorType.RgbaF16, SKAlphaType.Premul, Difference);
        surface = (graphics is null ? null : SKSurface.Create(graphics, true, info)) ?? SKSurface.Create(info);
    }

    public SKSizeI Size { get; }

    public GRContext? Graphics { get; }

    public SKCanvas Begin()
    {
        surface.Canvas.Clear(SKColors.Transparent);
        drawn = default;
        return surface.Canvas;
    }

    /// <summary>Tells where something is about to be drawn.</summary>
    public void Include(SKRect area)
    {
        area = SKRectI.Ceiling(SKRect.Intersect(area, SKRect.Create(Size)), outwards: true);
        drawn = drawn.IsEmpty ? area : SKRect.Union(drawn, area);
    }

    /// <summary>Encodes the light for the screen and lays it over what is there.</summary>
    public void Show(SKCanvas screen, float seed)
    {
        using var image = surface.Snapshot();
        using var light = image.ToRawShader();
        using var uniforms = new SKRuntimeEffectUniforms(Effect.Value) { ["mean"] = Mean, ["seed"] = seed };
        using var children = new SKRuntimeEffectChildren(Effect.Value) { ["light"] = light };
        using var shader = Effect.Value.ToShader(uniforms, children);
        using var paint = new SKPaint { Shader = shader };
        screen.ResetMatrix();
        screen.DrawRect(drawn, paint);
    }

    public void Dispose() => surface.Dispose();
}
