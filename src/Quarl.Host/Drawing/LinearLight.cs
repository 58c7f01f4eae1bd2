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
    private const string Encoder = """
        uniform shader light;
        uniform float seed;

        float noise(float2 place) {
            float3 p = fract(float3(place.xyx) * 0.1031 + seed);
            p += dot(p, p.yzx + 33.33);
            return fract((p.x + p.y) * p.z);
        }

        half4 main(float2 place) {
            half4 c = light.eval(place);
            float3 l = clamp(c.rgb / max(c.a, 0.0001), 0, 1);
            float3 screen = mix(12.92 * l, 1.055 * pow(max(l, 0.0031308), float3(1 / 2.4)) - 0.055, step(0.0031308, l));
            float3 spread = float3(noise(place), noise(place + 71.7), noise(place + 143.1)) - 0.5;
            return half4(half3(clamp(screen + spread / 255, 0, 1) * c.a), c.a);
        }
        """;

    private static readonly Lazy<SKRuntimeEffect> Effect = new(() =>
        SKRuntimeEffect.CreateShader(Encoder, out var errors) ?? throw new InvalidOperationException(errors));
    private readonly SKSurface surface;

    public LinearSurface(SKSizeI size, GRContext? graphics)
    {
        Size = size;
        Graphics = graphics;
        var info = new SKImageInfo(size.Width, size.Height, SKColorType.RgbaF16, SKAlphaType.Premul, SKColorSpace.CreateSrgbLinear());
        surface = (graphics is null ? null : SKSurface.Create(graphics, true, info)) ?? SKSurface.Create(info);
    }

    public SKSizeI Size { get; }

    public GRContext? Graphics { get; }

    public SKCanvas Begin()
    {
        surface.Canvas.Clear(SKColors.Transparent);
        return surface.Canvas;
    }

    /// <summary>Encodes the light for the screen and lays it over what is there.</summary>
    public void Show(SKCanvas screen, float seed)
    {
        using var image = surface.Snapshot();
        using var light = image.ToRawShader();
        using var uniforms = new SKRuntimeEffectUniforms(Effect.Value) { ["seed"] = seed };
        using var children = new SKRuntimeEffectChildren(Effect.Value) { ["light"] = light };
        using var shader = Effect.Value.ToShader(uniforms, children);
        using var paint = new SKPaint { Shader = shader };
        screen.ResetMatrix();
        screen.DrawRect(0, 0, Size.Width, Size.Height, paint);
    }

    public void Dispose() => surface.Dispose();
}
