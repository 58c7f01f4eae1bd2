/*
 * Draws a pair of headphones with Skia, lights the earphone that is asked about, and adds sound
 * waves beside it while it sounds. Draw fits a fixed drawing area into the node, paints the band,
 * then has DrawEarphone paint either side from the present ear and sounding state. One paint
 * object serves all shapes, so Fill or Stroke has to set it up before each of them.
 */
using Quarl.Audio;
using Quarl.Host;
using SkiaSharp;

namespace Brisel.Laboratory;

/// <summary>Headphones, with the earphone in question lit up, and waves beside it while it sounds.</summary>
public sealed class HeadphonesPicture : Graphic
{
    // The headphones are drawn in this size, then scaled to the node.
    private const float Width = 440, Height = 300;

    /// <summary>Where the earphones have their middle, from either side.</summary>
    private const float Middle = 124;

    private readonly SKPaint paint = new() { IsAntialias = true, StrokeCap = SKStrokeCap.Round };
    private readonly SKFont font = new(Fonts.Typeface(Fonts.Bold), 72);
    private AudioChannel? ear;
    private bool sounding;

    public HeadphonesPicture() => CatchesPointer = false;

    /// <summary>Which earphone; none before the first.</summary>
    public AudioChannel? Ear
    {
        get => ear;
        set => Change(ref ear, value);
    }

    public bool Sounding
    {
        get => sounding;
        set => Change(ref sounding, value);
    }

    protected override void Draw(SKCanvas canvas, SKSize size, float opacity)
    {
        // The smaller ratio keeps the proportions, and the move centres what is left over. A node
        // of 880 x 300 gives scale 1 and a shift of 220 to the right. The shift comes before the
        // scaling, as it is in units of the node.
        var scale = Math.Min(size.Width / Width, size.Height / Height);
        canvas.Translate((size.Width - scale * Width) / 2, (size.Height - scale * Height) / 2);
        canvas.Scale(scale);

        using var band = new SKPathBuilder();
        // Half an ellipse, from the left over the top to the right. Its ends lie at height 158,
        // inside the earphones, which are drawn later and cover them.
        band.AddArc(new(Middle, 16, Width - Middle, 300), 180, 180);
        Stroke(Theme.Border, 20, opacity);
        canvas.DrawPath(band.Detach(), paint);
        DrawEarphone(canvas, AudioChannel.Left, opacity);
        DrawEarphone(canvas, AudioChannel.Right, opacity);
    }

    private void DrawEarphone(SKCanvas canvas, AudioChannel side, float opacity)
    {
        // Null equals neither side, so nothing is lit before the first ear is set.
        var lit = ear == side || ear == AudioChannel.Both;
        var centre = side == AudioChannel.Left ? Middle : Width - Middle;
        Fill(lit ? Theme.Accent : Theme.Border, opacity);
        canvas.DrawRoundRect(SKRect.Create(centre - 48, 132, 96, 152), 36, 36, paint);
        Fill(lit ? Theme.OnAccent : Theme.Surface, opacity);
        canvas.DrawText(side == AudioChannel.Left ? "L" : "R", centre, 234, SKTextAlign.Center, font, paint);
        if (!lit || !sounding) return;

        Stroke(Theme.Accent, 8, opacity);
        // Three arcs of 70 degrees, centred on the outward direction: 145 to 215 on the left, -35
        // to 35 on the right. The widest reaches x = 12 on the left, or 8 with half its stroke, so
        // it stays within the drawing.
        for (var radius = 24; radius <= 72; radius += 24)
        {
            var outside = side == AudioChannel.Left ? centre - 40 : centre + 40;
            canvas.DrawArc(
                new(outside - radius, 208 - radius, outside + radius, 208 + radius), side == AudioChannel.Left ? 145 : -35, 70, false, paint);
        }
    }

    private void Stroke(Color color, float width, float opacity)
    {
        // Fill turns stroking off, so it has to come first.
        Fill(color, opacity);
        (paint.IsStroke, paint.StrokeWidth) = (true, width);
    }

    private void Fill(Color color, float opacity)
    {
        paint.ColorF = color.Faded(opacity);
        paint.IsStroke = false;
    }
}
