using Quarl.Host;
using SkiaSharp;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>A drawing in lines of the colour of what it lies on.</summary>
/// <param name="lines">In a square of 100.</param>
public abstract class LinePicture(string lines) : Graphic
{
    private readonly SKPath path = SKPath.ParseSvgPathData(lines);
    private readonly SKPaint paint = new() { IsAntialias = true, IsStroke = true, StrokeWidth = 6, StrokeCap = SKStrokeCap.Round };

    protected override void Draw(SKCanvas canvas, SKSize size, float opacity)
    {
        canvas.Translate((size.Width - size.Height) / 2, 0);
        canvas.Scale(size.Height / 100);
        paint.ColorF = Tint.Faded(opacity);
        canvas.DrawPath(path, paint);
    }
}

/// <summary>An ear that hears something: the outline, the fold within, and two waves that arrive.</summary>
public sealed class EarPicture() : LinePicture(
    "M30,42 C30,20 44,10 58,10 C76,10 88,24 88,42 C88,58 72,62 68,74 C65,84 60,90 50,90 C42,90 37,85 36,78 "
    + "M44,44 C44,32 50,25 58,25 C67,25 73,32 73,41 C73,51 60,50 60,60 C60,65 56,67 52,65 "
    + "M20,30 C14,40 14,54 20,64 M8,22 C-2,38 -2,56 8,72");

/// <summary>An eye: the lids, the iris and the pupil.</summary>
public sealed class EyePicture() : LinePicture(
    "M4,50 C22,24 40,16 50,16 C60,16 78,24 96,50 C78,76 60,84 50,84 C40,84 22,76 4,50 Z "
    + "M50,30 A20,20 0 1 1 49.9,30 Z M50,45 A5,5 0 1 1 49.9,45 Z");
