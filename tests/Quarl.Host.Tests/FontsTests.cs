using SkiaSharp;

namespace Quarl.Host.Tests;

public class FontsTests
{
    [Theory]
    [InlineData(Fonts.Regular)]
    [InlineData(Fonts.Medium)]
    [InlineData(Fonts.SemiBold)]
    [InlineData(Fonts.Bold)]
    public void Every_face_has_the_letters_and_symbols_of_our_screens(int weight)
    {
        using var font = new SKFont(Fonts.Typeface(weight));

        Assert.True(font.ContainsGlyphs("AZaz09 ñÑáéíóúüÜ¿¡ αβγδθλμµπσφωΔΩ →←↑↓ °±–—“”‘’•…✓✗×÷−≤≥≠√²€"));
    }

    [Fact]
    public void Italics_lean_and_keep_their_width()
    {
        using var host = new HeadlessHost();
        Label? bar = null;
        host.Show(root => bar = root.Add("Bar").Fill().Add(new Label { Text = "I", Size = 1000 }));
        var (width, upright) = (bar!.MeasuredSize.X, Lean());
        bar.Italic = true;

        Assert.Equal(0, upright);
        Assert.InRange(Lean(), 400 * 0.16, 400 * 0.17);
        Assert.Equal(width, bar.MeasuredSize.X);

        int Lean()
        {
            using var picture = host.Picture();
            int Left(int row) => Enumerable.Range(0, picture.Width).First(x => picture.GetPixel(x, row).Red < 128);
            return Left(400) - Left(800);
        }
    }

    [Fact]
    public void What_our_fonts_lack_comes_from_the_system()
    {
        using var host = new HeadlessHost();
        Label? name = null;
        host.Show(root => name = root.Text("א"));
        Assert.SkipWhen(new SystemFonts().MatchCharacter("", Fonts.Medium, 5, SKFontStyleSlant.Upright, [], 'א') is null, "No font has Hebrew.");
        using var alef = host.Picture();
        name!.Text = "ל";
        using var lamed = host.Picture();

        // A missing letter would be a box, whichever it is.
        Assert.NotEqual(alef.Bytes, lamed.Bytes);
    }

    /// <summary>People type them into names and answers, and paste halves of them.</summary>
    [Fact]
    public void Emoji_are_shown_and_edited_like_any_sign()
    {
        using var host = new HeadlessHost();
        foreach (var text in new[] { "Well done 😀", "👨‍👩‍👧‍👦 family", "🇩🇪🇪🇸", "👍🏽中文😀中", "\uD83D", "\uDE00", "a\uD83D b", "\uDE00\uD83D" })
        {
            TextField? field = null;
            host.Show(root =>
            {
                var column = root.Centered(300);
                column.Text(text).SmallestSize = 10;
                field = column.Field("Name", text);
            });
            host.StepFrame();
            using var picture = host.Picture();
            field!.TakeFocus();
            host.PressKey(Key.End);
            host.Type("!");
            for (var sign = 0; sign < text.Length; sign++) host.PressKey(Key.Left, Key.LeftShift);
            host.StepFrame();
            Assert.Equal(text + "!", field.Text);
            Assert.Empty(host.Problems);
        }
    }
}
