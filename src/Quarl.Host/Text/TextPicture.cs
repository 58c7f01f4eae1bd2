using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;
using Topten.RichTextKit;

namespace Quarl.Host;

/// <summary>A text that has been broken into lines and glyphs, ready to be drawn in any colour.</summary>
internal sealed class TextPicture : IDisposable
{
    private readonly TextBlock block;
    private readonly List<(SKTextBlob Glyphs, SKPath? Outlines, Color? Color)> parts = [];
    private readonly SKPaint paint = new() { IsAntialias = true };
    private readonly float emptyLine;
    private bool? builtForLight;

    /// <param name="runs">The text.</param>
    /// <param name="width">Where lines break; null: nowhere.</param>
    /// <param name="alignment">Where lines begin, from 0 for the left to 1 for the right.</param>
    /// <param name="height">What goes beyond it is left out, with an ellipsis in its place; null: nothing.</param>
    /// <param name="isCode">Whether it runs from left to right, whatever its comments are written in.</param>
    public TextPicture(IReadOnlyList<TextRun> runs, float? width, float alignment, float? height = null, bool isCode = false)
    {
        var text = string.Concat(runs.Select(run => run.Text));
        var isMarked = RightToLeft.IsMarked(text);
        IsFromRight = isMarked || !isCode && RightToLeft.Begins(text);
        block = new()
        {
            FontMapper = Fonts.Mapper,
            MaxWidth = width,
            MaxHeight = height,
            BaseDirection = IsFromRight ? TextDirection.RTL : TextDirection.LTR,
            Alignment = alignment switch { < 0.25f => IsFromRight ? TextAlignment.Right : TextAlignment.Left, > 0.75f => TextAlignment.Right, _ => TextAlignment.Center },
        };
        var place = 0;
        foreach (var run in runs)
        {
            foreach (var (part, isForeign) in IsFromRight && !isMarked
                ? RightToLeft.Split(text, place, run.Text.Length)
                : [(isMarked ? RightToLeft.Unmark(run.Text) : run.Text, false)])
            {
                // The text library knows the colour of each part only as a mark by which it is found again.
                block.AddText(part, new Style
                {
                    FontSize = run.Style.Size,
                    FontWeight = run.Style.Weight,
                    FontItalic = run.Style.Italic,
                    TextColor = run.Color?.ToBytes() ?? SKColor.Empty,
                    TextDirection = isForeign ? TextDirection.LTR : TextDirection.Auto,
                });
            }
            place += run.Text.Length;
        }
        block.Layout();
        using var font = new SKFont(Fonts.Typeface(Fonts.Medium), runs.Count > 0 ? runs[0].Style.Size : Theme.TextSize);
        emptyLine = font.Metrics.Descent - font.Metrics.Ascent + font.Metrics.Leading;
    }

    public Vector2 Size => new(MathF.Ceiling(block.MeasuredWidth), MathF.Ceiling(block.MeasuredHeight));

    public int Lines => block.LineCount;

    /// <summary>Whether the text runs from right to left.</summary>
    public bool IsFromRight { get; }

    /// <summary>Where the caret stands before a character: its upper end and its height.</summary>
    public SKRect Caret(int character)
    {
        var caret = block.GetCaretInfo(new(character)).CaretRectangle;
        return caret.Height > 0 ? caret : SKRect.Create(caret.Left, caret.Top, 0, emptyLine);
    }

    /// <summary>The character before which a point lies.</summary>
    public int CharacterAt(float x, float y) => Math.Max(0, block.HitTest(x, y).ClosestCodePointIndex);

    /// <summary>Draws the text with its upper left corner at the origin.</summary>
    /// <param name="inLight">Whether it lies below a <see cref="LinearLight"/>.</param>
    public void Draw(SKCanvas canvas, Color color, float opacity, bool inLight)
    {
        Build(inLight);
        foreach (var (glyphs, outlines, own) in parts)
        {
            paint.ColorF = (own?.Faded(color.A) ?? color).Faded(opacity);
            if (outlines is null) canvas.DrawText(glyphs, 0, 0, paint);
            else canvas.DrawPath(outlines, paint);
        }
    }

    public void Dispose()
    {
        Clear();
        paint.Dispose();
    }

    private void Clear()
    {
        foreach (var (glyphs, outlines, _) in parts)
        {
            glyphs.Dispose();
            outlines?.Dispose();
        }
        parts.Clear();
    }

    private void Build(bool forLight)
    {
        if (builtForLight == forLight) return;
        builtForLight = forLight;
        Clear();
        foreach (var line in block.Lines)
        {
            foreach (var run in line.Runs)
            {
                if (run.RunKind == FontRunKind.TrailingWhitespace || run.Glyphs.Length == 0) continue;
                // Positions between pixels and no hinting: the text keeps its shape at every scale and while it moves.
                using var font = new SKFont(run.Typeface, run.Style.FontSize)
                {
                    SkewX = run.Style.FontItalic ? Fonts.Slant : 0,
                    Edging = SKFontEdging.Antialias,
                    Hinting = SKFontHinting.None,
                    Subpixel = true,
                };
                using var builder = new SKTextBlobBuilder();
                builder.AddPositionedRun(run.Glyphs.AsSpan(), font, run.GlyphPositions.AsSpan());
                if (builder.Build() is not { } glyphs) continue;
                var mark = run.Style.TextColor;
                parts.Add((glyphs, forLight ? Outline(font, run) : null, mark == SKColor.Empty ? null : Color.FromBytes(mark)));
            }
        }
    }

    /// <summary>
    /// OpenGL takes the colour of glyphs as bytes, which have no room for what is darker than the mean light. That of shapes it takes as it
    /// is. Null for glyphs that are little pictures.
    /// </summary>
    private static SKPath? Outline(SKFont font, FontRun run)
    {
        var outlines = font.GetTextPath(MemoryMarshal.AsBytes(run.Glyphs.AsSpan()), SKTextEncoding.GlyphId, run.GlyphPositions.AsSpan());
        if (!outlines.IsEmpty) return outlines;
        outlines.Dispose();
        return null;
    }
}
