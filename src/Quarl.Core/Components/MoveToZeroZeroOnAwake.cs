using System.Numerics;
using Quarl.Host;

namespace Quarl.Utility.Kiln;

/// <summary>Brings an object that was laid out somewhere else to its place when it is created.</summary>
public sealed class MoveToZeroZeroOnAwake : Component
{
    public bool active = true;
    public bool resetRecttransform = true;
    public bool disableOnAwake;

    protected override void OnCreated()
    {
        if (!active) return;
        Node.LocalPosition = Vector2.Zero;
        if (resetRecttransform) Node.OffsetMin = Node.OffsetMax = Vector2.Zero;
        if (disableOnAwake) Node.Active = false;
    }
}
