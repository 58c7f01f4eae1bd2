using System.Numerics;
using Quarl.Host;
using SkiaSharp;

namespace Brisel.Tasks.Paper;

/// <summary>
/// What is drawn on a white sheet. It keeps lines, not pixels, so they are sharp on every display, and stay when the window
/// changes. Its own pixels, in which places are told and logged, are those of the virtual screen.
/// </summary>
internal sealed class DrawingCanvas : Graphic
{
    private readonly SKPaint paint = new()
    {
        IsAntialias = true, IsStroke = true, StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round,
    };

    private readonly List<Line> settled = [];
    private readonly List<Line> fresh = [];

    private readonly LastingPicture settledPicture = new(SKColorType.Rgba8888);

    public int Width { get; private set; }

    public int Height { get; private set; }

    public float DotsPerInch { get; private set; } = 96;

    /// <summary>Clears the canvas, and gives it a size of its own. Whatever size its node has or gets, it is shown as large as that.</summary>
    public void Prepare(int width, int height, float dotsPerInch)
    {
        (Width, Height, DotsPerInch) = (width, height, dotsPerInch);
        Clear();
    }

    /// <summary>Clears the canvas, and gives it the size that its node has now.</summary>
    public void Prepare()
    {
        Engine.Arrange();
        Prepare((int)Node.Width, (int)Node.Height, Engine.Screen.DotsPerInch);
    }

    /// <summary>A size on the display in whole pixels, at least one.</summary>
    public int ToPixels(double centimeters) => Math.Max(1, (int)Math.Round(centimeters / 2.54 * DotsPerInch));

    public void Clear()
    {
        DropPictures();
        settled.Clear();
        fresh.Clear();
        Invalidate();
    }

    public Line Draw(Vector2 start, Color color, float radius)
    {
        var line = new Line(start, color, radius);
        fresh.Add(line);
        Invalidate();
        return line;
    }

    /// <summary>Lets settled lines change again. They then lie in front of the others.</summary>
    public void Revive(IEnumerable<Line> lines) => fresh.AddRange(lines.Except(fresh));

    /// <summary>Tells that lines won't change any more.</summary>
    public void Settle(IEnumerable<Line> lines)
    {
        foreach (var line in lines)
        {
            if (!fresh.Remove(line)) continue;
            line.Dispose();
            settled.Add(line);
        }
    }

    public void Repaint() => Invalidate();

    /// <summary>The part of the sheet on which something is drawn; null when it is white.</summary>
    public Picture? GetCroppedPicture()
    {
        using var whole = new SKBitmap(new SKImageInfo(Width, Height, SKColorType.Rgba8888, SKAlphaType.Opaque));
        using (var canvas = new SKCanvas(whole))
        {
            canvas.Clear(SKColors.White);
            DrawLines(canvas, new(Width, Height), [.. settled, .. fresh], line => line.Draw(canvas, paint));
        }
        var pixels = System.Runtime.InteropServices.MemoryMarshal.Cast<byte, uint>(whole.GetPixelSpan());
        var (left, top, right, bottom) = (Width, Height, -1, -1);
        for (var y = 0; y < Height; y++)
        {
            var row = pixels.Slice(y * Width, Width);
            var first = row.IndexOfAnyExcept(uint.MaxValue);
            if (first < 0) continue;
            (left, right) = (Math.Min(left, first), Math.Max(right, row.LastIndexOfAnyExcept(uint.MaxValue)));
            (top, bottom) = (Math.Min(top, y), y);
        }
        if (right < 0) return null;
        var picture = new Picture(right - left + 1, bottom - top + 1);
        picture.Draw(canvas => canvas.DrawBitmap(whole, -left, -top, SKSamplingOptions.Default));
        return picture;
    }

    protected override void Draw(SKCanvas canvas, SKSize size, float opacity)
    {
        canvas.ClipRect(SKRect.Create(size));
        settledPicture.Draw(canvas, size, Color.White.WithAlpha(opacity), settled.Count, (picture, from) =>
            DrawLines(picture, size, settled[from..], line => line.Draw(picture, paint)));
        DrawLines(canvas, size, fresh, line => line.DrawForNow(canvas, new(Width, Height), paint, opacity));
    }

    protected override void OnDestroyed() => DropPictures();

    private void DropPictures()
    {
        settledPicture.Dispose();
        foreach (var line in fresh) line.Dispose();
    }

    /// <summary>Lets lines be drawn in the sheet's own pixels.</summary>
    private void DrawLines(SKCanvas canvas, SKSize size, List<Line> lines, Action<Line> draw)
    {
        var state = canvas.Save();
        canvas.Translate(0, size.Height);
        canvas.Scale(size.Width / Width, -size.Height / Height);
        lines.ForEach(draw);
        canvas.RestoreToCount(state);
    }
}
