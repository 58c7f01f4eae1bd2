/*
 * Draws a summary as a scrolling column: Show clears the former lines, returns to the top and adds
 * the new ones in order.
 */
using Quarl.Host;

namespace Brisel.Laboratory;

/// <summary>Shows a summary beside a list.</summary>
internal sealed class InfoPanelControl : Component
{
    private Node lines = null!;

    public void Show(IEnumerable<SummaryLine> summary)
    {
        lines.DestroyChildren();
        // The lines are the content of a scroll view, which is therefore looked up above them.
        lines.GetAbove<ScrollView>()!.Offset = 0;
        foreach (var line in summary) Add(line);
    }

    protected override void OnCreated() => lines = Node.Scroll(Theme.SmallGap, Margins.Sides(Theme.SmallGap, Theme.SmallGap));

    private void Add(SummaryLine line)
    {
        var (size, bold) = line.Size switch
        {
            LineSize.Header => (52, true),
            LineSize.SubHeader => (40, true),
            _ => (WidgetFactory.TextSize, false),
        };
        if (line.Value is null)
        {
            AddText(lines, line.Text);
            return;
        }
        // Text and value share a row at two to three, so of 500 units beside the gap the value
        // gets 300. The text turns muted and loses its bold type even in a header.
        var row = lines.Row("Line", Theme.Gap, alignment: Align.UpperLeft);
        var label = AddText(row, line.Text);
        label.Node.Flexible(2);
        (label.Bold, label.Tint) = (false, Theme.Muted);
        AddText(row, line.Value).Node.Flexible(3);

        Label AddText(Node parent, string text)
        {
            var added = parent.Text(text, size, bold);
            added.Plain = true;
            return added;
        }
    }
}
