using System.Numerics;

namespace Quarl.Host;

// Places count from the lower left, y upwards. A node's own space begins at its pivot.
public sealed partial class Node
{
    /// <summary>Lower left and upper right anchor, as fractions of the parent's rectangle.</summary>
    public Vector2 AnchorMin { get; set => Place(ref field, value); } = new(0.5f);

    /// <inheritdoc cref="AnchorMin"/>
    public Vector2 AnchorMax { get; set => Place(ref field, value); } = new(0.5f);

    /// <summary>Where the pivot lies, measured from the point that the pivot marks between the anchors.</summary>
    public Vector2 Position { get; set => Place(ref field, value); }

    /// <summary>How much larger the node is than the stretch between its anchors.</summary>
    public Vector2 SizeDelta { get; set => Place(ref field, value); } = new(100);

    /// <summary>The point about which the node turns and grows, as a fraction of its own rectangle, which stays where it is.</summary>
    public Vector2 Pivot
    {
        get;
        set
        {
            var corner = OffsetMin;
            Place(ref field, value);
            Position = corner + SizeDelta * value;
        }
    } = new(0.5f);

    /// <summary>How far the lower left corner lies from its anchor.</summary>
    public Vector2 OffsetMin
    {
        get => Position - SizeDelta * Pivot;
        set => (Position, SizeDelta) = Span(value, OffsetMax);
    }

    /// <summary>How far the upper right corner lies from its anchor.</summary>
    public Vector2 OffsetMax
    {
        get => Position + SizeDelta * (Vector2.One - Pivot);
        set => (Position, SizeDelta) = Span(OffsetMin, value);
    }

    public Vector2 Scale { get; set => Place(ref field, value); } = Vector2.One;

    /// <summary>Turn in degrees, counterclockwise.</summary>
    public float Rotation { get; set => Place(ref field, value); }

    /// <summary>Width and height. Setting them keeps the pivot in its place.</summary>
    public Vector2 Size
    {
        get => ParentSize * (AnchorMax - AnchorMin) + SizeDelta;
        set => SizeDelta = value - ParentSize * (AnchorMax - AnchorMin);
    }

    public float Width
    {
        get => Size.X;
        set => Size = Size with { X = value };
    }

    public float Height
    {
        get => Size.Y;
        set => Size = Size with { Y = value };
    }

    /// <summary>Where the pivot lies in the parent's own space, measured from the parent's pivot.</summary>
    public Vector2 LocalPosition
    {
        get => Position + AnchorReference;
        set => Position = value - AnchorReference;
    }

    /// <summary>Where the pivot lies on the virtual screen.</summary>
    public Vector2 WorldPosition
    {
        get => ToWorld(Vector2.Zero);
        set => LocalPosition = Parent is null ? value : Parent.FromWorld(value);
    }

    private Vector2 ParentSize => Parent?.Size ?? Vector2.Zero;

    private Vector2 AnchorReference
    {
        get
        {
            if (Parent is not { } parent) return Vector2.Zero;
            return parent.Size * (Vector2.Lerp(AnchorMin, AnchorMax, Pivot) - parent.Pivot);
        }
    }

    /// <summary>Stretches the node over its parent, with a margin on each side.</summary>
    public Node Fill(float margin = 0) => Fill(margin, margin, margin, margin);

    public Node Fill(float left, float bottom, float right, float top) =>
        Anchor(Vector2.Zero, Vector2.One, new(left, bottom), new(-right, -top));

    public Node Anchor(Vector2 anchorMin, Vector2 anchorMax, Vector2 offsetMin, Vector2 offsetMax)
    {
        (AnchorMin, AnchorMax) = (anchorMin, anchorMax);
        (Position, SizeDelta) = Span(offsetMin, offsetMax);
        return this;
    }

    /// <summary>Hangs the node's pivot on one point of its parent, with a fixed size.</summary>
    public Node At(Vector2 anchor, Vector2 position, Vector2 size)
    {
        (AnchorMin, AnchorMax) = (anchor, anchor);
        Size = size;
        Position = position;
        return this;
    }

    /// <summary>The rectangle's corners from the lower left, counterclockwise, in the node's own space.</summary>
    public Vector2[] LocalCorners()
    {
        var min = -Pivot * Size;
        var max = min + Size;
        return [min, new(max.X, min.Y), max, new(min.X, max.Y)];
    }

    /// <summary>The rectangle's corners on the virtual screen, in the order of <see cref="LocalCorners"/>.</summary>
    public Vector2[] WorldCorners() => Array.ConvertAll(LocalCorners(), ToWorld);

    public Vector2 ToWorld(Vector2 local) => Vector2.Transform(local, WorldMatrix);

    public Vector2 FromWorld(Vector2 world) =>
        Matrix3x2.Invert(WorldMatrix, out var inverse) ? Vector2.Transform(world, inverse) : Vector2.Zero;

    /// <summary>From the node's own space to its parent's.</summary>
    public Matrix3x2 LocalMatrix
    {
        get
        {
            var matrix = Matrix3x2.CreateScale(Scale);
            if (Rotation != 0) matrix *= Matrix3x2.CreateRotation(float.DegreesToRadians(Rotation));
            matrix.Translation = LocalPosition;
            return matrix;
        }
    }

    /// <summary>From the node's own space to the virtual screen.</summary>
    public Matrix3x2 WorldMatrix
    {
        get => Parent is null ? LocalMatrix : LocalMatrix * Parent.WorldMatrix;
        private set
        {
            if (!Matrix3x2.Invert(Parent?.WorldMatrix ?? Matrix3x2.Identity, out var above)) return;
            var local = value * above;
            var width = new Vector2(local.M11, local.M12).Length();
            if (width == 0) return;
            // A mirrored node keeps its side: its height is negative.
            Scale = new(width, local.GetDeterminant() / width);
            Rotation = float.RadiansToDegrees(MathF.Atan2(local.M12, local.M11));
            LocalPosition = local.Translation;
        }
    }

    private (Vector2 Position, Vector2 SizeDelta) Span(Vector2 offsetMin, Vector2 offsetMax) =>
        (Vector2.Lerp(offsetMin, offsetMax, Pivot), offsetMax - offsetMin);

    private void Place<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        Engine?.Invalidate();
    }
}
