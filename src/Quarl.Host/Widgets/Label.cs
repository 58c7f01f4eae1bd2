using System.Numerics;
using System.Text.RegularExpressions;
using SkiaSharp;

namespace Quarl.Host;

/// <summary>Shows a text, which may hold markup for bold, italic, size and colour.</summary>
public sealed partial class Label : Graphic, IText, ISized
{
    /// <summary>Words that are wider than this many times their height may be broken where the room is scarce.</summary>
    private const float WidestWord = 12;

    private string text = "";
    private TextStyle style = new(Theme.TextSize);
    private Vector2 alignment = Align.UpperLeft;
    private bool plain;
    private bool wrap = true;
    private float? smallestSize;
    private LabelGroup? group;
    private TextPicture? picture;
    private (string Text, TextStyle Style, float? Width, float? Height, float Alignment, bool Plain) shown;
    private (string Text, TextStyle Style, Vector2 Room, bool Plain) fitted;
    private float fittedSize;
    private Measurement unbroken;
    private Measurement broken;
    private Measurement brokenSmallest;
    private Measurement words;

    public Label()
    {
        Tint = Theme.Text;
        CatchesPointer = false;
    }

    public string Text
    {
        get => text;
        set => Change(ref text, value ?? "");
    }

    /// <summary>Height of the letters' line in virtual pixels; the largest when the text shrinks to fit.</summary>
    public float Size
    {
        get => style.Size;
        set => Change(ref style, style with { Size = value });
    }

    public bool Bold
    {
        get => style.Bold;
        set => Change(ref style, style with { Bold = value });
    }

    /// <summary>One of the weights of <see cref="Fonts"/>, where bold or not isn't fine enough.</summary>
    public int Weight
    {
        get => style.Weight;
        set => Change(ref style, style with { Weight = value });
    }

    public bool Italic
    {
        get => style.Italic;
        set => Change(ref style, style with { Italic = value });
    }

    public Vector2 Alignment
    {
        get => alignment;
        set => Change(ref alignment, value);
    }

    /// <summary>Shows the text to the letter, for names and answers that people typed.</summary>
    public bool Plain
    {
        get => plain;
        set => Change(ref plain, value);
    }

    /// <summary>Whether long lines break at the node's edge.</summary>
    public bool Wrap
    {
        get => wrap;
        set => Change(ref wrap, value);
    }

    /// <summary>When set, the text shrinks as far as this to fit its node. What still doesn't fit is left out.</summary>
    public float? SmallestSize
    {
        get => smallestSize;
        set => Change(ref smallestSize, value);
    }

    /// <summary>Labels of one group share the size that fits all of them.</summary>
    public LabelGroup? Group
    {
        get => group;
        set
        {
            group?.Remove(this);
            group = value;
            group?.Add(this);
            Invalidate();
        }
    }

    /// <summary>The size in which the text is shown now.</summary>
    public float ShownSize => group?.Size ?? FittedSize;

    /// <summary>The room that the text takes up at its node's width.</summary>
    public Vector2 MeasuredSize => Picture().Size;

    /// <summary>The size that fits this label alone.</summary>
    internal float FittedSize
    {
        get
        {
            if (smallestSize is not { } smallest) return style.Size;
            var now = (text, style, Node.Size, plain);
            if (now != fitted) (fitted, fittedSize) = (now, Fit(smallest));
            return fittedSize;
        }
    }

    /// <summary>A text that shrinks wishes for the room of its full size, or it would never grow again.</summary>
    public AxisSize? Wish(Axis axis)
    {
        var size = smallestSize is null ? ShownSize : style.Size;
        var smallest = Math.Min(size, smallestSize ?? size);
        var least = smallest / size;
        if (axis == Axis.Y)
        {
            var height = MathF.Ceiling(broken.Of(this, size, BreakAt).Y);
            return new(smallest < size ? MathF.Ceiling(brokenSmallest.Of(this, smallest, BreakAt).Y) : height, height);
        }
        var width = unbroken.Of(this, size, null).X;
        return new(least * (wrap ? Math.Min(words.Of(this, size, null, inWords: true).X, size * WidestWord) : width), width);
    }

    /// <summary>Lines that don't fit the node are shown all the same.</summary>
    protected internal override float Overhang
    {
        get
        {
            var excess = MeasuredSize - Node.Size;
            return Math.Max(base.Overhang, Math.Max(excess.X, excess.Y));
        }
    }

    protected internal override void Draw(SKCanvas canvas, SKSize size, float opacity)
    {
        var shownNow = Picture();
        // Without wrapping, the lines begin where the alignment puts the whole text.
        var x = wrap ? 0 : (size.Width - shownNow.Size.X) * (alignment.X == 0 && shownNow.IsFromRight ? 1 : alignment.X);
        canvas.Translate(x, (size.Height - shownNow.Size.Y) * (1 - alignment.Y));
        shownNow.Draw(canvas, Tint, opacity, InLinearLight);
    }

    protected override void OnDestroyed()
    {
        group?.Remove(this);
        picture?.Dispose();
        picture = null;
    }

    private TextPicture Picture()
    {
        var (size, room, height) = (ShownSize, BreakAt, smallestSize is null ? (float?)null : Node.Height + 1);
        var now = (text, style with { Size = size }, room, height, alignment.X, plain);
        if (picture is not null && now == shown) return picture;
        picture?.Dispose();
        shown = now;
        return picture = Set(size, room, height);
    }

    /// <summary>Where lines end; null: nowhere.</summary>
    private float? BreakAt => wrap ? Math.Max(1, Node.Width) : null;

    private TextPicture Set(float size, float? width, float? height = null) => new(Runs(size), width, alignment.X, height);

    /// <summary>The text with each word on a line of its own.</summary>
    private TextPicture SetInWords(float size) =>
        new(Runs(size).ConvertAll(run => run with { Text = Breaks().Replace(run.Text, "\n") }), null, 0);

    private List<TextRun> Runs(float size)
    {
        var set = style with { Size = size };
        return plain ? [new(text, set, null)] : Markup.Read(text, set);
    }

    private float Fit(float smallest)
    {
        bool Fits(float size)
        {
            using var picture = Set(size, BreakAt);
            return picture.Size.Y <= Node.Height + 0.5f && picture.Size.X <= Node.Width + 1 && (!wrap || WordsFit(size));
        }

        if (Fits(style.Size)) return style.Size;
        float low = smallest, high = style.Size;
        while (high - low > 0.5f)
        {
            var middle = (low + high) / 2;
            if (Fits(middle)) low = middle;
            else high = middle;
        }
        return low;
    }

    /// <summary>Whether no single word would have to be broken.</summary>
    private bool WordsFit(float size)
    {
        using var words = SetInWords(size);
        return words.Size.X <= Node.Width + 0.01f;
    }

    /// <summary>
    /// Where a line may break: at blanks, and after each sign of Chinese, which has none. The halves of an emoji lie among these signs, and
    /// stay together.
    /// </summary>
    [GeneratedRegex(@"\s+|(?<=[\u2E80-\uD7FF\uE000-\uFFEF])(?=[\u2E80-\uD7FF\uE000-\uFFEF])")]
    private static partial Regex Breaks();

    /// <summary>The room that a text takes up, measured anew only when something about it has changed.</summary>
    private struct Measurement
    {
        private (string Text, TextStyle Style, float? Width, bool Plain) measured;
        private Vector2 room;

        public Vector2 Of(Label label, float size, float? width, bool inWords = false)
        {
            var now = (label.text, label.style with { Size = size }, width, label.plain);
            if (now == measured) return room;
            using var picture = inWords ? label.SetInWords(size) : label.Set(size, width);
            (measured, room) = (now, picture.Size);
            return room;
        }
    }
}

/// <summary>Labels that are all set in the size that fits the tightest of them.</summary>
public sealed class LabelGroup
{
    private readonly List<Label> labels = [];

    internal float Size => labels.Where(label => label.Running).Select(label => label.FittedSize).DefaultIfEmpty(Theme.TextSize).Min();

    internal void Add(Label label) => labels.Add(label);

    internal void Remove(Label label) => labels.Remove(label);
}
