using System.Numerics;
using Quarl.Host;
using Quarl.Mathematics;
using static Brisel.Tasks.Vision.GaborGrid;

namespace Brisel.Tasks.Vision;

/// <summary>How well a shape hides.</summary>
/// <param name="Count">How many patches it has.</param>
/// <param name="OrientationJitter">How far they are turned away from it, in multiples of π, half of that to each side.</param>
/// <param name="SpatialJitter">How far they lie beside it: the standard deviation, in cells.</param>
public readonly record struct Camouflage(int Count, double OrientationJitter = 0, double SpatialJitter = 0);

/// <summary>Where the patches of a trial lie: those of the shape, those of one beside it, and all around them the field.</summary>
public sealed class ContourLayout
{
    private const int AttemptsForTarget = 2;
    private const int FailuresInField = 5;

    private readonly GaborGrid grid;

    private ContourLayout(GaborGrid grid) => this.grid = grid;

    public List<FieldPatch> Target { get; } = [];

    public List<FieldPatch> Distractor { get; } = [];

    public List<FieldPatch> Field { get; } = [];

    /// <summary>Where a tap finds the shape.</summary>
    public Bounds TargetBounds { get; private set; }

    /// <summary>Where a tap falls for the shape beside it; nothing without one.</summary>
    public Bounds DistractorBounds { get; private set; }

    /// <param name="usualCount">How many patches the shape has without any change. They say how large it is.</param>
    /// <param name="distractorCount">How many patches the shape beside it has; 0 for none.</param>
    /// <param name="mostPatches">How many the shape and the field have together, if there is room for them.</param>
    /// <param name="distractors">What takes the place of every second patch of the field.</param>
    public static ContourLayout Hide(
        Contour contour, GaborGrid grid, Camouflage camouflage, int usualCount, int distractorCount, int mostPatches, DistractorType distractors)
    {
        var layout = new ContourLayout(grid);
        var (width, height) = layout.GetRoom(contour, usualCount, camouflage);
        var centre = layout.FindCentre(width, height);
        layout.TargetBounds = layout.Place(contour, centre, Math.Max(width, height), camouflage, layout.Target);
        if (distractorCount > 0) layout.HideDistractor(contour.Distractor, centre, width, height, camouflage with { Count = distractorCount });
        for (var failures = 0; failures < FailuresInField && layout.Field.Count < mostPatches - camouflage.Count;)
        {
            if (!layout.FillField(distractors)) failures++;
        }
        return layout;
    }

    /// <summary>A shape that is easy to find: its patches touch each other, and lie where they should.</summary>
    public static ContourLayout Show(Contour contour, GaborGrid grid, int count, int fieldAttempts)
    {
        var layout = new ContourLayout(grid);
        // About the radius of a circle with so many patches side by side.
        var radius = (int)Math.Ceiling(PatchCells * count / (2 * Math.PI) - 0.5 / grid.CellSize);
        var centre = new GridLocation(
            Draw(radius + 1, grid.Columns - radius - PatchCells), Draw(radius + 1, grid.Rows - radius - PatchCells));
        layout.TargetBounds = grid.GetBounds(centre, radius, radius);
        foreach (var point in contour.Spread(count)) layout.Force(layout.Target, centre + ToCells(point.Place * radius), GetOrientation(point.Tangent));
        for (var i = 0; i < fieldAttempts; i++) layout.FillField(DistractorType.None);
        return layout;
    }

    /// <summary>The orientation, in multiples of π, with which stripes follow a direction.</summary>
    public static double GetOrientation(Vector2 tangent, double turnedBy = 0)
    {
        var angle = Math.Acos(Math.Clamp(tangent.Y, -1, 1)) / Math.PI + turnedBy;
        return tangent.X < 0 ? angle : -angle;
    }

    private static GridLocation ToCells(Vector2 offset) => new((int)MathF.Round(offset.X), (int)MathF.Round(offset.Y));

    private void HideDistractor(Contour contour, GridLocation target, int targetWidth, int targetHeight, Camouflage camouflage)
    {
        var (width, height) = GetRoom(contour, camouflage.Count, camouflage);
        if (FindCentreBeside(target, targetWidth, targetHeight, width, height) is not { } centre)
        {
            Log.Warning($"Unable to generate contour cell block of size ({2 * width + 1},{2 * height + 1}).");
            return;
        }
        DistractorBounds = Place(contour, centre, Math.Max(width, height), camouflage, Distractor);
    }

    /// <summary>Half the cells that a shape takes up, with room for those of its patches that lie beside it.</summary>
    private (int Width, int Height) GetRoom(Contour contour, int count, Camouflage camouflage)
    {
        var room = contour.GetExtents(count) * PatchCells + new Vector2((float)camouflage.SpatialJitter / grid.CellSize - 0.5f);
        return ((int)MathF.Ceiling(room.X), (int)MathF.Ceiling(room.Y));
    }

    /// <summary>A place anywhere on the field. What is too wide or too high for it lies in the middle.</summary>
    private GridLocation FindCentre(int width, int height)
    {
        return new(Find(width, grid.Columns, "X"), Find(height, grid.Rows, "Y"));

        static int Find(int half, int cells, string axis)
        {
            if (cells >= 2 * half + 1) return Draw(half + 1, cells - half - PatchCells);
            Log.Warning($"Unable to generate contour cell block of {axis} size {2 * half + 1}.");
            return cells / 2;
        }
    }

    /// <summary>A place below, left, right or above of the target, where the shape doesn't touch it.</summary>
    private GridLocation? FindCentreBeside(GridLocation target, int targetWidth, int targetHeight, int width, int height)
    {
        var (left, bottom) = (width + 1, height + 1);
        var (right, top) = (grid.Columns - width - PatchCells, grid.Rows - height - PatchCells);
        var (besideX, besideY) = (targetWidth + width + PatchCells, targetHeight + height + PatchCells);
        if (right <= left || top <= bottom) return null;
        (int Left, int Bottom, int Right, int Top)[] regions =
        [
            (left, bottom, right, target.Y - besideY),
            (left, target.Y - besideY, target.X - besideX, target.Y + besideY),
            (target.X + besideX, target.Y - besideY, right, target.Y + besideY),
            (left, target.Y + besideY, right, top),
        ];
        for (var i = 0; i < regions.Length; i++)
        {
            ref var region = ref regions[i];
            region = (
                Math.Clamp(region.Left, left, right), Math.Clamp(region.Bottom, bottom, top),
                Math.Clamp(region.Right, left, right), Math.Clamp(region.Top, bottom, top));
        }
        // A region comes as often as its size says, and so each of its places as often as any other.
        var chosen = Draw(0, regions.Sum(AreaOf));
        foreach (var region in regions)
        {
            chosen -= AreaOf(region);
            if (chosen < 0) return new(Draw(region.Left, region.Right), Draw(region.Bottom, region.Top));
        }
        return null;

        static int AreaOf((int Left, int Bottom, int Right, int Top) region) => (region.Right - region.Left) * (region.Top - region.Bottom);
    }

    /// <summary>Lays patches along a shape.</summary>
    /// <param name="size">How many cells are one unit of the shape.</param>
    /// <returns>The area around the shape.</returns>
    private Bounds Place(Contour contour, GridLocation centre, int size, Camouflage camouflage, List<FieldPatch> patches)
    {
        foreach (var point in contour.Divide(camouflage.Count))
        {
            var (location, orientation) = Jitter(point, centre, size, camouflage);
            for (var attempt = 1; attempt <= AttemptsForTarget && !grid.IsFree(location); attempt++)
            {
                (location, orientation) = Jitter(point, centre, size, camouflage);
            }
            // A shape with a gap would be another one, so in the end its patch takes the place of whatever is there.
            Force(patches, location, orientation);
        }
        contour.Measure(out var middle, out var extents);
        return grid.GetBounds(centre + ToCells(middle * size), (int)MathF.Ceiling(extents.X * size), (int)MathF.Ceiling(extents.Y * size));
    }

    private static (GridLocation Location, double Orientation) Jitter(CurvePoint point, GridLocation centre, int size, Camouflage camouflage)
    {
        var random = Chance.Shared;
        var normal = new Vector2(point.Tangent.Y, -point.Tangent.X);
        var away = (float)(camouflage.SpatialJitter * CustomRandom.NormalDistribution(1 - random.NextDouble(), random.NextDouble()));
        var turnedBy = camouflage.OrientationJitter / 2 * (2 * random.NextDouble() - 1);
        // Half a turn exchanges light and dark, so that nobody finds the shape by its light side.
        return (centre + ToCells(point.Place * size + normal * away), GetOrientation(point.Tangent, turnedBy) + random.Next(2));
    }

    private void Force(List<FieldPatch> patches, GridLocation location, double orientation)
    {
        if (!grid.IsInside(location))
        {
            Log.Warning($"Attempted add aborted because off-screen: ({location.X}, {location.Y})");
            return;
        }
        grid.Take(location);
        patches.Add(new(grid.GetPlace(location), orientation: orientation));
    }

    private bool FillField(DistractorType distractors)
    {
        if (grid.TakeAnywhere() is not { } location) return false;
        var isPatch = distractors == DistractorType.None || Field.Count % 2 == 0;
        Field.Add(new(grid.GetPlace(location), isPatch ? DistractorType.Gabor : distractors.Choose()));
        return true;
    }
}
