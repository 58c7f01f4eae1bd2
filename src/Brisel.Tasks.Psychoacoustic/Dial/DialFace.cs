using Quarl.Host;
using SkiaSharp;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>
/// The body of a dial. Grooves in its edge slide along when it turns. They come again every few degrees, so they show that it turns,
/// and not how far it has.
/// </summary>
internal sealed class DialFace : Graphic
{
    private const int GrooveCount = 16;
    private const double GrooveDistance = 11.25;

    /// <summary>Where the first groove lies, in degrees from the top. Those on the other side are in the light.</summary>
    private const double FirstGroove = 45;

    private readonly SKPaint paint = new() { IsAntialias = true, StrokeCap = SKStrokeCap.Round };
    private double angle;

    /// <summary>Degrees, clockwise.</summary>
    public double Angle
    {
        get => angle;
        set => Change(ref angle, value);
    }

    protected override void Draw(SKCanvas canvas, SKSize size, float opacity)
    {
        var radius = size.Width / 2;
        canvas.Translate(radius, radius);
        Fill(Theme.Border, opacity);
        canvas.DrawCircle(0, 0, radius, paint);
        Fill(Theme.Surface, opacity);
        canvas.DrawCircle(0, 0, radius * 0.985f, paint);
        Fill(Theme.Sunken, opacity);
        canvas.DrawCircle(0, 0, radius * 0.76f, paint);

        (paint.IsStroke, paint.StrokeWidth) = (true, 9);
        var phase = (angle % GrooveDistance + GrooveDistance) % GrooveDistance;
        for (var i = 0; i < GrooveCount; i++)
        {
            var place = phase + i * GrooveDistance;
            var (x, y) = Math.SinCos(double.DegreesToRadians(FirstGroove + place));
            // Grooves fade in on one side and out on the other.
            paint.ColorF = Theme.Muted.Faded((float)Math.Sin(Math.PI * place / (GrooveCount * GrooveDistance)) * opacity);
            canvas.DrawLine(At(0.82), At(0.93), paint);

            SKPoint At(double share) => new((float)(x * share * radius), (float)(-y * share * radius));
        }
    }

    private void Fill(Color color, float opacity)
    {
        paint.ColorF = color.Faded(opacity);
        paint.IsStroke = false;
    }
}
