using Quarl.Host;

namespace Brisel.Shell;

/// <summary>Texts that a battery's options may replace. A blank one takes the label off the screen.</summary>
public static class LocalizedText
{
    public static void SetText(this Label label, string text)
    {
        label.Node.Active = !string.IsNullOrWhiteSpace(text);
        if (label.Node.Active) label.Text = text;
    }

    /// <summary>The same for the text of a button, which stays where it is.</summary>
    public static void SetText(this Button button, string text) => button.Label!.SetText(text);
}
