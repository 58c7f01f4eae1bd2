/*
 * Lays children out in equal cells, with the columns either set or counted from the width. Wish
 * asks for space and Arrange gives each child its cell, one axis per call. Widths must be settled
 * before the Y calls, since the rows depend on how many columns fit.
 */
using System.Numerics;

namespace Quarl.Host;

/// <summary>Puts the children into cells of one size, row by row from the upper left.</summary>
public sealed class Grid : ChildArranger
{
    private Vector2 cell = new(100);
    private Vector2 spacing;
    private int columns;

    public Vector2 Cell
    {
        get => cell;
        set => Change(ref cell, value);
    }

    public Vector2 Spacing
    {
        get => spacing;
        set => Change(ref spacing, value);
    }

    /// <summary>How many cells a row has; 0 means as many as fit.</summary>
    public int Columns
    {
        get => columns;
        set => Change(ref columns, value);
    }

    public override AxisSize? Wish(Axis axis)
    {
        var count = Arranged().Length;
        var across = columns > 0 ? columns : axis == Axis.X ? Math.Max(1, count) : Fitting();
        var cells = axis == Axis.X ? Math.Min(across, Math.Max(1, count)) : (count + across - 1) / across;
        var (size, gap) = axis == Axis.X ? (cell.X, spacing.X) : (cell.Y, spacing.Y);
        var preferred = cells * size + Math.Max(0, cells - 1) * gap + Padding.Sum(axis);
        // Unset columns can wrap, so one cell's width is enough, though a single row is preferred.
        return new(axis == Axis.X && columns == 0 ? size + Padding.Sum(axis) : preferred, preferred);
    }

    public override void Arrange(Axis axis)
    {
        var children = Arranged();
        if (children.Length == 0) return;
        var across = columns > 0 ? columns : Fitting();
        var rows = (children.Length + across - 1) / across;
        var (size, gap) = axis == Axis.X ? (cell.X, spacing.X) : (cell.Y, spacing.Y);
        var cells = axis == Axis.X ? Math.Min(across, children.Length) : rows;
        var rest = Room(axis) - cells * size - (cells - 1) * gap;
        var start = (axis == Axis.X ? Padding.Left : Padding.Bottom) + rest * Align(axis);
        for (var i = 0; i < children.Length; i++)
        {
            // Put measures from the lower edge, so rows count upwards: of 5 children in 3 columns,
            // the last gets column 1, row 0.
            var place = axis == Axis.X ? i % across : rows - 1 - i / across;
            Arrangement.Put(children[i], axis, start + place * (size + gap), size);
        }
    }

    /// <summary>
    /// The last cell needs no gap, so one is added to the room: 320 with cells of 100 and gaps of
    /// 10 gives 330 / 110 = 3. The 0.01 absorbs rounding.
    /// </summary>
    private int Fitting() => Math.Max(1, (int)((Room(Axis.X) + spacing.X + 0.01f) / (cell.X + spacing.X)));
}
