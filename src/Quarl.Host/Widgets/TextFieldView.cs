using System.Numerics;
using SkiaSharp;

namespace Quarl.Host;

/// <summary>Draws the text of a field with its caret and selection, and keeps the caret in sight.</summary>
internal sealed class TextFieldView : Graphic
{
    private const float CaretBlink = 1;
    private readonly SKPaint paint = new() { IsAntialias = true };
    private TextPicture? picture;
    private (string Text, float? Width, TextStyle Style) shown;
    private Vector2 scroll;
    private double caretMoved;
    private bool caretShown;

    public required TextField Field { get; init; }

    private TextStyle Style => new(Field.Code ? Math.Min(Theme.SmallSize, Field.TextSize) : Field.TextSize);

    /// <summary>How far a text of several lines is taller than the field.</summary>
    internal float Range => Math.Max(0, Picture().Size.Y - Node.Height);

    /// <summary>Room before a text of one line that runs from right to left, and so begins at the right edge.</summary>
    private float Indent => !Field.MultiLine && Picture().IsFromRight ? Math.Max(0, Node.Width - Picture().Size.X) : 0;

    private string ShownText => Field.Kind == TextFieldKind.Password ? new('•', Field.Text.Length) : Field.Text;

    /// <summary>The place in the text that lies nearest to a point of the screen.</summary>
    public int CharacterAt(Vector2 world)
    {
        var local = Node.FromWorld(world);
        var size = Node.Size;
        var (x, y) = (local.X + Node.Pivot.X * size.X, (1 - Node.Pivot.Y) * size.Y - local.Y);
        return FromCodePoint(Picture().CharacterAt(x + scroll.X - Indent, y + scroll.Y));
    }

    /// <summary>The place above or below the caret.</summary>
    public int CharacterOnLine(int lines)
    {
        var caret = Picture().Caret(ToCodePoint(Field.Edited.Caret));
        var y = caret.MidY + lines * caret.Height;
        return y < 0 ? 0 : y > Picture().Size.Y ? Field.Text.Length : FromCodePoint(Picture().CharacterAt(caret.Left, y));
    }

    public void ShowCaret()
    {
        caretMoved = Time.Real;
        var caret = Picture().Caret(ToCodePoint(Field.Edited.Caret));
        // Wrapped lines begin at the edge again, once the caret has left the blanks that hang over the other one.
        var left = Field.MultiLine && caret.Left + 4 <= Node.Width ? 0 : scroll.X;
        scroll = new(Follow(left, caret.Left - 4, caret.Left + 4, Node.Width), Follow(scroll.Y, caret.Top, caret.Bottom, Node.Height));
        FillWithText();
    }

    /// <summary>Leaves no room after a text that has become shorter, while its beginning is out of sight.</summary>
    public void FillWithText()
    {
        if (scroll == default) return;
        var width = Math.Max(Picture().Size.X, Picture().Caret(ToCodePoint(Field.Edited.Caret)).Left) + 4;
        scroll = Vector2.Min(scroll, new(Math.Max(0, width - Node.Width), Range));
    }

    /// <summary>Brings the caret back into sight for whoever has scrolled the page away from it, and types on.</summary>
    public void ShowOnPage()
    {
        ShowCaret();
        if (Node.GetAbove<ScrollView>() is not { } page) return;
        page.StopFlick();
        var caret = Picture().Caret(ToCodePoint(Field.Edited.Caret));
        var top = Node.WorldCorners()[2].Y + scroll.Y;
        page.Show(top - caret.Bottom, top - caret.Top);
    }

    public void ScrollBy(float distance)
    {
        scroll.Y = Math.Clamp(scroll.Y + distance, 0, Range);
        Invalidate();
    }

    protected internal override void Draw(SKCanvas canvas, SKSize size, float opacity)
    {
        canvas.Save();
        // Letters of other scripts may be taller than the line that a field has room for.
        var overhang = Field.MultiLine ? 0 : size.Height / 2;
        canvas.ClipRect(new(-4, -overhang, size.Width + 4, size.Height + overhang));
        var text = Picture();
        if (!Field.MultiLine) scroll.Y = (Math.Max(text.Caret(0).Height, text.Size.Y) - size.Height) / 2;
        canvas.Translate(Indent - scroll.X, -scroll.Y);
        if (Field.Text == "" && Field.Hint != "")
        {
            using var hint = new TextPicture([new(Field.Hint, Style, null)], Field.MultiLine ? size.Width : null, 0);
            hint.Draw(canvas, Theme.Muted.WithAlpha(0.7f), opacity, InLinearLight);
        }
        if (Field.MarkedLine is { } marked) MarkLine(canvas, text, marked, opacity);
        var (start, end) = Field.Edited.Selection;
        start -= Field.Unfinished;
        if (Field.Focused && start != end) DrawSelection(canvas, text, start, end, opacity);
        text.Draw(canvas, Field.Usable ? Tint : Theme.Muted, opacity, InLinearLight);
        if (Field.Focused && caretShown)
        {
            var caret = text.Caret(ToCodePoint(Field.Edited.Caret));
            paint.ColorF = Theme.Accent.WithAlpha(opacity);
            canvas.DrawRect(caret.Left - 1, caret.Top, 4, caret.Height, paint);
        }
        canvas.Restore();
        if (!Field.MultiLine) return;
        var edge = SKRect.Create(size.Width + 12, 0, 8, size.Height);
        ScrollMark.Draw(canvas, paint, edge, Math.Min(scroll.Y, Range), Range, opacity);
    }

    protected override void OnFrame() =>
        Change(ref caretShown, Field.Focused && (Time.Real - caretMoved) % CaretBlink < CaretBlink / 2);

    protected override void OnDestroyed() => picture?.Dispose();

    private static float Follow(float scroll, float from, float to, float room) =>
        Math.Max(0, from < scroll ? from : to > scroll + room ? to - room : scroll);

    private void MarkLine(SKCanvas canvas, TextPicture text, int line, float opacity)
    {
        var start = 0;
        for (; line > 0 && Field.Text.IndexOf('\n', start) is >= 0 and var end; line--) start = end + 1;
        var last = Field.Text.IndexOf('\n', start);
        var (from, to) = (text.Caret(ToCodePoint(start)), text.Caret(ToCodePoint(last < 0 ? Field.Text.Length : last)));
        paint.ColorF = Theme.Danger.WithAlpha(0.2f * opacity);
        canvas.DrawRect(new(-4, from.Top, Node.Width + 4, to.Bottom), paint);
    }

    private void DrawSelection(SKCanvas canvas, TextPicture text, int start, int end, float opacity)
    {
        paint.ColorF = Theme.Accent.WithAlpha(0.25f * opacity);
        var (from, to) = (text.Caret(ToCodePoint(start)), text.Caret(ToCodePoint(end)));
        var (lineStart, lineEnd) = (0f, Math.Max(Node.Width, text.Size.X) + scroll.X);
        if (text.IsFromRight) (lineStart, lineEnd) = (lineEnd, lineStart);
        for (var top = from.Top; top <= to.Top + 1; top += from.Height)
        {
            var first = Math.Abs(top - from.Top) < 1;
            var last = Math.Abs(top - to.Top) < 1;
            canvas.DrawRect(new(first ? from.Left : lineStart, top, last ? to.Left : lineEnd, top + from.Height), paint);
        }
    }

    private TextPicture Picture()
    {
        var now = (Text: ShownText, Width: Field.MultiLine ? Node.Width : (float?)null, Style);
        if (picture is not null && now == shown) return picture;
        picture?.Dispose();
        shown = now;
        // The line after a last line break exists only when something stands there.
        var text = now.Text.EndsWith('\n') ? now.Text + ' ' : now.Text;
        return picture = new([new(text, now.Style, null)], now.Width, 0, isCode: Field.Code);
    }

    private int ToCodePoint(int place)
    {
        var pairs = 0;
        for (var i = 0; i < place && i < Field.Text.Length; i++)
            if (char.IsLowSurrogate(Field.Text[i])) pairs++;
        return place - pairs;
    }

    private int FromCodePoint(int codePoint)
    {
        var place = 0;
        for (; codePoint > 0 && place < Field.Text.Length; codePoint--) place += char.IsHighSurrogate(Field.Text[place]) ? 2 : 1;
        return place;
    }
}
