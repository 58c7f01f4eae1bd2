namespace Quarl.Host;

/// <summary>A face with a text that does something when it is pressed.</summary>
public sealed class Button : Control
{
    private ControlColors textColors = new(Theme.Text, Theme.Text, Theme.Text, Theme.Muted);

    public Button()
    {
        Pressed += _ => Act(ActsOnPress);
        Clicked += _ => Act(!ActsOnPress);
    }

    /// <summary>What the button does.</summary>
    public event Action? Click;

    /// <summary>Acts as soon as it is pressed instead of when it is let go: right for answers whose time counts.</summary>
    public bool ActsOnPress { get; set; }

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

    private void Act(bool now)
    {
        if (now && Usable) Click?.Invoke();
    }
}
