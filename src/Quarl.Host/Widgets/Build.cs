using System.Numerics;

namespace Quarl.Host;

public enum ButtonStyle
{
    /// <summary>A white face with an edge, for the usual.</summary>
    Normal,

    /// <summary>The one thing that most people will want to press.</summary>
    Primary,

    /// <summary>Something that destroys or can't be taken back.</summary>
    Danger,

    /// <summary>No face until the pointer is over it: for the rows of a list that looks like one.</summary>
    Quiet,
}

/// <summary>Short ways to put the usual things on the screen. Each adds a child and returns what one works with next.</summary>
public static class Build
{
    public static Node Column(
        this Node parent, string name = "Column", float spacing = Theme.Gap, Margins padding = default, Vector2? alignment = null) =>
        parent.Stack(name, Axis.Y, spacing, padding, alignment ?? Align.UpperLeft);

    public static Node Row(
        this Node parent, string name = "Row", float spacing = Theme.Gap, Margins padding = default, Vector2? alignment = null) =>
        parent.Stack(name, Axis.X, spacing, padding, alignment ?? Align.MiddleLeft);

    /// <summary>A column in the middle of the parent, as wide as it says and as high as its content.</summary>
    public static Node Centered(this Node parent, float width, string name = "Column", float spacing = Theme.Gap, Margins padding = default)
    {
        var column = parent.Column(name, spacing, padding, Align.UpperCenter).At(Align.Center, default, new(width, 0));
        column.Add(new FitContent { Width = false });
        return column;
    }

    public static Label Text(this Node parent, string text, float size = Theme.TextSize, bool bold = false, Vector2? alignment = null) =>
        parent.Add(text.Length is > 0 and < 40 ? text : "Text")
            .Add(new Label { Text = text, Size = size, Bold = bold, Alignment = alignment ?? Align.MiddleLeft });

    /// <summary>A text to read in peace. On a page that gives way, a long one is smaller.</summary>
    public static Label Reading(this Node parent, string text, bool isHeading = false, Vector2? alignment = null)
    {
        var label = parent.Text(text, Growth * (isHeading ? Theme.ReadingHeadingSize : Theme.ReadingSize), isHeading, alignment);
        label.SmallestSize = isHeading ? Theme.HeadingSize : Theme.SmallestReadingSize;
        return label;
    }

    /// <summary>Makes a picture so high. On a page that gives way, it may be half as high.</summary>
    public static Node GivingWay(this Node picture, float height)
    {
        picture.Need<SizeHint>().Height = new(height / 2, height);
        return picture;
    }

    /// <summary>Adds room for a picture that is made of nodes, which gives way as a whole.</summary>
    /// <param name="size">The room in which the picture is made.</param>
    /// <param name="scale">How large it is then seen, at most.</param>
    public static Node Miniature(this Node page, string name, Vector2 size, float scale = 1)
    {
        scale = Math.Min(Growth * scale, (Theme.PageWidth - 2 * Theme.Edge) / size.X);
        var whole = page.Add(name).GivingWay(scale * size.Y).Add("Whole").At(Align.Center, default, size);
        whole.Add(new FitScale { Largest = scale });
        return whole;
    }

    /// <summary>A white surface with round corners and a soft shadow, on the node itself.</summary>
    public static Node AsCard(this Node node)
    {
        node.Add(new Box { Tint = Theme.Surface, Corner = Theme.Corner, Shadow = true });
        return node;
    }

    public static Button Button(this Node parent, string text, Action? click = null, ButtonStyle style = ButtonStyle.Normal)
    {
        var node = parent.Add(text);
        node.Height = Theme.ControlHeight;
        var face = node.Add(new Box { Corner = Theme.Corner });
        var (onFace, weight) = style is ButtonStyle.Primary or ButtonStyle.Danger
            ? (Theme.OnAccent, Fonts.SemiBold)
            : (Theme.Text, Fonts.Medium);
        var label = node.Add("Label").Fill(Theme.Gap, 0, Theme.Gap, 0)
            .Add(new Label { Text = text, Weight = weight, Alignment = Align.Center, SmallestSize = 20 });
        var button = node.Add(new Button
        {
            Face = face,
            Label = label,
            IsMain = style == ButtonStyle.Primary,
            Colors = style switch
            {
                ButtonStyle.Primary => ControlColors.Of(Theme.Accent),
                ButtonStyle.Danger => ControlColors.Of(Theme.Danger),
                ButtonStyle.Quiet => new(Color.Clear, Theme.Sunken, Theme.Border, Color.Clear),
                _ => new(Theme.Surface, Theme.AccentSoft, Theme.AccentSoft.Towards(Theme.Accent, 0.3f), Theme.Sunken),
            },
            TextColors = new(onFace, onFace, onFace, Theme.Muted.WithAlpha(0.7f)),
        });
        if (style == ButtonStyle.Normal) face.Edge = Theme.Border;
        if (click is not null) button.Click += click;
        node.Add(new ButtonSize { Button = button });
        return button;
    }

    /// <summary>Makes a button the large one that leads on.</summary>
    public static Button Large(this Button button)
    {
        button.Label!.Size = Theme.HeadingSize;
        button.Node.Sized(640, Theme.LargeControlHeight);
        return button;
    }

    /// <summary>A switch with its text, which can be pressed as well.</summary>
    /// <param name="isReading">Whether the text is one to read in peace.</param>
    public static Toggle Toggle(this Node parent, string text, bool on = false, Action<bool>? changed = null, bool isReading = false)
    {
        const float height = 64;
        // As high as any other control, and higher where the text has several lines.
        var row = parent.Row(text, Theme.Gap, Margins.Sides(0, (Theme.ControlHeight - height) / 2));
        row.Add(new Box { Tint = Color.Clear });
        var toggle = row.Add(new Toggle { On = on });
        if (changed is not null) toggle.Changed += changed;
        var face = row.Add("Switch");
        face.Size = new(116, height);
        face.Add(new ToggleFace { Toggle = toggle });
        toggle.Label = isReading ? row.Reading(text) : row.Text(text);
        if (!RightToLeft.Begins(text)) return toggle;
        // Such a text begins at the right edge, and so does its switch.
        toggle.Label.Node.Flexible();
        face.MoveTo(row);
        return toggle;
    }

    public static Slider Slider(this Node parent, float minimum, float maximum, float value, Action<float>? changed = null, float step = 0)
    {
        var node = parent.Add("Slider");
        node.Size = new(600, Theme.ControlHeight);
        var slider = node.Add(new Slider { Minimum = minimum, Maximum = maximum, Step = step, Value = value });
        node.Add(new SliderFace { Slider = slider });
        if (changed is not null) slider.Changed += changed;
        return slider;
    }

    public static TextField Field(
        this Node parent, string hint = "", string text = "", TextFieldKind kind = TextFieldKind.Plain, int lines = 1)
    {
        var node = parent.Add(hint == "" ? "Field" : hint);
        node.Size = new(600, Theme.ControlHeight + (lines - 1) * Theme.TextSize * 1.21f);
        var face = node.Add(new Box { Corner = Theme.Corner, Edge = Theme.Outline });
        var field = node.Add(new TextField { Hint = hint, Text = text, Kind = kind, MultiLine = lines > 1, Face = face });
        field.View = node.Add("Text").Fill(Theme.Gap, 24, Theme.Gap, 24)
            .Add(new TextFieldView { Field = field, Tint = Theme.Text, CatchesPointer = false });
        node.Add(new FieldEdge { Field = field, Box = face });
        return field;
    }

    public static DropDown DropDown(this Node parent, IReadOnlyList<string> options, int chosen = -1, Action<int>? changed = null)
    {
        var node = parent.Add("DropDown");
        node.Size = new(600, Theme.ControlHeight);
        var face = node.Add(new Box { Corner = Theme.Corner, Edge = Theme.Outline });
        var label = node.Add("Label").Fill(Theme.Gap, 0, Theme.ControlHeight, 0)
            .Add(new Label { Alignment = Align.MiddleLeft, SmallestSize = 24, Plain = true });
        node.Add("Arrow").At(Align.MiddleRight, new(-Theme.ControlHeight / 2, 0), new(30, 16)).Add<Chevron>();
        var dropDown = node.Add(new DropDown { Label = label, Face = face, Options = options, Chosen = chosen });
        dropDown.Colors = new(Theme.Surface, Theme.AccentSoft, Theme.AccentSoft, Theme.Sunken);
        if (changed is not null) dropDown.Changed += changed;
        return dropDown;
    }

    public static ProgressBar ProgressBar(this Node parent, float share = 0)
    {
        var node = parent.Add("ProgressBar");
        node.Size = new(600, 24);
        return node.Add(new ProgressBar { Share = share });
    }

    public static Image Image(this Node parent, Picture picture, string name = "Image") =>
        parent.Add(name).Add(new Image { Picture = picture, KeepAspect = true });

    public static VectorImage Image(this Node parent, VectorPicture picture, string name = "Image") =>
        parent.Add(name).Add(new VectorImage { Picture = picture });

    /// <summary>Makes the node a window on a column that may be taller than itself, and returns the column.</summary>
    /// <param name="givesWay">Whether texts and pictures are smaller, as far as they can be, before anything scrolls.</param>
    public static Node Scroll(this Node node, float spacing = Theme.SmallGap, Margins padding = default, bool givesWay = false)
    {
        var column = node.Column("Content", spacing, padding).Stretched();
        column.Add(new FitContent { Width = false, GivesWay = givesWay });
        MakeView(node, column);
        return column;
    }

    /// <summary>Makes the node a window on a list of any length.</summary>
    /// <param name="build">Fills the node of the row with a number.</param>
    public static ListView List(this Node node, int count, Action<Node, int> build, float rowHeight = Theme.ControlHeight)
    {
        var content = node.Add("Rows");
        var view = MakeView(node, content);
        var list = content.Add(new ListView { View = view, Build = build, RowHeight = rowHeight });
        list.Count = count;
        return list;
    }

    /// <summary>Lets a node take its share of the spare room in a stack.</summary>
    public static Node Flexible(this Node node, float share = 1)
    {
        var hint = node.Need<SizeHint>();
        var along = node.Parent?.Get<Stack>()?.Direction ?? Axis.Y;
        if (along == Axis.X) hint.Width = new(0, 0, share);
        else hint.Height = new(0, 0, share);
        return node;
    }

    /// <summary>Makes everything in a column as wide as the column, and everything in a row as high as the row.</summary>
    public static Node Stretched(this Node stack)
    {
        stack.Get<Stack>()!.Stretch = true;
        return stack;
    }

    /// <summary>Fixes a node's size in a stack.</summary>
    public static Node Sized(this Node node, float? width = null, float? height = null)
    {
        var hint = node.Need<SizeHint>();
        if (width is { } wide) hint.Width = AxisSize.Fixed(wide);
        if (height is { } high) hint.Height = AxisSize.Fixed(high);
        return node;
    }

    /// <summary>How much larger than usual pages can be, since the screen is upright and has room to spare.</summary>
    private static float Growth => Math.Clamp(Engine.Current.Screen.Height / Screen.LeastHeight, 1, 1.4f);

    private static ScrollView MakeView(Node node, Node content)
    {
        node.Add(new Box { Tint = Color.Clear });
        node.Add<Clip>();
        content.Anchor(new(0, 1), Vector2.One, default, default);
        var more = node.Add("More").At(Align.LowerCenter, new(0, ScrollFade.Depth / 2), new(200, 72));
        var view = node.Add(new ScrollView { Content = content, More = more });
        node.Add("Fade").Fill().Add(new ScrollFade { View = view });
        more.Order = int.MaxValue;
        more.Active = false;
        more.Add(new Box { Tint = Theme.Accent, Corner = more.Height / 2 });
        var text = more.Text("More ↓", Theme.SmallSize, bold: true, Align.Center);
        text.Tint = Theme.OnAccent;
        text.Node.Fill();
        more.Add<Touchable>().Clicked += _ => view.ShowMore();
        var bar = node.Add("Bar").Anchor(new(1, 0), Vector2.One, new(-ScrollBar.Width, 0), default);
        bar.Add(new ScrollMark { View = view });
        bar.Add(new ScrollBar { View = view });
        return view;
    }

    private static Node Stack(this Node parent, string name, Axis direction, float spacing, Margins padding, Vector2 alignment)
    {
        var node = parent.Add(name);
        node.Add(new Stack { Direction = direction, Spacing = spacing, Padding = padding, Alignment = alignment });
        return node;
    }

    /// <summary>A button is as wide as its text asks for, within reason.</summary>
    private sealed class ButtonSize : Component, ISized
    {
        public required Button Button { get; init; }

        public AxisSize? Wish(Axis axis)
        {
            if (axis == Axis.Y) return AxisSize.Fixed(Theme.ControlHeight);
            var width = Math.Max(240, Button.Label!.Wish(Axis.X)!.Value.Preferred + 2 * Theme.Gap + 8);
            return new(Math.Min(width, 3 * Theme.ControlHeight), width);
        }
    }

    /// <summary>The edge tells which field is being edited, which one would be, and which one refuses what is typed.</summary>
    private sealed class FieldEdge : Component
    {
        public required TextField Field { get; init; }

        public required Box Box { get; init; }

        protected override void OnLateFrame()
        {
            Box.Edge =
                Field is { Focused: true, SignRefused: true } ? Theme.Danger
                : Field.Focused ? Theme.Accent
                : Field.State == ControlState.Hovered ? Theme.Muted
                : Theme.Outline;
            Box.EdgeWidth = Field.Focused ? 2 * Theme.LineWidth : Theme.LineWidth;
        }
    }
}
