using System.Numerics;
using Quarl.Host;

namespace Brisel.Laboratory;

/// <summary>What a widget of a form stands for.</summary>
public enum WidgetTheme
{
    Value,

    /// <summary>The name of a script variable, in the place of a value.</summary>
    Key,

    /// <summary>Something that a procedure controls.</summary>
    Controlled,
}

/// <summary>
/// The rows of generated forms, and the widgets in them. A row's slots fill from left to right. All is lower than what
/// participants press: forms are for people who sit and work.
/// </summary>
public static class WidgetFactory
{
    public const float TextSize = Theme.SmallSize;

    /// <summary>Between the rows of a form.</summary>
    internal const float RowGap = 12;
    private const float RowHeight = 76;
    private static readonly Color ControlledFace = Color.Rgb(0x190048).Towards(Color.White, 0.8f);

    /// <summary>A column whose rows are as wide as itself.</summary>
    public static Node CreateColumn(this Node parent, string name, Margins padding = default)
    {
        var column = parent.Column(name, RowGap, padding);
        column.Get<Stack>()!.Stretch = true;
        return column;
    }

    /// <summary>Spares the gap above a column without rows.</summary>
    internal static void HideIfEmpty(this Node column) => column.Active = column.Children.Length > 0;

    /// <summary>An empty row.</summary>
    public static Node CreateRow(this Node parent, float height = RowHeight)
    {
        var row = parent.Add("Row").Sized(height: height);
        row.Add(new Slots());
        return row;
    }

    public static Label CreateLabelWidget(this Node row, string text, float size = TextSize, Vector2? alignment = null)
    {
        var label = row.Text(text, size, alignment: alignment ?? Align.MiddleLeft);
        label.SmallestSize = 20;
        return row.Place(label);
    }

    /// <summary>A label that does something at a double click.</summary>
    public static Label CreateTriggeredLabelWidget(this Node row, string text, Action doubleClick)
    {
        var label = row.CreateLabelWidget(text);
        label.CatchesPointer = true;
        label.Node.Add(new LabelSwapTrigger()).OnDoubleClick += doubleClick;
        return label;
    }

    /// <param name="postfixText">The unit, which stays right behind what is typed.</param>
    /// <param name="endEdit">Called when an edit has changed the text.</param>
    public static TextField CreateInputFieldWidget(
        this Node row, string text, string postfixText, TextFieldKind contentType, Action<TextField, string> endEdit,
        WidgetTheme theme = WidgetTheme.Value)
    {
        var isKey = theme == WidgetTheme.Key;
        var field = row.Place(row.Field(isKey ? "Script variable" : "", text, contentType));
        field.TextSize = TextSize;
        field.Ended += typed => endEdit(field, typed);
        if (postfixText.Length > 0) field.Node.Add(new UnitText { Field = field, Unit = postfixText });
        if (isKey) (field.Code, field.Colors) = (true, ControlColors.Of(Theme.AccentSoft));
        return field;
    }

    /// <summary>A field of several lines, in a row of its own.</summary>
    public static TextField CreateLargeInputFieldWidget(
        this Node parent, string text, int lines, Action<string> endEdit, bool isCode = false)
    {
        var field = parent.Field(text: text, lines: lines);
        field.TextSize = TextSize;
        field.Node.Height = lines * TextSize * 1.21f + 48;
        field.Code = isCode;
        field.Ended += endEdit;
        return field;
    }

    public static Button CreateButtonWidget(this Node row, string text, Action? click = null, ButtonStyle style = ButtonStyle.Normal)
    {
        var button = row.Place(row.Button(text, click, style));
        button.Label!.Size = TextSize;
        return button;
    }

    public static Toggle CreateToggleWidget(this Node row, bool value, Action<bool> valueChanged) =>
        row.Place(row.Toggle("", value, valueChanged));

    public static DropDown CreateDropdownWidget(this Node row, IReadOnlyList<string> options, int chosen, Action<int> valueChanged)
    {
        var dropDown = row.Place(row.DropDown(options, chosen, valueChanged));
        (dropDown.Label.Size, dropDown.Label.SmallestSize) = (TextSize, 20);
        // The arrow takes as much room as the row is high.
        dropDown.Label.Node.Fill(Theme.Gap, 0, RowHeight, 0);
        dropDown.Node.Find("Arrow")!.Position = new(-RowHeight / 2, 0);
        return dropDown;
    }

    public static void SetTheme(this DropDown dropDown, WidgetTheme theme)
    {
        var face = theme == WidgetTheme.Controlled ? ControlledFace : Theme.Surface;
        dropDown.Colors = new(face, Theme.AccentSoft, Theme.AccentSoft, Theme.Sunken);
    }

    /// <summary>Puts a widget into a slot instead of the next free one.</summary>
    public static T Place<T>(this Node row, T widget, int? slot = null) where T : Component
    {
        if (row.Get<Slots>() is { } slots) slots.Place(widget.Node, slot, 1);
        return widget;
    }

    /// <summary>An empty place in a row, as wide as so many slots.</summary>
    internal static Node GetCell(this Node row, int slot, int span = 1)
    {
        var cell = row.Add("Cell");
        row.Get<Slots>()!.Place(cell, slot, span);
        return cell;
    }

    private sealed class Slots : Component
    {
        private const int Count = FormView.Slots;
        private const float Gap = RowHeight / 6;
        private int filled;

        public void Place(Node widget, int? slot, int span)
        {
            var first = Math.Min(slot ?? filled++, Count - 1);
            var end = Math.Min(first + span, Count);
            widget.Anchor(
                new((float)first / Count, 0), new((float)end / Count, 1), new(first == 0 ? 0 : Gap, 0), new(end == Count ? 0 : -Gap, 0));
        }
    }
}
