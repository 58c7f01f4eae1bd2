using System.Numerics;
using Quarl.Host;

namespace Brisel.Tasks.Paper;

/// <summary>
/// A sheet of letter paper, as large as the window allows, and a column beside it. Both lie in the middle of the node. The sheet
/// has the same shape in every window, and so has whatever is on it.
/// </summary>
internal sealed class Desk : Component, IArranger
{
    private const float ShortSide = 8.5f;
    private const float LongSide = 11;
    private const float NarrowestColumn = 640;
    private const float WidestColumn = 920;

    /// <summary>In a window taller than wide, the column ends with the sheet, or with what it needs.</summary>
    private const float LowestColumn = 1264;

    private const float Gap = Theme.Edge;

    private bool landscape;

    public Node Sheet { get; private init; } = null!;

    public Node Column { get; private init; } = null!;

    /// <summary>Whether the sheet lies on its side.</summary>
    public bool Landscape
    {
        get => landscape;
        set => Change(ref landscape, value);
    }

    public static Desk AddTo(Node room)
    {
        var sheet = room.Add("Sheet");
        sheet.Add(new Box { Tint = Color.White, Shadow = true });
        return room.Add(new Desk { Sheet = sheet, Column = room.Column("Beside").Stretched() });
    }

    public void Arrange(Axis axis)
    {
        var aspect = landscape ? LongSide / ShortSide : ShortSide / LongSide;
        var width = Math.Min(Node.Width - Gap - NarrowestColumn, Node.Height * aspect);
        var sheet = new Vector2(width, width / aspect);
        var column = new Vector2(
            Math.Min(Node.Width - Gap - width, WidestColumn), Math.Min(Node.Height, Math.Max(sheet.Y, LowestColumn)));
        var all = sheet.X + Gap + column.X;
        Sheet.At(Align.Center, new((sheet.X - all) / 2, 0), sheet);
        Column.At(Align.Center, new((all - column.X) / 2, 0), column);
    }
}
