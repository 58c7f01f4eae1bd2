namespace Quarl.Host;

/// <summary>A face with a text that does something when it is pressed.</summary>
public sealed class Button : Control
{
    private ControlColors textColors = new(Theme.Text, Theme.Text, Theme.Text, Theme.Muted);

    /// <summary>The press that has only shown more. The second half of a slow double-click belongs to it.</summary>
    private double shownMore = double.NaN;

    public Button()
    {
        Pressed += press =>
        {
            if (ActsOnPress) UseBy(press.Press);
        };
        Clicked += click =>
        {
            if (!ActsOnPress) UseBy(click.Press);
        };
    }

    /// <summary>The one that leads on: the enter key uses it wherever the focus is on nothing else.</summary>
    public bool IsMain { get; set; }

    /// <summary>What the button does.</summary>
    public event Action? Click;

    /// <summary>Acts as soon as it is pressed instead of when it is let go: right for answers whose time counts.</summary>
    public bool ActsOnPress { get; set; }

    /// <summary>
    /// Takes a double-click for one click: right where the second would undo or repeat what the first has done, or use what the
    /// first has put in the button's place.
    /// </summary>
    public bool TakesDoubleClickAsOne { get; set; }

    /// <summary>What somebody leaves behind by this button. As long as they haven't seen all of it, a press only shows more.</summary>
    public ScrollView? Passes { get; set; }

    public Label? Label { get; set; }

    /// <summary>A picture that takes on the colours of the text.</summary>
    public Graphic? Picture
    {
        get;
        set
        {
            field = value;
            ShowAnew();
        }
    }

    public ControlColors TextColors
    {
        get => textColors;
        set
        {
            if (Change(ref textColors, value)) ShowAnew();
        }
    }

    /// <summary>The text on the button.</summary>
    public string Text
    {
        get => Label?.Text ?? "";
        set
        {
            if (Label is not null) Label.Text = value;
        }
    }

    protected override void Show(ControlState state)
    {
        base.Show(state);
        if (Label is not null) Label.Tint = textColors[state];
        if (Picture is not null) Picture.Tint = textColors[state];
    }

    /// <summary>Does what a press does, for a key that means the same and has just gone down.</summary>
    public void UseByKey() => UseBy(Engine.Input.Presses.Last);

    internal override bool Ignores(in Press press) =>
        press.IsUsedUp || press.IsDoubleClick && TakesDoubleClickAsOne || press.First == shownMore || base.Ignores(press);

    private protected override bool HasOnlyRested => Node?.Engine?.Input.Presses.Used == (this, Text);

    protected override void Use()
    {
        if (!Usable) return;
        Engine.Input.Presses.Use(this);
        EndHaste();
        if (Passes is { Running: true } page && page.ShowUnseen())
        {
            shownMore = Engine.Input.Presses.Last.First;
            return;
        }
        var before = Text;
        Click?.Invoke();
        // "Begin" that has become "Next" is another button to whoever presses it.
        if (Text != before) OfferAnew();
    }
}
