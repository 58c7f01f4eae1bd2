using System.Numerics;
using Quarl.Host;

namespace Brisel.Tasks.Paper;

/// <summary>
/// A sheet of letter paper, as large as the window allows, and a column beside it. Both lie in the middle of the node. The sheet
/// has the same shape in every window, and so has whatever is on it, unless it fills the room.
/// </summary>
internal sealed class Desk : Component, IArranger
{
    private const float ShortSide = 8.5f;
    private const float LongSide = 11;
    private const float NarrowestColumn = 640;
    private const float NarrowestBesideFull = 520;
    private const float WidestColumn = 920;

    /// <summary>In a window taller than wide, the column ends with the sheet, or with what it needs.</summary>
    private const float LowestColumn = 1264;

    private const float Gap = Theme.Edge;

    private bool landscape;
    private bool fillsRoom;

    public Node Sheet { get; private init; } = null!;

    public Node Column { get; private init; } = null!;

    /// <summary>Whether the sheet lies on its side.</summary>
    public bool Landscape
    {
        get => landscape;
        set => Change(ref landscape, value);
    }

    /// <summary>Whether the sheet takes all the room that the column can spare, for tables with many columns and rows.</summary>
    public bool FillsRoom
    {
        get => fillsRoom;
        set => Change(ref fillsRoom, value);
    }

    public static Desk AddTo(Node room)
    {
        var sheet = room.Add("Sheet");
        sheet.Add(new Box { Tint = Color.White, Shadow = true });
        return room.Add(new Desk { Sheet = sheet, Column = room.Column("Beside").Stretched() });
    }

    public void Arrange(Axis axis)
    {
        var sheet = FindSheet();
        var column = new Vector2(
            Math.Min(Node.Width - Gap - sheet.X, WidestColumn), Math.Min(Node.Height, Math.Max(sheet.Y, LowestColumn)));
        var all = sheet.X + Gap + column.X;
        Sheet.At(Align.Center, new((sheet.X - all) / 2, 0), sheet);
        Column.At(Align.Center, new((all - column.X) / 2, 0), column);
    }

    private Vector2 FindSheet()
    {
        if (fillsRoom) return new(Node.Width - Gap - NarrowestBesideFull, Node.Height);
        var aspect = landscape ? LongSide / ShortSide : ShortSide / LongSide;
        var width = Math.Min(Node.Width - Gap - NarrowestColumn, Node.Height * aspect);
        return new(width, width / aspect);
    }
}
