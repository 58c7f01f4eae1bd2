using System.Text.Json.Nodes;
using Brisel.Stimuli.SpatialRelease;
using Quarl.Host;

namespace Brisel.Tasks.Speech;

/// <summary>
/// A board of pipes with a column for each number and a row for each colour. One route, hidden among others, leads from the left edge to
/// the right edge.
/// </summary>
public sealed class PipeGrid
{
    public const int Width = 8, Height = 4;

    private PipeGrid() => Cells = [.. Enumerable.Range(0, Width * Height).Select(index => new PipeCell(index))];

    /// <summary>Column by column, each from the top.</summary>
    public IReadOnlyList<PipeCell> Cells { get; }

    public IEnumerable<PipeCell> Route => Cells.Where(cell => cell.IsOnRoute);

    public JsonArray SolutionJson => Cells.ToJson(cell => $"{cell.Solution}");

    public JsonArray RouteJson => Cells.ToJson(cell => cell.IsOnRoute);

    /// <summary>Makes up a new board.</summary>
    /// <param name="turnsBack">Whether the route may leave the last column to the left.</param>
    public static PipeGrid Generate(bool turnsBack)
    {
        var grid = new PipeGrid();
        var (cell, entrance) = ((PipeCell?)grid.Cells[Chance.Shared.Next(Height)], Side.Left);
        while (cell is not null)
        {
            cell.IsOnRoute = true;
            Side[] exits =
            [
                .. from side in Enum.GetValues<Side>()
                   where (turnsBack || cell.Column < Width - 1 || side != Side.Left) && grid.LeadsToEnd(grid.Beside(cell, side), [])
                   select side,
            ];
            // A dead end is always in the last column, where the route leaves the board.
            var exit = exits.Length == 0 ? Side.Right : exits[Chance.Shared.Next(exits.Length)];
            cell.Solution = PipeTypeExtensions.Joining(entrance, exit);
            (cell, entrance) = (grid.Beside(cell, exit), exit.Opposite());
        }
        foreach (var decoy in grid.Cells.Where(other => !other.IsOnRoute))
        {
            PipeType[] fitting = decoy.Row switch
            {
                0 => [PipeType.LR, PipeType.LB, PipeType.RB],
                Height - 1 => [PipeType.LR, PipeType.LT, PipeType.RT],
                _ => [PipeType.LR, PipeType.LT, PipeType.RT, PipeType.LB, PipeType.RB, PipeType.TB],
            };
            decoy.Solution = fitting[Chance.Shared.Next(fitting.Length)];
        }
        return grid;
    }

    /// <summary>Reads a board from a drawing. Each line has the route of a row, and then how all its tiles lie at the start.</summary>
    public static PipeGrid Read(string drawing)
    {
        const string Routes = "╝╚╔╗═║", Pipes = "┘└┌┐─│";
        var grid = new PipeGrid();
        foreach (var (row, line) in drawing.ReplaceLineEndings("\n").Split('\n').Index())
        {
            for (var column = 0; column < Width; column++)
            {
                var cell = grid.Cells[column * Height + row];
                cell.Laid = (PipeType)Pipes.IndexOf(line[^(Width - column)]);
                cell.IsOnRoute = Routes.Contains(line[column]);
                cell.Solution = cell.IsOnRoute ? (PipeType)Routes.IndexOf(line[column]) : cell.Laid;
            }
        }
        return grid;
    }

    /// <summary>
    /// The tiles through which water runs from the left edge to the right edge, in its order; none if it doesn't. Any pipe will do that can
    /// be seen.
    /// </summary>
    public IReadOnlyList<PipeCell>? FindFlow() =>
        Enumerable.Range(0, Height).Select(FollowFrom).FirstOrDefault(flow => flow is not null);

    private List<PipeCell>? FollowFrom(int row)
    {
        var flow = new List<PipeCell>();
        var (cell, entrance) = (Cells[row], Side.Left);
        while (cell.Shown.ExitFrom(entrance) is { } exit)
        {
            flow.Add(cell);
            if (exit == Side.Right && cell.Column == Width - 1) return flow;
            if (Beside(cell, exit) is not { } next) return null;
            (cell, entrance) = (next, exit.Opposite());
        }
        return null;
    }

    private PipeCell? Beside(PipeCell cell, Side side)
    {
        var (column, row) = side switch
        {
            Side.Left => (cell.Column - 1, cell.Row),
            Side.Top => (cell.Column, cell.Row - 1),
            Side.Right => (cell.Column + 1, cell.Row),
            _ => (cell.Column, cell.Row + 1),
        };
        return column is >= 0 and < Width && row is >= 0 and < Height ? Cells[column * Height + row] : null;
    }

    /// <summary>Whether a route that goes on here can still reach the last column.</summary>
    private bool LeadsToEnd(PipeCell? cell, HashSet<PipeCell> seen) =>
        cell is { IsOnRoute: false } && seen.Add(cell)
        && (cell.Column == Width - 1 || Enum.GetValues<Side>().Any(side => LeadsToEnd(Beside(cell, side), seen)));
}

/// <summary>A tile of the board.</summary>
/// <param name="index">Its place in <see cref="PipeGrid.Cells"/>.</param>
public sealed class PipeCell(int index)
{
    public int Index => index;

    public int Column => index / PipeGrid.Height;

    public int Row => index % PipeGrid.Height;

    /// <summary>What a sentence calls it.</summary>
    public NamedPlace Name => new((SelectionColor)Row, (SelectionNumber)Column);

    public bool IsOnRoute { get; internal set; }

    /// <summary>How it lies when it is right.</summary>
    public PipeType Solution { get; internal set; }

    /// <summary>How it lies under its lid, on boards that are stored.</summary>
    public PipeType Laid { get; internal set; } = PipeType.Max;

    public PipeState State { get; set; }

    /// <summary>What can be seen of it.</summary>
    public PipeType Shown => Solution.In(State);

    /// <summary>Takes the lid off, or turns the tile clockwise: once, or into its place when the press was the right answer.</summary>
    public void Press(bool isRight) => State = State switch
    {
        PipeState.Unrevealed => Reveal(isRight),
        PipeState.Rotated180 => isRight ? PipeState.Correct : PipeState.Rotated90,
        PipeState.Rotated270 => isRight || Solution.IsStraight() ? PipeState.Correct : PipeState.Rotated180,
        PipeState.Correct => Solution.IsStraight() ? PipeState.Rotated90 : PipeState.Rotated270,
        _ => PipeState.Correct,
    };

    private PipeState Reveal(bool isRight)
    {
        if (!IsOnRoute || Laid == PipeType.Max) return PipeState.Rotated90;
        if (Laid == Solution) return isRight ? PipeState.Correct : PipeState.Rotated90;
        return Solution.IsStraight() ? PipeState.Rotated90 : (PipeState)((Solution - Laid + 4) % 4);
    }
}
