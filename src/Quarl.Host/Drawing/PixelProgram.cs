using SkiaSharp;

namespace Quarl.Host;

/// <summary>
/// A small program that computes the colour of each pixel, in the shading language of the drawing library:
/// <c>uniform float contrast; half4 main(float2 place) { … }</c>, with the place in virtual pixels from the upper left of
/// the node. Compile once, use for any number of pictures.
/// </summary>
public sealed class PixelProgram
{
    public PixelProgram(string source) =>
        Effect = SKRuntimeEffect.CreateShader(source, out var errors) ?? throw new ArgumentException($"The pixel program can't be compiled: {errors}");

    internal SKRuntimeEffect Effect { get; }
}

/// <summary>A node's rectangle, painted by a pixel program with numbers of its own.</summary>
public sealed class ProgrammedImage : Graphic
{
    private readonly SKPaint paint = new();
    private readonly Dictionary<string, float[]> numbers = [];
    private SKShader? shader;

    public required PixelProgram Program { get; init; }

    /// <summary>Sets one of the program's numbers, or a vector of them.</summary>
    public void Set(string name, params ReadOnlySpan<float> value)
    {
        if (numbers.TryGetValue(name, out var known) && value.SequenceEqual(known)) return;
        if (!Program.Effect.Uniforms.Contains(name)) throw new ArgumentException($"The pixel program has no number called \"{name}\".");
        if (known?.Length == value.Length) value.CopyTo(known);
        else numbers[name] = value.ToArray();
        shader?.Dispose();
        shader = null;
        Invalidate();
    }

    protected internal override void Draw(SKCanvas canvas, SKSize size, float opacity)
    {
        paint.Shader = shader ??= Shader();
        paint.ColorF = Color.White with { A = Tint.A * opacity };
        canvas.DrawRect(0, 0, size.Width, size.Height, paint);
    }

    protected internal override void OnCopied() => shader = null;

    protected override void OnDestroyed() => shader?.Dispose();

    private SKShader Shader()
    {
        using var uniforms = new SKRuntimeEffectUniforms(Program.Effect);
        foreach (var (name, value) in numbers) uniforms[name] = value.Length == 1 ? value[0] : (SKRuntimeEffectUniform)value;
        return Program.Effect.ToShader(uniforms);
    }
}
