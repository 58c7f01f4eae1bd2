using SkiaSharp;

namespace Quarl.Host;

/// <summary>
/// A small program that computes the colour of each pixel, in the shading language of the drawing library:
/// <c>uniform float contrast; half4 main(float2 place) { … }</c>, with the place in virtual pixels from the upper left of
/// the node. Below a <see cref="LinearLight"/> the colour is light from 0 to 1, elsewhere it is encoded as for the screen.
/// A picture joins in as <c>uniform shader noise;</c> and is read by <c>noise.eval(place)</c>, in its own pixels.
/// Compile once, use for any number of images.
/// </summary>
public sealed class PixelProgram
{
    /// <summary>
    /// A function for programs that need chance: a number from 0 to 1 for each grain, which is a pixel or a group of them. The same seed
    /// gives the same numbers, on every graphics card.
    /// </summary>
    public const string Chance = """
        float chance(float2 grain, float2 seed) {
            float3 p = fract(float3(grain.xyx + seed.xyx * 977) * 0.1031);
            p += dot(p, p.yzx + 33.33);
            return fract((p.x + p.y) * p.z);
        }
        """;

    private readonly SKRuntimeEffect effect;

    /// <summary>Filled for one image after the other; images of several hosts may share the program.</summary>
    private readonly SKRuntimeEffectUniforms uniforms;
    private readonly Lock gate = new();

    public PixelProgram(string source)
    {
        effect = SKRuntimeEffect.CreateShader(source, out var errors)
            ?? throw new ArgumentException($"The pixel program can't be compiled: {errors}");
        uniforms = new(effect);
    }

    /// <summary>How many numbers, vectors and pictures it reads.</summary>
    internal int InputCount => effect.Uniforms.Count + effect.Children.Count;

    internal bool Knows(string name) => effect.Uniforms.Contains(name) || effect.Children.Contains(name);

    internal SKShader With(Dictionary<string, float[]> numbers, Dictionary<string, Picture> pictures)
    {
        lock (gate)
        {
            uniforms.Reset();
            foreach (var (name, value) in numbers) uniforms[name] = value.Length == 1 ? value[0] : (SKRuntimeEffectUniform)value;
            if (pictures.Count == 0) return effect.ToShader(uniforms);
            using var children = new SKRuntimeEffectChildren(effect);
            var smooth = new SKSamplingOptions(SKFilterMode.Linear);
            foreach (var (name, picture) in pictures)
            {
                children[name] = picture.Image.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, smooth);
            }
            return effect.ToShader(uniforms, children);
        }
    }
}

/// <summary>
/// A node's rectangle, painted by a pixel program with numbers and pictures of its own. Nothing is drawn until all of them are set:
/// memory that nobody has filled would be drawn instead.
/// </summary>
public sealed class ProgrammedImage : Graphic
{
    private readonly SKPaint paint = new();
    private readonly Dictionary<string, float[]> numbers = [];
    private readonly Dictionary<string, Picture> pictures = [];
    private SKShader? shader;

    public required PixelProgram Program { get; init; }

    /// <summary>How far from each side of the node the program shows nothing, in virtual pixels. It doesn't run there.</summary>
    public float Margin
    {
        get;
        set => Change(ref field, value);
    }

    /// <summary>What the program was given.</summary>
    internal IReadOnlyCollection<float[]> Numbers => numbers.Values;

    protected internal override float Overhang => -Margin;

    /// <summary>Sets one of the program's numbers, or a vector of them.</summary>
    public void Set(string name, params ReadOnlySpan<float> value)
    {
        if (numbers.TryGetValue(name, out var known) && value.SequenceEqual(known)) return;
        Check(name);
        if (known?.Length == value.Length) value.CopyTo(known);
        else numbers[name] = value.ToArray();
        Renew();
    }

    /// <summary>Gives the program one of its pictures.</summary>
    public void Set(string name, Picture picture)
    {
        Check(name);
        if (pictures.TryGetValue(name, out var known)) known.Changed -= Renew;
        pictures[name] = picture;
        picture.Changed += Renew;
        Renew();
    }

    protected internal override void Draw(SKCanvas canvas, SKSize size, float opacity)
    {
        if (numbers.Count + pictures.Count < Program.InputCount) return;
        paint.Shader = shader ??= Program.With(numbers, pictures);
        paint.ColorFilter = InLinearLight ? LinearSurface.FromLight : null;
        paint.ColorF = Color.White.WithAlpha(Tint.A * opacity);
        canvas.DrawRect(Margin, Margin, size.Width - 2 * Margin, size.Height - 2 * Margin, paint);
    }

    protected override void OnDestroyed()
    {
        foreach (var picture in pictures.Values) picture.Changed -= Renew;
        shader?.Dispose();
    }

    private void Check(string name)
    {
        if (!Program.Knows(name)) throw new ArgumentException($"The pixel program has nothing called \"{name}\".");
    }

    private void Renew()
    {
        shader?.Dispose();
        shader = null;
        Invalidate();
    }
}
