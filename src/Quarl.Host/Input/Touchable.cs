namespace Quarl.Host;

/// <summary>
/// Tells what pointers do to its node. An event goes to the foremost object under the pointer and from there upwards to
/// the first node that listens to that kind of event.
/// </summary>
public class Touchable : Component
{
    /// <summary>A pointer came over the node or anything below it.</summary>
    public event Action<PointerEvent>? Entered;

    public event Action<PointerEvent>? Exited;

    public event Action<PointerEvent>? Pressed;

    /// <summary>The pointer that pressed the node has let go, wherever it is now.</summary>
    public event Action<PointerEvent>? Released;

    /// <summary>Pressed and released on the same node.</summary>
    public event Action<PointerEvent>? Clicked;

    public event Action<PointerEvent>? DragBegan;

    public event Action<PointerEvent>? DragMoved;

    public event Action<PointerEvent>? DragEnded;

    /// <summary>Another object was dragged here and let go.</summary>
    public event Action<PointerEvent>? Dropped;

    public event Action<PointerEvent>? Scrolled;

    /// <summary>Whether a drag begins with the first movement, as for drawing, instead of once the pointer has slipped a little.</summary>
    public bool DragsAtOnce { get; set; }

    /// <summary>Whether something that is dropped here falls through to what lies behind. The dragged object always lets it.</summary>
    public bool LetsDropsThrough { get; set; }

    /// <summary>How far a press may slip before it becomes a drag, in inches: about two millimetres.</summary>
    internal virtual float Slip => DragsAtOnce ? 0 : 0.08f;

    /// <summary>Whether the pointer's doings concern this component at all.</summary>
    protected virtual bool Listens(int pointer) => Running;

    /// <summary>Whether the wheel would move anything here. Otherwise it moves what lies behind.</summary>
    internal virtual bool Scrolls => true;

    internal bool Hears(PointerAct act, int pointer) =>
        Listens(pointer) && Handler(act) is not null && (act != PointerAct.Scrolled || Scrolls);

    internal void Tell(PointerAct act, PointerEvent happening)
    {
        if (!Listens(happening.Pointer)) return;
        try
        {
            Handler(act)?.Invoke(happening);
        }
        catch (Exception exception)
        {
            Log.Error($"What {this} does when {act} failed and was broken off.", exception);
        }
    }

    private Action<PointerEvent>? Handler(PointerAct act) => act switch
    {
        PointerAct.Entered => Entered,
        PointerAct.Exited => Exited,
        PointerAct.Pressed => Pressed,
        PointerAct.Released => Released,
        PointerAct.Clicked => Clicked,
        PointerAct.DragBegan => DragBegan,
        PointerAct.DragMoved => DragMoved,
        PointerAct.DragEnded => DragEnded,
        PointerAct.Dropped => Dropped,
        PointerAct.Scrolled => Scrolled,
        _ => throw new ArgumentOutOfRangeException(nameof(act), act, null),
    };
}

internal enum PointerAct { Entered, Exited, Pressed, Released, Clicked, DragBegan, DragMoved, DragEnded, Dropped, Scrolled }
