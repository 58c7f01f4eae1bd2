namespace Quarl.Host;

/// <summary>States wishes for a node's size; they come before those of its other components.</summary>
public sealed class SizeHint : Component, ISized
{
    private AxisSize? width;
    private AxisSize? height;

    public AxisSize? Width
    {
        get => width;
        set => Change(ref width, value);
    }

    public AxisSize? Height
    {
        get => height;
        set => Change(ref height, value);
    }

    public AxisSize? Wish(Axis axis) => axis == Axis.X ? width : height;
}
