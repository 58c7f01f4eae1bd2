using System.Reflection;
using System.Xml.Linq;
using SkiaSharp;

namespace Quarl.Host;

/// <summary>
/// A drawing that is sharp at any size. It comes from an SVG file that holds nothing but paths, each filled with one colour:
/// drawing programs call that "convert to paths" and "plain SVG".
/// </summary>
public sealed class VectorPicture
{
    private readonly (SKPath Outline, Color Fill)[] shapes;

    private VectorPicture(SKSize size, (SKPath Outline, Color Fill)[] shapes) => (Size, this.shapes) = (size, shapes);

    private VectorPicture(XElement file)
    {
        var size = file.Attribute("viewBox")?.Value.Split(' ') is [_, _, var width, var height]
            ? new SKSize(float.Parse(width), float.Parse(height))
            : throw new InvalidDataException("The drawing doesn't say how large it is: its viewBox is missing.");
        Size = size;
        shapes = [.. file.Elements().Select(ReadShape)];
    }

    public SKSize Size { get; }

    internal int Shapes => shapes.Length;

    /// <summary>Reads a drawing that is part of the program.</summary>
    /// <param name="assembly">The project in which its file lies.</param>
    /// <param name="name">The name of the file, without its ending.</param>
    public static VectorPicture Load(Assembly assembly, string name)
    {
        using var file = assembly.GetManifestResourceStream($"{name}.svg")
            ?? throw new FileNotFoundException($"{assembly.GetName().Name} has no drawing called {name}.");
        return new(XElement.Load(file));
    }

    /// <summary>The drawing in light shades of gray, so that it takes on whatever color it is tinted with.</summary>
    public VectorPicture ToShades() => new(Size, [.. shapes.Select(shape => (shape.Outline, Color.Gray(ShadeOf(shape.Fill))))]);

    /// <summary>Paints the drawing in the middle of a new picture, as large as that allows.</summary>
    public Picture ToPicture(int width, int height)
    {
        var picture = new Picture(width, height);
        using var paint = new SKPaint { IsAntialias = true };
        picture.Draw(canvas => Draw(canvas, new(width, height), paint, Color.White, 1));
        return picture;
    }

    internal void Draw(SKCanvas canvas, SKSize space, SKPaint paint, Color tint, float opacity)
    {
        var area = SKRect.Create(space).AspectFit(Size);
        canvas.Translate(area.Left, area.Top);
        canvas.Scale(area.Width / Size.Width);
        foreach (var (outline, fill) in shapes)
        {
            paint.ColorF = (fill * tint).Faded(opacity);
            canvas.DrawPath(outline, paint);
        }
    }

    private static float ShadeOf(Color color) => Math.Min(1, 2 * (0.2126f * color.R + 0.7152f * color.G + 0.0722f * color.B));

    private static (SKPath Outline, Color Fill) ReadShape(XElement shape)
    {
        if (shape.Name.LocalName != "path" || SKPath.ParseSvgPathData(shape.Attribute("d")?.Value ?? "") is not { } outline)
        {
            throw new InvalidDataException($"A drawing holds only filled paths, not this: {shape}");
        }
        // What Skia works out about a path on first use must not happen on two threads at once.
        _ = outline.Bounds;
        return (outline, Color.Rgb(Convert.ToUInt32(shape.Attribute("fill")?.Value.TrimStart('#') ?? "000000", 16)));
    }
}

/// <summary>Shows a drawing as large as its node allows, in the middle.</summary>
public sealed class VectorImage : Graphic
{
    /// <summary>
    /// A drawing of so many shapes is painted once for the size of the window, and kept: a graphics card takes far longer for shapes than for
    /// pixels. They also fade as one, without showing what lies below them.
    /// </summary>
    private const int ManyShapes = 16;

    private readonly SKPaint paint = new() { IsAntialias = true };
    private VectorPicture? picture;
    private SKImage? painted;
    private SKMatrix lastPlace;
    private (VectorPicture Picture, SKSize Size, float Scale, Color Tint) paintedAs;

    public VectorPicture? Picture
    {
        get => picture;
        set => Change(ref picture, value);
    }

    protected internal override void Draw(SKCanvas canvas, SKSize size, float opacity)
    {
        if (picture is null || size.Width <= 0 || size.Height <= 0) return;
        if (picture.Shapes < ManyShapes || InLinearLight)
        {
            picture.Draw(canvas, size, paint, Tint, opacity);
            return;
        }

        Paint((picture, size, Engine.Screen.Scale, Tint.WithAlpha(1)));
        paint.ColorF = Color.White.WithAlpha(Tint.A * opacity);
        var (place, placeBefore) = (canvas.TotalMatrix, lastPlace);
        lastPlace = place;
        if (place == placeBefore && place.ScaleX == Engine.Screen.Scale && place.ScaleY == Engine.Screen.Scale)
        {
            // What rests lies on whole pixels: there it is sharp, and takes software OpenGL half the time.
            canvas.SetMatrix(SKMatrix.CreateTranslation(MathF.Round(place.TransX), MathF.Round(place.TransY)));
            canvas.DrawImage(painted, 0, 0, SKSamplingOptions.Default, paint);
            return;
        }
        canvas.DrawImage(painted, SKRect.Create(size), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear), paint);
    }

    protected override void OnDestroyed() => painted?.Dispose();

    private void Paint((VectorPicture Picture, SKSize Size, float Scale, Color Tint) wanted)
    {
        if (painted is not null && wanted == paintedAs) return;
        painted?.Dispose();
        paintedAs = wanted;
        var (width, height) = (MathF.Ceiling(wanted.Size.Width * wanted.Scale), MathF.Ceiling(wanted.Size.Height * wanted.Scale));
        using var surface = SKSurface.Create(new SKImageInfo((int)width, (int)height));
        surface.Canvas.Scale(width / wanted.Size.Width, height / wanted.Size.Height);
        wanted.Picture.Draw(surface.Canvas, wanted.Size, paint, wanted.Tint, 1);
        painted = surface.Snapshot();
    }
}
