/*
 * Checks the geometry of the trails: where the first circle lies, how far a stretched trail
 * reaches, and whether a straight stroke would touch a wrong circle. Positions are shares of the
 * sheet from 0 to 1, so the last check multiplies them by a sheet size to measure in inches. A
 * trail is found by its label, then fitted to the sheet's orientation, and stretched for a given
 * radius if need be.
 */
using System.Numerics;

namespace Brisel.Tasks.Paper.Tests;

public sealed class CircleGridTests
{
    /// <summary>Where published norms have the first circle of each sheet.</summary>
    [Theory]
    [InlineData("Part A", false, false, false, 0.715f, 0.433f)]
    [InlineData("Part A", false, true, true, 0.285f, 0.567f)]
    [InlineData("Part A v2", false, false, false, 0.616f, 0.285f)]
    [InlineData("Part A - SAMPLE v2", false, false, false, 0.542f, 0.449f)]
    [InlineData("Part A - SAMPLE v2", true, false, false, 0.521f, 0.398f)]
    public void It_fits_the_sheet(string label, bool isLandscape, bool mirrorHorizontal, bool mirrorVertical, float x, float y)
    {
        // Mirroring takes each share from 1: Part A starts at (0.715, 0.433), and mirrored both
        // ways at (0.285, 0.567).
        var first = CircleGrid.Find(label)!.Fit(isLandscape, mirrorHorizontal, mirrorVertical).Circles[0];
        Assert.Equal("1", first.Label);
        Assert.True(Vector2.Distance(new(x, y), first.Position) < 0.0001f, $"{first.Position}");
    }

    [Fact]
    public void Full_trails_reach_the_edges()
    {
        var radius = new Vector2(0.03f, 0.02f);
        var circles = CircleGrid.Find("Part B")!.Stretch(radius).Circles;
        // Positions are centres, so the radius leads from the outermost centre to the rim.
        Assert.Equal(0, circles.Min(circle => circle.Position.X) - radius.X, 0.01f);
        Assert.Equal(1, circles.Max(circle => circle.Position.Y) + radius.Y, 0.01f);
        Assert.Equal(["1", "A", "2", "B"], circles.Take(4).Select(circle => circle.Label));
        Assert.Equal("13", circles[^1].Label);
    }

    /// <summary>It would count as an error, and send back whoever draws as straight as they can.</summary>
    [Fact]
    public void No_straight_line_to_the_next_circle_touches_another()
    {
        // In inches, as on letter paper.
        const float radius = 0.264f;
        Vector2[] sheets = [new(8.5f, 11), new(11, 8.5f)];
        // The radius becomes a share for each axis, 0.264 / 8.5 = 0.031 across upright paper. The
        // two ends of a stroke are left out because it has to touch them.
        Assert.Empty(
            from label in CircleGrid.Labels
            from sheet in sheets
            let fitting = CircleGrid.Find(label)!.Fit(sheet.X > sheet.Y, mirrorHorizontal: false, mirrorVertical: false)
            let circles = (fitting.IsSample ? fitting : fitting.Stretch(new Vector2(radius) / sheet)).Circles
            from i in Enumerable.Range(1, circles.Count - 1)
            from other in circles
            where other != circles[i - 1] && other != circles[i]
            where FindDistance(circles[i - 1].Position * sheet, circles[i].Position * sheet, other.Position * sheet) < 1.1f * radius
            select $"{label}, {sheet}: {other.Label} on the way to {circles[i].Label}");

        static float FindDistance(Vector2 from, Vector2 to, Vector2 place)
        {
            // Clamping keeps the nearest point on the stroke: from (0, 0) to (2, 0), the place (3,
            // 1) gives 6 / 4 = 1.5, cut to 1, so the end counts.
            var share = Vector2.Dot(place - from, to - from) / Vector2.DistanceSquared(from, to);
            return Vector2.Distance(place, Vector2.Lerp(from, to, Math.Clamp(share, 0, 1)));
        }
    }
}
