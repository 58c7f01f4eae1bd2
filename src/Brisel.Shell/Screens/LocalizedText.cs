using Quarl.Host;

namespace Brisel.Shell;

/// <summary>Texts that a battery's options may replace. A blank text takes its label off the screen; a button stays.</summary>
public static class LocalizedText
{
    public static void SetText(this Label label, string text)
    {
        label.Node.Active = !string.IsNullOrWhiteSpace(text);
        if (label.Node.Active) label.Text = text;
    }

    public static void SetText(this Button button, string text) => button.Label!.SetText(text);
}
