using System.Numerics;

namespace Quarl.Host;

/// <summary>What a pointer did. Places are on the virtual screen.</summary>
public sealed record PointerEvent
{
    /// <summary>-1, -2 and -3 are the mouse's left, right and middle button; touches count from 0.</summary>
    public required int Pointer { get; init; }

    public required Vector2 Position { get; init; }

    /// <summary>How far the pointer has moved since its last event.</summary>
    public Vector2 Movement { get; init; }

    public Vector2 PressPosition { get; init; }

    /// <summary>0 to 1; 1 where the device doesn't tell.</summary>
    public float Pressure { get; init; } = 1;

    /// <summary>When the system received it, on the clock of <see cref="Time.Real"/>.</summary>
    public required double Time { get; init; }

    /// <summary>Whether the press goes on with a double-click.</summary>
    public bool IsDoubleClick => Press.IsDoubleClick;

    /// <summary>The press that this belongs to.</summary>
    internal Press Press { get; init; }

    /// <summary>Whether the system took the touch away, as for a gesture of its own. Nobody has let go then.</summary>
    public bool IsTakenAway { get; init; }

    /// <summary>The object on which the press began.</summary>
    public Node? PressedOn { get; init; }

    /// <summary>The object that is being dragged, while one is.</summary>
    public Node? Dragged { get; init; }

    /// <summary>The foremost object under the pointer.</summary>
    public Node? Over { get; init; }
}
