using SkiaSharp;

namespace Quarl.Host.Tests;

public class FontsTests
{
    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    [InlineData(true, true)]
    public void Every_face_has_the_letters_and_symbols_of_our_screens(bool bold, bool italic)
    {
        using var font = new SKFont(Fonts.Typeface(bold, italic));

        Assert.True(font.ContainsGlyphs("AZaz09 ñÑáéíóúüÜ¿¡ αβγδθλμµπσφωΔΩ →←↑↓ °±–—“”‘’•…✓✗×÷−≤≥≠√²€"));
    }

    [Fact]
    public void Italics_lean_and_keep_their_width()
    {
        using var upright = new SKFont(Fonts.Typeface(bold: false, italic: false), 100) { Hinting = SKFontHinting.None };
        using var italic = new SKFont(Fonts.Typeface(bold: false, italic: true), 100) { Hinting = SKFontHinting.None };

        // Capital I is a plain bar; É is made of two parts that must lean together.
        var bar = italic.GetTextPath("I").TightBounds;
        Assert.Equal(upright.GetTextPath("I").TightBounds.Width + bar.Height * 0.1655, bar.Width, 0.5);
        Assert.Equal(upright.GetTextPath("É").TightBounds.Right + bar.Height * 0.1655, italic.GetTextPath("É").TightBounds.Right, 1.0);
        Assert.Equal(upright.MeasureText("Épreuve"), italic.MeasureText("Épreuve"), 0.01);
    }
}
