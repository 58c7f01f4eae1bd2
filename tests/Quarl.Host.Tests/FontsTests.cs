using SkiaSharp;

namespace Quarl.Host.Tests;

public class FontsTests
{
    [Theory]
    [InlineData(Fonts.Regular, false)]
    [InlineData(Fonts.Medium, false)]
    [InlineData(Fonts.SemiBold, false)]
    [InlineData(Fonts.Bold, false)]
    [InlineData(Fonts.Medium, true)]
    [InlineData(Fonts.Bold, true)]
    public void Every_face_has_the_letters_and_symbols_of_our_screens(int weight, bool italic)
    {
        using var font = new SKFont(Fonts.Typeface(weight, italic));

        Assert.True(font.ContainsGlyphs("AZaz09 ñÑáéíóúüÜ¿¡ αβγδθλμµπσφωΔΩ →←↑↓ °±–—“”‘’•…✓✗×÷−≤≥≠√²€"));
    }

    [Fact]
    public void Italics_lean_and_keep_their_width()
    {
        using var upright = new SKFont(Fonts.Typeface(Fonts.Medium, italic: false), 100) { Hinting = SKFontHinting.None };
        using var italic = new SKFont(Fonts.Typeface(Fonts.Medium, italic: true), 100) { Hinting = SKFontHinting.None };

        // Capital I is a plain bar; É is made of two parts that must lean together.
        var bar = italic.GetTextPath("I").TightBounds;
        Assert.Equal(upright.GetTextPath("I").TightBounds.Width + bar.Height * 0.1655, bar.Width, 0.5);
        Assert.Equal(upright.GetTextPath("É").TightBounds.Right + bar.Height * 0.1655, italic.GetTextPath("É").TightBounds.Right, 1.0);
        Assert.Equal(upright.MeasureText("Épreuve"), italic.MeasureText("Épreuve"), 0.01);
    }
}
