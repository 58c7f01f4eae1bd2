using Quarl.Host;

namespace Brisel.Laboratory;

/// <summary>What the screens for researchers share. Their buttons are lower than those for participants.</summary>
internal static class DeskWidgets
{
    private const float ToolHeight = 84;

    /// <summary>A screen with a bar at the top, which begins with the way back.</summary>
    /// <returns>The column of the screen. The bar is its child "Top".</returns>
    public static Node AddDesk(this Node node, Action goBack)
    {
        var screen = node.Column("Screen", Theme.Gap, Margins.All(Theme.Edge * 0.75f)).Fill().Stretched();
        screen.Row("Top", Theme.Gap).Tool("← Back", goBack);
        return screen;
    }

    public static Button Tool(this Node parent, string text, Action click, ButtonStyle style = ButtonStyle.Normal)
    {
        var button = parent.Button(text, click, style);
        button.Label!.Size = WidgetFactory.TextSize;
        button.Node.Sized(height: ToolHeight);
        return button;
    }

    public static TextField ToolField(this Node parent, string hint, string text = "", int lines = 1)
    {
        var field = parent.Field(hint, text, lines: lines);
        field.TextSize = WidgetFactory.TextSize;
        field.Node.Height = ToolHeight + (lines - 1) * WidgetFactory.TextSize * 1.21f;
        return field;
    }
}
