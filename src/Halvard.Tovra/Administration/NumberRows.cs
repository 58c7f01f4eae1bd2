using Brisel.Shell;
using Quarl.Host;

namespace Halvard.Tovra;

internal static class NumberRows
{
    /// <summary>
    /// Adds a number that somebody can set. One beyond the limits becomes the nearest that is allowed; the explanation names them, and
    /// turns red.
    /// </summary>
    public static void AddNumber(this Node list, string title, string explanation, int value, int least, int most, Action<int> changed)
    {
        var row = list.AddSetting(title, explanation);
        row.AddNumberField("", $"{value}", text =>
        {
            if (!long.TryParse(Digits.ToPlain(text), out var typed)) return (text == "", $"{value}");
            value = (int)Math.Clamp(typed, least, most);
            changed(value);
            return (value == typed, $"{value}");
        });
    }

    /// <param name="take">Gets what was typed. Says whether that can be right, and what stands in the field from now on.</param>
    public static void AddNumberField(this Node row, string hint, string text, Func<string, (bool IsRight, string Text)> take)
    {
        // Nothing moves when it turns red: somebody may be about to press what lies below.
        var explanation = row.Find("Words")!.GetAll<Label>().Last();
        var field = row.Field(hint, text);
        field.Node.Sized(width: 300);
        field.Changed += _ => explanation.Tint = Theme.Muted;
        field.Ended += typed =>
        {
            (var isRight, field.Text) = take(typed);
            if (!isRight) explanation.Tint = Theme.Danger;
        };
    }
}
