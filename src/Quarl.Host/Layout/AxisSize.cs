namespace Quarl.Host;

public enum Axis { X, Y }

/// <summary>What a thing asks of a layout along one axis: at least, preferably, and which share of spare room.</summary>
public readonly record struct AxisSize(float Minimum, float Preferred, float Flexible = 0)
{
    public static AxisSize Fixed(float size) => new(size, size);

    /// <summary>What satisfies both wishes.</summary>
    public AxisSize And(AxisSize other) =>
        new(Math.Max(Minimum, other.Minimum), Math.Max(Preferred, other.Preferred), Math.Max(Flexible, other.Flexible));
}

/// <summary>A component that knows how large its node should be. Widths are settled before heights are asked for.</summary>
public interface ISized
{
    /// <summary>The wish along an axis, or null for none.</summary>
    AxisSize? Wish(Axis axis);
}

/// <summary>A component that places its node, or the nodes below it, whenever something has changed.</summary>
public interface IArranger
{
    void Arrange(Axis axis);
}
