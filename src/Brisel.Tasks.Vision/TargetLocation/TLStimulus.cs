using System.Numerics;
using Quarl.Host;

namespace Brisel.Tasks.Vision;

/// <summary>A figure of two bars.</summary>
/// <param name="Offset">Where the stem hangs from the top bar: in the middle at 0, which makes a T, and at an end at -1 or 1, which makes an L.</param>
/// <param name="Rotation">In degrees.</param>
/// <param name="Color">1 for white, 0 for black.</param>
public readonly record struct TLFigure(double Offset, double Rotation, int Color);

internal static class TLStimulus
{
    /// <summary>The lines of a box with a cross in it, which hide any figure.</summary>
    private static readonly TLFigure[] Box =
        [new(0, 0, 0), new(0, 90, 0), new(-1, 0, 0), new(1, 0, 0), new(-1, 180, 0), new(1, 180, 0)];

    /// <summary>How thick the lines of a figure are, in virtual pixels. Thicker ones than that would hide what it is.</summary>
    public static float GetBarWidth(double asked, float figureSize) => Math.Min((float)asked, figureSize / 2);

    /// <summary>Draws a figure as large as the node.</summary>
    public static void DrawFigure(this Node node, TLFigure figure, double barWidth)
    {
        var bar = GetBarWidth(barWidth, node.Width);
        var shape = node.Add("Figure").At(Align.Center, default, node.Size);
        shape.Rotation = (float)figure.Rotation;
        var color = Color.Gray(figure.Color);
        shape.Add("Top").Anchor(new(0, 1), Vector2.One, new(0, -bar), default).Add(new Box { Tint = color, CatchesPointer = false });
        shape.Add("Stem").At(Align.Center, new((node.Width - bar) * (float)figure.Offset / 2, 0), new(bar, node.Height))
            .Add(new Box { Tint = color, CatchesPointer = false });
    }

    public static void DrawBoxMask(this Node node, double barWidth)
    {
        foreach (var figure in Box) node.DrawFigure(figure, barWidth);
    }

    /// <summary>Lays figures like those that were shown over each other, light and dark in turn.</summary>
    public static void DrawOverlayedMask(this Node node, TLTask task)
    {
        const int figures = 7;
        var random = Chance.Shared;
        var first = random.Next(2);
        var offset = task.GetOffset();
        for (var i = 0; i < figures; i++)
        {
            var flip = i > 0 && task.TRotation.DistractorsFlipped ? 180 : 0;
            var rotation = task.TRotation.GetRotation() * (1 - 2 * random.NextDouble()) + flip;
            node.DrawFigure(new(random.Next(-1, 2) * offset, rotation, (first + i) % 2), task.LineThickness);
        }
    }
}
