/*
 * Lays out one row per configured element, with its label on the left and the current value of its
 * script variable on the right. A key without a variable gets a fixed message instead of failing.
 * Numbers are shortened by Rounded before they are shown.
 */
using System.Collections;
using Quarl.Host;
using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>Shows the values of variables.</summary>
public sealed class ReportPanel : StagePage<ReportStageInfo>
{
    protected override void Begin()
    {
        AddTexts(StageInfo.HeaderText, StageInfo.BodyText);
        foreach (var element in StageInfo.Elements)
        {
            var row = Content.Row(element.LabelText, Theme.Gap);
            row.Text(element.LabelText, Theme.ReadingSize).Node.Flexible();
            var value = ScriptContext.VariableExists(element.Key) ? TextOf(ScriptContext.GetRawValue(element.Key)) : "Value not found";
            var label = row.Text(value, Theme.ReadingSize, bold: true);
            label.Plain = true;
            label.Node.Flexible();
        }
    }

    /// <summary>
    /// Calls itself for the items of a list, so numbers inside it are rounded too. Strings are kept
    /// out of that case because they are sequences of characters.
    /// </summary>
    private static string TextOf(object? value) => value switch
    {
        double number => Rounded(number),
        float number => Rounded(number),
        IEnumerable items and not string => string.Join(", ", items.Cast<object?>().Select(TextOf)),
        _ => ValueText.Of(value) ?? "",
    };

    /// <summary>A number as people read it: two decimals, or two digits where it is smaller.</summary>
    private static string Rounded(double number)
    {
        if (!double.IsFinite(number) || number == 0) return ValueText.ToString(number);
        // 0.01234 has the floored logarithm -2, so it keeps 3 decimals: 0.012. 123.456 would get
        // -1, which is raised to 2: 123.46. Math.Round takes no more than 15.
        var decimals = (int)Math.Clamp(1 - Math.Floor(Math.Log10(Math.Abs(number))), 2, 15);
        return ValueText.ToString(Math.Round(number, decimals, MidpointRounding.AwayFromZero));
    }
}
