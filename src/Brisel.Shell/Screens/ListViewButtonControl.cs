using Quarl.Host;

namespace Brisel.Shell;

/// <summary>Buttons of which one is the chosen one, as in a list, a row of tabs or a scale.</summary>
public static class ListViewButtonControl
{
    private static readonly ControlColors Text = new(Theme.Text, Theme.Text, Theme.Text, Theme.Muted);
    private static readonly ControlColors ChosenText = new(Theme.OnAccent, Theme.OnAccent, Theme.OnAccent, Theme.Muted);
    private static readonly ControlColors Face =
        new(Theme.Surface, Theme.AccentSoft, Theme.AccentSoft.Towards(Theme.Accent, 0.3f), Theme.Sunken);

    /// <summary>Shows a button as the chosen one, or as one of the others.</summary>
    public static void SetButtonState(this Button button, bool activated)
    {
        button.Colors = activated ? ControlColors.Of(Theme.Accent) : Face;
        button.TextColors = activated ? ChosenText : Text;
        if (button.Face is Box face) face.Edge = activated ? Color.Clear : Theme.Border;
        if (button.Label is { } label) label.Bold = activated;
    }
}
