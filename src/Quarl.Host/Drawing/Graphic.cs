using SkiaSharp;

namespace Quarl.Host;

/// <summary>A component that shows something within its node's rectangle.</summary>
public abstract class Graphic : Component
{
    private Color tint = Color.White;
    private bool catchesPointer = true;

    /// <summary>Colours whatever the graphic shows.</summary>
    public Color Tint
    {
        get => tint;
        set => Change(ref tint, value);
    }

    /// <summary>Whether the graphic keeps the pointer from what lies behind it.</summary>
    public bool CatchesPointer
    {
        get => catchesPointer;
        set => Change(ref catchesPointer, value);
    }

    /// <summary>How far the graphic may reach beyond its node, as shadows and letters do. What reaches farther may be cut off.</summary>
    protected internal virtual float Overhang => 60;

    /// <summary>Whether a <see cref="LinearLight"/> above has the graphic drawn in light.</summary>
    internal bool InLinearLight { get; set; }

    /// <summary>
    /// Draws into the node's rectangle: the origin is its upper left corner, y runs downwards, one unit is a virtual
    /// pixel. The opacity is that of the groups above; the tint is the graphic's own to apply.
    /// </summary>
    protected internal abstract void Draw(SKCanvas canvas, SKSize size, float opacity);
}
