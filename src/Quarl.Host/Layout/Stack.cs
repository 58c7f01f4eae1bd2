using System.Numerics;

namespace Quarl.Host;

/// <summary>Room left free at the edges of a node.</summary>
public readonly record struct Margins(float Left, float Top, float Right, float Bottom)
{
    public static Margins All(float size) => new(size, size, size, size);

    public static Margins Sides(float horizontal, float vertical) => new(horizontal, vertical, horizontal, vertical);

    internal float Sum(Axis axis) => axis == Axis.X ? Left + Right : Top + Bottom;
}

/// <summary>Shared by the arrangements that put the children of a node in order.</summary>
public abstract class ChildArranger : Component, ISized, IArranger
{
    private Margins padding;
    private Vector2 alignment = new(0, 1);

    public Margins Padding
    {
        get => padding;
        set => Change(ref padding, value);
    }

    /// <summary>Where the children lie when there is room to spare, as a fraction; (0, 1) is the upper left.</summary>
    public Vector2 Alignment
    {
        get => alignment;
        set => Change(ref alignment, value);
    }

    public abstract AxisSize? Wish(Axis axis);

    public abstract void Arrange(Axis axis);

    /// <summary>The children that take part: active, and not marked to be left alone.</summary>
    protected Node[] Arranged() => [.. Node.Children.Where(child => child.Active && child.Get<LeaveInPlace>() is null)];

    protected float Room(Axis axis) => (axis == Axis.X ? Node.Width : Node.Height) - padding.Sum(axis);

    protected float Align(Axis axis) => axis == Axis.X ? alignment.X : alignment.Y;
}

/// <summary>Keeps a node out of its parent's arrangement.</summary>
public sealed class LeaveInPlace : Component;

/// <summary>Puts the children in a column or a row, the first at the top or the left.</summary>
public sealed class Stack : ChildArranger
{
    private Axis direction = Axis.Y;
    private float spacing;
    private bool stretch;

    public Axis Direction
    {
        get => direction;
        set => Change(ref direction, value);
    }

    public float Spacing
    {
        get => spacing;
        set => Change(ref spacing, value);
    }

    /// <summary>Whether children fill the whole breadth of the stack instead of taking what they prefer.</summary>
    public bool Stretch
    {
        get => stretch;
        set => Change(ref stretch, value);
    }

    public override AxisSize? Wish(Axis axis)
    {
        var wishes = Arranged().Select(child => Arrangement.Wish(child, axis)).ToArray();
        var padding = Padding.Sum(axis);
        if (wishes.Length == 0) return AxisSize.Fixed(padding);
        if (axis != direction)
        {
            var widest = wishes.Aggregate((one, other) => one.And(other));
            return widest with { Minimum = widest.Minimum + padding, Preferred = widest.Preferred + padding };
        }
        var gaps = spacing * (wishes.Length - 1) + padding;
        return new(wishes.Sum(wish => wish.Minimum) + gaps, wishes.Sum(wish => wish.Preferred) + gaps, wishes.Sum(wish => wish.Flexible));
    }

    public override void Arrange(Axis axis)
    {
        var children = Arranged();
        if (axis == direction) ArrangeAlong(axis, children);
        else ArrangeAcross(axis, children);
    }

    private void ArrangeAcross(Axis axis, Node[] children)
    {
        var room = Room(axis);
        foreach (var child in children)
        {
            var wish = Arrangement.Wish(child, axis);
            var size = stretch || wish.Flexible > 0 ? room : Math.Clamp(wish.Preferred, 0, Math.Max(room, wish.Minimum));
            Arrangement.Put(child, axis, Before(axis) + (room - size) * Align(axis), size);
        }
    }

    private void ArrangeAlong(Axis axis, Node[] children)
    {
        var wishes = Array.ConvertAll(children, child => Arrangement.Wish(child, axis));
        var room = Room(axis) - spacing * Math.Max(0, children.Length - 1);
        var preferred = wishes.Sum(wish => wish.Preferred);
        var minimum = wishes.Sum(wish => wish.Minimum);
        var flexible = wishes.Sum(wish => wish.Flexible);
        // Too little room takes from what lies between the least and the preferred size, spare room goes to the flexible.
        var squeeze = preferred > room && preferred > minimum ? Math.Clamp((room - minimum) / (preferred - minimum), 0, 1) : 1;
        var spare = Math.Max(0, room - preferred);
        var sizes = Array.ConvertAll(wishes, wish =>
            float.Lerp(wish.Minimum, wish.Preferred, squeeze) + (flexible > 0 ? spare * wish.Flexible / flexible : 0));
        var rest = room - sizes.Sum();
        var at = Before(axis) + rest * Align(axis);
        // A column counts its children from the top, its places from the bottom.
        for (var i = 0; i < children.Length; i++)
        {
            var index = axis == Axis.X ? i : children.Length - 1 - i;
            Arrangement.Put(children[index], axis, at, sizes[index]);
            at += sizes[index] + spacing;
        }
    }

    private float Before(Axis axis) => axis == Axis.X ? Padding.Left : Padding.Bottom;
}
