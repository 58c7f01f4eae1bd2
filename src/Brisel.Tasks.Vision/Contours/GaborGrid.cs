using System.Numerics;
using Quarl.Host;

namespace Brisel.Tasks.Vision;

/// <summary>A cell of the grid, from its lower left.</summary>
public readonly record struct GridLocation(int X, int Y)
{
    public static GridLocation operator +(GridLocation one, GridLocation other) => new(one.X + other.X, one.Y + other.Y);
}

/// <summary>A part of the field: where a tap belongs to the shape, for instance.</summary>
public readonly record struct Bounds(Vector2 Centre, Vector2 Extents)
{
    public Vector2 Corner => Centre - Extents;

    public Vector2 Size => 2 * Extents;

    public bool Contains(Vector2 point) => Math.Abs(point.X - Centre.X) <= Extents.X && Math.Abs(point.Y - Centre.Y) <= Extents.Y;
}

/// <summary>
/// Keeps patches from touching each other. The field is a grid of small cells; a patch takes up a square of 16 by 16, and keeps others
/// from the four cells around it.
/// </summary>
public sealed class GaborGrid
{
    /// <summary>How many cells a patch is wide.</summary>
    public const int PatchCells = 16;

    private const int PatchPixels = 64;
    private const int Border = 50;
    private const int Margin = 4;

    private readonly bool[,] taken;
    private readonly GridLocation[] directions = [new(PatchCells, 0), new(0, PatchCells), new(-PatchCells, 0), new(0, -PatchCells)];

    /// <summary>Makes an empty grid.</summary>
    /// <param name="panel">The size of the field in virtual pixels.</param>
    /// <param name="screen">That of the whole screen: on a smaller field, patches are smaller too.</param>
    public GaborGrid(Vector2 panel, Vector2 screen)
    {
        var ratio = panel / screen;
        PatchSize = Math.Min(ratio.X, ratio.Y) * PatchPixels;
        CellSize = (int)MathF.Ceiling(PatchSize / PatchCells);
        var cells = (panel - ratio * 2 * Border) / CellSize;
        (Columns, Rows) = ((int)MathF.Round(cells.X), (int)MathF.Round(cells.Y));
        taken = new bool[Columns, Rows];
    }

    public float PatchSize { get; }

    public int CellSize { get; }

    public int Columns { get; }

    public int Rows { get; }

    /// <summary>The middle of a patch, from the lower left of the field.</summary>
    public Vector2 GetPlace(GridLocation location) =>
        new Vector2(Border) + CellSize * new Vector2(location.X + PatchCells / 2, location.Y + PatchCells / 2);

    /// <summary>The part of the field with the patches within so many cells of one.</summary>
    public Bounds GetBounds(GridLocation centre, int width, int height) =>
        new(GetPlace(centre), CellSize * new Vector2(2 * width + PatchCells + 1, 2 * height + PatchCells + 1) / 2);

    public bool IsInside(GridLocation location) =>
        location is { X: >= 0, Y: >= 0 } && location.X + PatchCells <= Columns && location.Y + PatchCells <= Rows;

    public bool IsFree(GridLocation location)
    {
        if (!IsInside(location)) return false;
        for (var x = location.X; x < location.X + PatchCells; x++)
        {
            for (var y = location.Y; y < location.Y + PatchCells; y++)
            {
                if (taken[x, y]) return false;
            }
        }
        return true;
    }

    /// <summary>Takes a place, whatever is there.</summary>
    public void Take(GridLocation location)
    {
        var (right, top) = (Math.Min(Columns, location.X + PatchCells + Margin), Math.Min(Rows, location.Y + PatchCells + Margin));
        for (var x = Math.Max(0, location.X - Margin); x < right; x++)
        {
            for (var y = Math.Max(0, location.Y - Margin); y < top; y++) taken[x, y] = true;
        }
    }

    /// <summary>
    /// Takes a free place that chance finds: it walks from anywhere in steps of a whole patch, and goes back where it is stuck.
    /// </summary>
    public GridLocation? TakeAnywhere()
    {
        var start = new GridLocation(Draw(0, Columns - PatchCells + 1), Draw(0, Rows - PatchCells + 1));
        HashSet<GridLocation> tried = [start];
        Stack<GridLocation> toTry = new([start]);
        while (toTry.TryPop(out var location))
        {
            if (IsFree(location))
            {
                Take(location);
                return location;
            }
            directions.Shuffle();
            foreach (var next in directions.Select(direction => location + direction))
            {
                if (IsInside(next) && tried.Add(next)) toTry.Push(next);
            }
        }
        return null;
    }

    /// <summary>A number below the end. Where there is none to choose from, it is the first.</summary>
    internal static int Draw(int first, int end) => end > first ? Chance.Shared.Next(first, end) : first;
}
