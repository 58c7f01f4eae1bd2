/*
 * Builds the mark that the eyes rest on out of a ring, a point and a cross; Bullseye and Target
 * each combine two of them, and None adds nothing.
 */
using Quarl.Host;

namespace Brisel.Tasks.Vision;

internal static class FixationMark
{
    private const float Line = 8;

    /// <summary>Draws the mark on which the eyes are to rest, as large as the node.</summary>
    public static void DrawFixation(this Node node, FixationType type)
    {
        if (type is FixationType.Bullseye or FixationType.Target)
        {
            node.Add("Ring").Fill().Add(new Box { Tint = Color.Clear, Edge = Color.Black, EdgeWidth = Line, Corner = node.Width });
        }
        if (type is FixationType.Bullseye or FixationType.Point)
        {
            // With Line at 8 the point is 20 wide whatever the node's size, while ring and cross
            // grow with it.
            node.Add("Point").At(Align.Center, default, new(2.5f * Line)).Add(new Box { Tint = Color.Black, Corner = node.Width });
        }
        if (type is FixationType.Cross or FixationType.Target)
        {
            node.Add("Across").At(Align.Center, default, new(node.Width, Line)).Add(new Box { Tint = Color.Black });
            node.Add("Down").At(Align.Center, default, new(Line, node.Width)).Add(new Box { Tint = Color.Black });
        }
    }
}
