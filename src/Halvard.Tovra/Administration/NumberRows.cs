using Brisel.Shell;
using Quarl.Host;

namespace Halvard.Tovra;

internal static class NumberRows
{
    /// <summary>Adds a number that somebody can set. One beyond the limits becomes the nearest that is allowed, and the row says so.</summary>
    public static void AddNumber(this Node list, string title, string explanation, int value, int least, int most, Action<int> changed)
    {
        var row = list.AddSetting(title, explanation);
        var mistake = row.AddMistake(most == int.MaxValue ? $"This must be at least {least}." : $"This must be from {least} to {most}.");
        var field = row.Field(text: $"{value}", kind: TextFieldKind.Integer);
        field.Ended += text =>
        {
            if (long.TryParse(text, out var typed))
            {
                value = (int)Math.Clamp(typed, least, most);
                mistake.Active = value != typed;
                changed(value);
            }
            field.Text = $"{value}";
        };
    }

    /// <summary>Adds what a row says once something was typed that can't be right. Until then it is hidden.</summary>
    public static Node AddMistake(this Node row, string text)
    {
        var mistake = row.Find("Words")!.Text(text, Theme.SmallSize);
        mistake.Tint = Theme.Danger;
        mistake.Node.Active = false;
        return mistake.Node;
    }
}
