using SkiaSharp;

namespace Quarl.Host;

/// <summary>Chooses one of several texts from a list that opens below it.</summary>
public sealed class DropDown : Control
{
    private const float PurposeSize = 28;

    /// <summary>In less room, two lines of text would be too small to read.</summary>
    private const float LeastPurposeWidth = 500;
    private const float MostPurposeWidth = 1100;

    private IReadOnlyList<string> options = [];
    private int chosen = -1;
    private string hint = "";
    private Node? list;

    public DropDown() => Clicked += click => UseBy(click.Press);

    /// <summary>The user has chosen. Setting <see cref="Chosen"/> from code tells nobody.</summary>
    public event Action<int>? Changed;

    public required Label Label { get; init; }

    public IReadOnlyList<string> Options
    {
        get => options;
        set
        {
            Change(ref options, value);
            Chosen = Math.Min(chosen, options.Count - 1);
            ShowChoice();
        }
    }

    /// <summary>Something else that the list opens below, and is as wide as; null: the control itself.</summary>
    public Node? OpensAt { get; set; }

    /// <summary>What each choice is for; empty where there is nothing to say. The open list says it beside the choices, if there is room.</summary>
    public IReadOnlyList<string> Purposes { get; set; } = [];

    /// <summary>The number of the chosen text, or -1 for none.</summary>
    public int Chosen
    {
        get => chosen;
        set
        {
            if (value < -1 || value >= options.Count)
            {
                throw new ArgumentOutOfRangeException(nameof(value), value, $"There are {options.Count} options.");
            }
            Change(ref chosen, value);
            ShowChoice();
        }
    }

    /// <summary>What stands there while nothing is chosen.</summary>
    public string Hint
    {
        get => hint;
        set
        {
            Change(ref hint, value);
            ShowChoice();
        }
    }

    protected override void Use()
    {
        if (Usable) Open();
    }

    protected override void Show(ControlState state)
    {
        base.Show(state);
        Label.Tint = state == ControlState.Disabled || chosen < 0 ? Theme.Muted : Theme.Text;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        Close();
    }

    private void ShowChoice()
    {
        Label.Text = chosen < 0 ? hint : options[chosen];
        ShowAnew();
    }

    private void Open()
    {
        Close();
        var engine = Engine;
        var hasFocus = engine.Input.Focus == this;
        // The list lies in front of everything, over a sheet that closes it at a press beside it.
        list = engine.Scenes.Lasting.Root.Add("DropDownList").Fill();
        list.Add(new Layer { Order = 1000, Modal = true, Escaped = Close });
        list.Add(new Box { Tint = Color.Clear });
        list.Add<Touchable>().Clicked += click =>
        {
            // A double-click opens it, too.
            if (!click.IsDoubleClick) Close();
        };
        engine.Screen.Resized += Close;

        var corners = (OpensAt ?? Node).WorldCorners();
        // The list opens to the side with more room and scrolls when that isn't enough.
        var (roomBelow, roomAbove) = (corners[0].Y, engine.Screen.Height - corners[3].Y);
        var below = roomBelow >= roomAbove;
        var rowHeight = Math.Min(Theme.ControlHeight, Node.Height);
        var wanted = options.Count * (rowHeight + Theme.SmallGap) + Theme.SmallGap;
        var height = Math.Min(wanted, Math.Max(roomBelow, roomAbove) - Theme.Gap);
        var width = corners[1].X - corners[0].X;
        var roomBeside = engine.Screen.Width - corners[1].X - Theme.Edge;
        var explains = roomBeside >= LeastPurposeWidth && Purposes.Any(purpose => purpose != "");
        var panel = list.Add("Panel").At(Align.LowerLeft, default, new(width, height));
        panel.Pivot = new(0, below ? 1 : 0);
        panel.Position = new(corners[0].X, below ? corners[0].Y - 8 : corners[3].Y + 8);
        panel.Add(new Box { Corner = Theme.Corner, Edge = Theme.Border, Shadow = true, Tint = Theme.Surface });
        var rows = panel.Add("Rows").Fill(Theme.SmallGap / 2).Scroll();
        var widestPurpose = 0f;
        for (var i = 0; i < options.Count; i++)
        {
            var choice = i;
            var row = rows.Button(options[i], () => Choose(choice), ButtonStyle.Quiet);
            row.Node.Sized(height: rowHeight);
            row.Label!.Alignment = Align.MiddleLeft;
            row.Label.Size = Label.Size;
            row.Label.Plain = true;
            if (i == chosen) row.Colors = ControlColors.Of(Theme.AccentSoft);
            if (explains) widestPurpose = Math.Max(widestPurpose, Explain(row, Purposes.ElementAtOrDefault(i) ?? "", width));
        }
        if (explains) panel.Width += Math.Min(widestPurpose + 2 * Theme.Gap + ScrollBar.Width, Math.Min(roomBeside, MostPurposeWidth));
        if (chosen >= 0) rows.GetAbove<ScrollView>()!.Show(rows.Children[chosen]);
        if (hasFocus) engine.Input.Focus = rows.Children[Math.Max(0, chosen)].Get<Button>();
    }

    /// <summary>Says beside a choice what it is for.</summary>
    /// <param name="width">Of the choice itself.</param>
    /// <returns>The width of all that is said, in one line.</returns>
    private static float Explain(Button row, string text, float width)
    {
        row.Label!.Node.Anchor(default, new(0, 1), new(Theme.Gap, 0), new(width - Theme.SmallGap, 0));
        var purpose = row.Node.Text(text, PurposeSize);
        (purpose.SmallestSize, purpose.Tint, purpose.Plain) = (20, Theme.Muted, true);
        purpose.Node.Fill(width + Theme.Gap, 0, Theme.SmallGap, 0);
        return purpose.Wish(Axis.X)!.Value.Preferred;
    }

    private void Choose(int choice)
    {
        Close();
        if (choice == chosen) return;
        Chosen = choice;
        // The pointer is still where the list was, over something else. Whoever has chosen looks here.
        if (Node.GetAbove<ScrollView>() is { } page) page.Keep(Node, Tell);
        else Tell();

        void Tell() => Changed?.Invoke(choice);
    }

    private void Close()
    {
        if (list is null) return;
        var engine = list.Engine!;
        engine.Screen.Resized -= Close;
        var hadFocus = engine.Input.Focus is Component row && row.Node.IsWithin(list);
        list.Destroy();
        list = null;
        engine.Input.LastUsed = this;
        if (hadFocus && Running) engine.Input.Focus = this;
    }
}

/// <summary>The mark that tells that something opens downwards.</summary>
internal sealed class Chevron : Graphic
{
    private readonly SKPaint paint = new() { IsAntialias = true, IsStroke = true, StrokeWidth = 6, StrokeCap = SKStrokeCap.Round };

    public Chevron() => (Tint, CatchesPointer) = (Theme.Muted, false);

    protected internal override void Draw(SKCanvas canvas, SKSize size, float opacity)
    {
        paint.ColorF = Tint.Faded(opacity);
        canvas.DrawLine(0, 0, size.Width / 2, size.Height, paint);
        canvas.DrawLine(size.Width / 2, size.Height, size.Width, 0, paint);
    }
}
