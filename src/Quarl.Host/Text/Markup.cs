/*
 * Splits a marked-up text into runs that each have one style and colour. Read walks through the
 * tags that the pattern finds, and a stack remembers what was in force outside each open tag. Open
 * applies an opening tag, with ReadColor for its colours; a closing tag brings back the outer
 * state. A tag that is refused stays in the text as it was typed.
 */
using System.Globalization;
using System.Text.RegularExpressions;

namespace Quarl.Host;

/// <summary>A stretch of text that is set in one way; no colour means that of the whole text.</summary>
internal readonly record struct TextRun(string Text, TextStyle Style, Color? Color);

/// <summary>
/// Reads the markup of texts: <c>&lt;b&gt;</c>, <c>&lt;i&gt;</c>, <c>&lt;size=40&gt;</c> and <c>&lt;color=red&gt;</c> or
/// <c>&lt;color=#RRGGBB&gt;</c>, each until its closing tag. Anything else in angle brackets is plain text.
/// </summary>
internal static partial class Markup
{
    private static readonly Dictionary<string, Color> Colors = new(StringComparer.OrdinalIgnoreCase)
    {
        ["black"] = Color.Black,
        ["white"] = Color.White,
        ["grey"] = Color.Gray(0.5f),
        ["gray"] = Color.Gray(0.5f),
        ["red"] = Color.Rgb(0xFF0000),
        ["green"] = Color.Rgb(0x008000),
        ["blue"] = Color.Rgb(0x0000FF),
        ["yellow"] = Color.Rgb(0xFFEB04),
        ["orange"] = Color.Rgb(0xFFA500),
        ["purple"] = Color.Rgb(0x800080),
        ["cyan"] = Color.Rgb(0x00FFFF),
        ["magenta"] = Color.Rgb(0xFF00FF),
        ["lime"] = Color.Rgb(0x00FF00),
        ["brown"] = Color.Rgb(0xA52A2A),
    };

    public static List<TextRun> Read(string text, TextStyle style)
    {
        var runs = new List<TextRun>();
        var open = new Stack<(string Name, TextStyle Style, Color? Color)>();
        Color? color = null;
        var from = 0;
        foreach (Match tag in Tag().Matches(text))
        {
            var name = tag.Groups["name"].Value.ToLowerInvariant();
            var closing = tag.Groups["close"].Success;
            var (outerStyle, outerColor) = (style, color);
            // A closing tag counts only if it names the innermost open one: in "<b><i>x</b>", the
            // "</b>" stays as text.
            var understood = closing
                ? open.Count > 0 && open.Peek().Name == name
                : Open(name, tag.Groups["value"].Value, ref style, ref color);
            if (!understood) continue;
            // For "a<b>c</b>", the first tag at 1 yields a plain "a" and moves from to 4; the
            // second at 5 yields a bold "c". Tags side by side yield no empty run.
            if (tag.Index > from) runs.Add(new(text[from..tag.Index], outerStyle, outerColor));
            from = tag.Index + tag.Length;
            if (closing) (_, style, color) = open.Pop();
            else open.Push((name, outerStyle, outerColor));
        }
        if (from < text.Length) runs.Add(new(text[from..], style, color));
        return runs;
    }

    private static bool Open(string name, string value, ref TextStyle style, ref Color? color)
    {
        switch (name)
        {
            // The value is empty when the tag has none, so "<b=1>" is refused.
            case "b" when value == "":
                style = style with { Bold = true };
                return true;
            case "i" when value == "":
                style = style with { Italic = true };
                return true;
            // NaN fails the comparison with 0, and IsFinite keeps out infinity.
            case "size" when float.TryParse(value, out var size) && size > 0 && float.IsFinite(size):
                style = style with { Size = size };
                return true;
            case "color" when ReadColor(value) is { } read:
                color = read;
                return true;
            default:
                return false;
        }
    }

    private static Color? ReadColor(string value)
    {
        if (Colors.TryGetValue(value, out var named)) return named;
        if (!value.StartsWith('#') || !uint.TryParse(value.AsSpan(1), NumberStyles.AllowHexSpecifier, null, out var hex)) return null;
        // The length includes the "#". With nine chars the last two are the opacity: "#FF000080"
        // gives red at 128/255, about half. "#F00" gives null, so its tag stays text.
        return value.Length switch
        {
            7 => Color.Rgb(hex),
            9 => Color.Rgb(hex >> 8).WithAlpha((hex & 255) / 255f),
            _ => null,
        };
    }

    [GeneratedRegex(
        "<(?<close>/)?(?<name>b|i|size|color)(=\"?(?<value>[#\\w.]+)\"?)?>", RegexOptions.IgnoreCase | RegexOptions.ExplicitCapture)]
    private static partial Regex Tag();
}
