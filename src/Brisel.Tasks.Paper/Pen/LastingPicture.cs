using Quarl.Host;
using SkiaSharp;

namespace Brisel.Tasks.Paper;

/// <summary>
/// What was drawn stays, in the very pixels of the window, so that much of it costs no more than little. Of what grows only the new is
/// drawn.
/// </summary>
/// <param name="colors">A picture of nothing but opacity is shown in any colour.</param>
internal sealed class LastingPicture(SKColorType colors) : IDisposable
{
    private readonly SKPaint paint = new();
    private SKSurface? surface;
    private SKImage? picture;
    private (SKMatrix, SKSize) shape;
    private int drawn;

    /// <param name="tint">White shows a picture in its own colours.</param>
    /// <param name="count">How many things it is to hold.</param>
    /// <param name="draw">Draws those from a number on.</param>
    public void Draw(SKCanvas canvas, SKSize size, Color tint, int count, Action<SKCanvas, int> draw)
    {
        if (count == 0) return;
        var matrix = canvas.TotalMatrix;
        var area = SKRectI.Ceiling(matrix.MapRect(SKRect.Create(size)), outwards: true);
        if ((matrix, size) != shape) Dispose();
        if (drawn != count)
        {
            shape = (matrix, size);
            surface ??= SKSurface.Create(new SKImageInfo(area.Width, area.Height, colors, SKAlphaType.Premul));
            surface.Canvas.SetMatrix(matrix.PostConcat(SKMatrix.CreateTranslation(-area.Left, -area.Top)));
            picture?.Dispose();
            draw(surface.Canvas, drawn);
            drawn = count;
            picture = surface.Snapshot();
        }

        canvas.Save();
        canvas.ResetMatrix();
        paint.ColorF = tint;
        canvas.DrawImage(picture, area.Left, area.Top, SKSamplingOptions.Default, paint);
        canvas.Restore();
    }

    public void Dispose()
    {
        picture?.Dispose();
        surface?.Dispose();
        (picture, surface, drawn) = (null, null, 0);
    }
}
