namespace Quarl.Host;

/// <summary>A face with a text that does something when it is pressed.</summary>
public sealed class Button : Control
{
    private ControlColors textColors = new(Theme.Text, Theme.Text, Theme.Text, Theme.Muted);

    public Button() => Clicked += _ =>
    {
        if (Usable) Click?.Invoke();
    };

    /// <summary>What the button does.</summary>
    public event Action? Click;

    public Label? Label { get; set; }

    public ControlColors TextColors
    {
        get => textColors;
        set => Change(ref textColors, value);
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
    }
}
