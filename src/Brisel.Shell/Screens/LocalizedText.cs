using Quarl.Host;

namespace Brisel.Shell;

/// <summary>A text that a battery's options may replace. A blank text takes it off the screen.</summary>
public sealed class LocalizedText(Label label)
{
    /// <summary>What the label showed when it was set up.</summary>
    public string OriginalText { get; } = label.Text;

    /// <summary>The text last set.</summary>
    public string CurrentText { get; private set; } = label.Text;

    public void SetText(string text)
    {
        CurrentText = text;
        label.Node.Active = !string.IsNullOrWhiteSpace(text);
        if (label.Node.Active) label.Text = text;
    }

    public void ResetText() => SetText(OriginalText);
}

/// <summary>The same for the text of a button, which stays where it is.</summary>
public static class LocalizedButton
{
    public static void SetText(this Button button, string text) => new LocalizedText(button.Label!).SetText(text);
}
