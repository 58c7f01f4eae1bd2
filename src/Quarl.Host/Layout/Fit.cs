namespace Quarl.Host;

/// <summary>Gives its node the size that its content prefers.</summary>
public sealed class FitContent : Component, IArranger
{
    private bool width = true;
    private bool height = true;
    private bool fillsParent;

    public bool Width
    {
        get => width;
        set => Change(ref width, value);
    }

    public bool Height
    {
        get => height;
        set => Change(ref height, value);
    }

    /// <summary>Whether what is flexible in the content gets the room that the parent has to spare.</summary>
    public bool FillsParent
    {
        get => fillsParent;
        set => Change(ref fillsParent, value);
    }

    /// <summary>Whether the content is smaller than it prefers, as far as it can be, where the parent hasn't the room.</summary>
    public bool GivesWay { get; init; }

    public void Arrange(Axis axis)
    {
        if (axis == Axis.X && width) Node.Width = Fit(axis, Node.Parent?.Width);
        if (axis == Axis.Y && height) Node.Height = Fit(axis, Node.Parent?.Height);
    }

    private float Fit(Axis axis, float? room)
    {
        var wish = Arrangement.Wish(Node, axis);
        var size = wish.Preferred;
        if (FillsParent && wish.Flexible > 0) size = Math.Max(size, room ?? 0);
        return GivesWay ? Math.Max(wish.Minimum, Math.Min(size, room ?? size)) : size;
    }
}

/// <summary>Scales its node as a whole, so that it fits its parent.</summary>
public sealed class FitScale : Component, IArranger
{
    public float Largest { get; init; } = 1;

    public void Arrange(Axis axis)
    {
        if (axis == Axis.Y && Node.Parent is { } parent) Node.Scale = new(Math.Min(Largest, Math.Min(parent.Width / Node.Width, parent.Height / Node.Height)));
    }
}

/// <summary>Makes its node as large as its parent allows at one shape, in the middle of the parent.</summary>
public sealed class FitAspect : Component, IArranger
{
    private float aspect = 1;
    private bool cover;

    /// <summary>Width divided by height.</summary>
    public float Aspect
    {
        get => aspect;
        set => Change(ref aspect, value > 0 ? value : throw new ArgumentOutOfRangeException(nameof(value), value, "An aspect is above 0."));
    }

    /// <summary>Whether the parent is covered, with the rest beyond its edges, instead of holding the whole node.</summary>
    public bool Cover
    {
        get => cover;
        set => Change(ref cover, value);
    }

    public void Arrange(Axis axis)
    {
        if (Node.Parent is not { } parent) return;
        var room = parent.Size;
        var byWidth = room.X / aspect <= room.Y != cover;
        var size = axis == Axis.X ? byWidth ? room.X : room.Y * aspect : byWidth ? room.X / aspect : room.Y;
        Arrangement.Put(Node, axis, ((axis == Axis.X ? room.X : room.Y) - size) / 2, size);
    }
}
