namespace Quarl.Host;

/// <summary>The layout pass: all widths from the roots down, then all heights, which may depend on the widths.</summary>
internal static class Arrangement
{
    public static void Run(Node root)
    {
        Run(root, Axis.X);
        Run(root, Axis.Y);
    }

    /// <summary>What a node asks for along an axis: what its components say, else the size that it has.</summary>
    public static AxisSize Wish(Node node, Axis axis)
    {
        AxisSize? wish = null;
        foreach (var component in node.Components)
        {
            if (component is not ISized { } sized || !component.Enabled || Ask(sized, component, axis) is not { } own) continue;
            if (component is SizeHint) return own;
            wish = wish?.And(own) ?? own;
        }
        return wish ?? AxisSize.Fixed(axis == Axis.X ? node.Width : node.Height);
    }

    /// <summary>Gives a node a stretch of its parent, measured from the parent's left or lower edge.</summary>
    public static void Put(Node node, Axis axis, float start, float size)
    {
        if (axis == Axis.X)
        {
            node.AnchorMin = node.AnchorMin with { X = 0 };
            node.AnchorMax = node.AnchorMax with { X = 0 };
            node.SizeDelta = node.SizeDelta with { X = size };
            node.Position = node.Position with { X = start + size * node.Pivot.X };
        }
        else
        {
            node.AnchorMin = node.AnchorMin with { Y = 0 };
            node.AnchorMax = node.AnchorMax with { Y = 0 };
            node.SizeDelta = node.SizeDelta with { Y = size };
            node.Position = node.Position with { Y = start + size * node.Pivot.Y };
        }
    }

    private static void Run(Node node, Axis axis)
    {
        if (!node.ActiveInTree) return;
        foreach (var component in node.Components)
            if (component is IArranger arranger && component.Enabled) Arrange(arranger, component, axis);
        foreach (var child in node.Children) Run(child, axis);
    }

    private static AxisSize? Ask(ISized sized, Component component, Axis axis)
    {
        try
        {
            return sized.Wish(axis);
        }
        catch (Exception exception)
        {
            SwitchOff(component, exception);
            return null;
        }
    }

    private static void Arrange(IArranger arranger, Component component, Axis axis)
    {
        try
        {
            arranger.Arrange(axis);
        }
        catch (Exception exception)
        {
            SwitchOff(component, exception);
        }
    }

    private static void SwitchOff(Component component, Exception exception)
    {
        Log.Error($"{component} failed in the layout and is switched off.", exception);
        component.Enabled = false;
    }
}
