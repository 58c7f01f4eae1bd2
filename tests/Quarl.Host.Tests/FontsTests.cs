/*
 * Checks fonts, text layout and text fields with several scripts. Some tests read pixels or carets
 * to see where letters lie; others click and type in a field and infer from the changed text where
 * the caret stood. The indices they compare are those of the string, which for Hebrew and Arabic
 * run against the order seen on screen.
 */
using System.Numerics;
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
        // Both values are taken before the label turns italic, as the comparison below needs the
        // upright state.
        var (width, upright) = (bar!.MeasuredSize.X, Lean());
        bar.Italic = true;

        Assert.Equal(0, upright);
        // The two rows are 400 apart, so a slant of 0.16 to 0.17 moves the left edge of the stem
        // by 64 to 68 pixels.
        Assert.InRange(Lean(), 400 * 0.16, 400 * 0.17);
        Assert.Equal(width, bar.MeasuredSize.X);

        int Lean()
        {
            using var picture = host.Picture();
            // Finds the first dark pixel of a row. It throws if the row has none, so both rows
            // must cross the letter.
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
        // Without a Hebrew font on the machine both letters would look alike, so the test is
        // skipped there.
        Assert.SkipWhen(new SystemFonts().MatchCharacter("", Fonts.Medium, 5, SKFontStyleSlant.Upright, [], 'א') is null, "No font has Hebrew.");
        using var alef = host.Picture();
        name!.Text = "ל";
        using var lamed = host.Picture();

        // A missing letter would be a box, whichever it is.
        Assert.NotEqual(alef.Bytes, lamed.Bytes);
    }

    /// <summary>The places of words, as they are seen from left to right. Each word begins where the caret stands before it.</summary>
    [Theory]
    [InlineData("שמעת 3 צלילים. לחצו על Start.", "Start לחצו צלילים 3 שמעת")]
    [InlineData("1. מה שלומך (2)?", "2 שלומך מה 1")]
    [InlineData("Hello, Ada (3).", "Hello Ada 3 .")]
    [InlineData("שלום!\nWelcome, Ada (3).", "Welcome Ada 3 .")]
    [InlineData("سمعت (3) أصوات. اضغط على Start.", "Start على اضغط أصوات 3 سمعت")]
    [InlineData("سلام!\nWelcome, Ada (3).", "Welcome Ada 3 .")]
    public void Texts_run_as_their_language_does(string text, string seen)
    {
        // The text is cut after four characters into a plain and a bold run, so the order must
        // also hold across runs.
        using var picture = new TextPicture([new(text[..4], new(40), null), new(text[4..], new(40, Fonts.Bold), null)], 2000, 0);
        // Looks up each word by its last occurrence and takes the caret before it. Sorted places
        // then mean that the words stand on screen in the order of the second string.
        var places = seen.Split(' ').Select(word => picture.Caret(text.LastIndexOf(word, StringComparison.Ordinal)).Left).ToArray();
        Assert.Equal(places.Order(), places);
        Assert.Equal(RightToLeft.Begins(text), places[^1] > 1500);
    }

    [Fact]
    public void Hebrew_is_typed_from_the_right_edge_of_a_field()
    {
        using var host = new HeadlessHost();
        TextField? field = null;
        host.Show(root => field = root.Centered(800).Field("Name"));
        host.StepFrame();
        host.Press("Name");
        host.Type("שלום עולם");
        // A hand's breadth from that edge lies the middle of the text.
        host.PressAt(field!.Node.WorldPosition + new Vector2(field.Node.Width / 2 - 130, 0));
        host.Type("-");
        // The text has 9 characters. An index of 2 to 7 shows that the click fell among them; with
        // the text at the left edge it would have fallen beyond its end.
        Assert.InRange(field.Text.IndexOf('-'), 2, 7);
    }

    [Fact]
    public void A_script_begins_at_the_left_edge_also_after_a_comment_in_Hebrew()
    {
        using var host = new HeadlessHost();
        TextField? field = null;
        host.Show(root => field = root.Centered(800).Field(text: "// שלום\nvoid Run()", lines: 2));
        field!.Code = true;
        host.StepFrame();
        // Aims 100 from the left edge and 20 below the middle, which is the second of the two
        // lines.
        host.PressAt(field.Node.WorldPosition + new Vector2(100 - field.Node.Width / 2, -20));
        host.Type("-");
        Assert.InRange(field.Text.IndexOf('-') - field.Text.IndexOf('v'), 1, 8);
    }

    /// <summary>People type them into names and answers, and paste halves of them.</summary>
    [Fact]
    public void Emoji_are_shown_and_edited_like_any_sign()
    {
        using var host = new HeadlessHost();
        // Besides joined, flag and skin-tone signs, the list has lone and swapped halves of
        // surrogate pairs, which are not valid Unicode but can stand in a string.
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
            // Length counts UTF-16 units, of which an emoji has two or more, so this presses more
            // often than there are signs and goes on at the beginning of the text. Selecting must
            // leave the text unchanged.
            for (var sign = 0; sign < text.Length; sign++) host.PressKey(Key.Left, Key.LeftShift);
            host.StepFrame();
            Assert.Equal(text + "!", field.Text);
            Assert.Empty(host.Problems);
        }
    }
}
