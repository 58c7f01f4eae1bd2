using Quarl.Host;

namespace Quarl.Extensions;

/// <summary>Whether one rectangle shows within another, such as a row within the window of a scroll view.</summary>
public static class RectTransformExtensions
{
    public static bool IsChildFullyVisible(this Node rectTransform, Node child) => CountCornersVisibleWithin(rectTransform, child) == 4;

    /// <summary>Whether any corner of the child lies within.</summary>
    public static bool IsChildVisible(this Node rectTransform, Node child) => CountCornersVisibleWithin(rectTransform, child) > 0;

    private static int CountCornersVisibleWithin(Node rectTransform, Node child)
    {
        var corners = rectTransform.WorldCorners();
        var (lowerLeft, upperRight) = (corners[0], corners[2]);
        return child.WorldCorners().Count(corner =>
            corner.X >= lowerLeft.X && corner.X < upperRight.X && corner.Y >= lowerLeft.Y && corner.Y < upperRight.Y);
    }
}
