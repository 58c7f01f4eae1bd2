using Quarl.Host;

namespace Brisel.Shell;

/// <summary>What the pages of the settings are made of: headings, and rows that say what a setting does beside what changes it.</summary>
public static class SettingRows
{
    public static void AddHeading(this Node list, string text)
    {
        if (list.Children.Length > 0) list.Add("Space").Sized(height: Theme.Gap);
        list.Text(text, Theme.HeadingSize, bold: true);
    }

    public static Toggle AddSwitch(this Node list, string title, string explanation, bool on, Action<bool> changed)
    {
        var toggle = list.Toggle(title, on, changed);
        // The switch is only as high as its words need it.
        toggle.Node.Get<Stack>()!.Padding = default;
        var words = toggle.Node.Column("Words", 0).Flexible().Stretched();
        toggle.Label!.Node.MoveTo(words);
        Explain(words, explanation);
        return toggle;
    }

    /// <returns>The row, which lacks what changes the setting. Its child "Words" has room for more.</returns>
    public static Node AddSetting(this Node list, string title, string explanation, string? name = null)
    {
        var row = list.Row(name ?? title, Theme.Gap);
        var words = row.Column("Words", 0).Flexible().Stretched();
        words.Text(title);
        Explain(words, explanation);
        return row;
    }

    private static void Explain(Node words, string explanation)
    {
        if (explanation != "") words.Text(explanation, Theme.SmallSize).Tint = Theme.Muted;
    }
}
