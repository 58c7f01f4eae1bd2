using System.Numerics;
using Quarl.Host.Platform;
using SkiaSharp;

namespace Quarl.Host;

/// <summary>
/// Follows every pointer and tells the objects under it what it does. Pointers have the numbers that
/// <see cref="PointerEvent.Pointer"/> explains.
/// </summary>
public sealed class Pointers
{
    private const int Mouse = -1;

    private readonly Engine engine;
    private readonly Dictionary<int, Track> tracks = [];

    /// <summary>The frame after which each pointer went down last.</summary>
    private readonly Dictionary<int, long> pressedAfter = [];

    private sealed class Track
    {
        public Vector2 Position;
        public Vector2 PressPosition;
        public Press Press;
        public bool Down;
        public Node? PressedOn;
        public Touchable? DragListener;
        public bool Dragging;

        /// <summary>The content that this press has stopped, while a flick still moved it. It means nothing that lies there.</summary>
        public Node? Stopped;

        /// <summary>A finger has gone down on a field, which hears of it as soon as it is clear that the finger doesn't pull at the page.</summary>
        public PointerEvent? Undecided;

        public List<Touchable> Inside = [];
    }

    internal Pointers(Engine engine) => this.engine = engine;

    /// <summary>Where a pointer is on the virtual screen; null for a finger that doesn't touch it.</summary>
    public Vector2? Position(int pointer) => tracks.TryGetValue(Math.Max(pointer, Mouse), out var track) ? track.Position : null;

    /// <summary>Whether a pointer went down since the last frame. It may have left again.</summary>
    public bool WasPressed(int pointer) => pressedAfter.TryGetValue(pointer, out var frame) && frame == engine.Clock.Frame - 1;

    /// <summary>
    /// Whether the last press holds a node, or something within it. A thumb that rests there while somebody presses elsewhere doesn't.
    /// </summary>
    internal bool Hold(Node node) => tracks.Values.Any(track =>
        track is { Down: true, PressedOn: { } pressed } && pressed.IsWithin(node) && track.Press.Time >= engine.Input.Presses.Last.Time);

    internal void Handle(in PlatformEvent happening)
    {
        // The mouse is one pointer while it moves; its buttons press as pointers of their own.
        var position = engine.Screen.FromWindow(happening.Position);
        var track = tracks.TryGetValue(happening.Pointer, out var known)
            ? known
            : tracks[happening.Pointer] = new() { Position = position };
        var movement = position - track.Position;
        track.Position = position;
        var over = engine.HitTest(happening.Position);
        if (happening.Kind == PlatformEventKind.PointerDown) track.Stopped = ScrollView.Catch(over);
        over = track.Stopped ?? over;
        // What ended while it was dragged ends the drag: nobody gets it, and letting go is no click.
        if (track is { Dragging: true, DragListener.Running: false })
        {
            (track.Dragging, track.DragListener, track.PressedOn) = (false, null, null);
        }
        var told = new PointerEvent
        {
            Pointer = happening.Pointer,
            Position = position,
            Movement = movement,
            PressPosition = track.PressPosition,
            Pressure = happening.Pressure,
            Time = Time.Real,
            Press = track.Press,
            PressedOn = track.PressedOn,
            Dragged = track.Dragging ? track.DragListener!.Node : null,
            Over = over,
        };
        switch (happening.Kind)
        {
            case PlatformEventKind.PointerDown: Press(track, told); break;
            case PlatformEventKind.PointerMove: Move(track, told); break;
            case PlatformEventKind.PointerUp: Release(track, told, happening.Position); break;
            case PlatformEventKind.PointerCancel: Cancel(track, told); break;
            case PlatformEventKind.Wheel:
                Bubble(over, PointerAct.Scrolled, told with { Movement = new(happening.Wheel.X, happening.Wheel.Y) });
                break;
            default: throw new ArgumentException($"{happening.Kind} is not a pointer's doing.");
        }
        if (happening.Pointer >= 0 && !track.Down) tracks.Remove(happening.Pointer);
    }

    private void Press(Track track, PointerEvent told)
    {
        Decide();
        pressedAfter[told.Pointer] = engine.Clock.Frame;
        track.Down = true;
        track.PressPosition = told.Position;
        track.PressedOn = told.Over;
        var presses = engine.Input.Presses;
        track.Press = presses.Begin(told.Position);
        engine.Input.Haste.Press(track.Press);
        var pressed = Listener(told.Over, PointerAct.Clicked, told.Pointer) ?? Listener(told.Over, PointerAct.Pressed, told.Pointer);
        if (pressed is null or Control { Usable: false }) presses.Miss();
        told = told with { PressPosition = told.Position, PressedOn = told.Over, Press = track.Press };
        Cross(track, told);
        if (track.Stopped is not null) presses.Scroll(track.Press);
        if (FindPulled(FindDragged(told.Over, told.Pointer), told.Pointer) is null) Reach(track, told);
        else track.Undecided = told;
    }

    private void Reach(Track track, PointerEvent press)
    {
        // The rest of a double-click takes the focus from nothing that the first click has brought.
        if (track.Stopped is null && !track.Press.IsDoubleClick) engine.Input.MoveFocus(press.Over);
        Bubble(press.Over, PointerAct.Pressed, press);
    }

    /// <summary>Something else is pressed or typed, for which the fields under resting fingers have to be ready.</summary>
    internal void Decide()
    {
        foreach (var track in tracks.Values) Decide(track);
    }

    private void Decide(Track track)
    {
        if (track.Undecided is not { } press) return;
        track.Undecided = null;
        // The field may have gone meanwhile, or a question may have covered it.
        if (Listener(press.Over, PointerAct.Pressed, press.Pointer) is TextField field && engine.Input.Reaches(field.Node)) Reach(track, press);
    }

    private void Move(Track track, PointerEvent told)
    {
        Cross(track, told);
        if (!track.Down) return;
        if (!track.Dragging)
        {
            var slip = told.Position - track.PressPosition;
            track.DragListener ??= FindDragged(track.PressedOn, told.Pointer);
            var page = FindPulled(track.DragListener, told.Pointer);
            if (track.DragListener is null || slip.Length() <= (page ?? track.DragListener).Slip * engine.Screen.DotsPerInch) return;
            if (page is not null && MathF.Abs(slip.Y) > MathF.Abs(slip.X)) (track.DragListener, track.Undecided) = (page, null);
            Decide(track);
            track.Dragging = true;
            if (track.DragListener is ScrollView) engine.Input.Presses.Scroll(track.Press);
            // The slip belongs to the drag, or what is dragged would stay behind the finger.
            told = told with { Dragged = track.DragListener.Node, Movement = slip };
            track.DragListener.Tell(PointerAct.DragBegan, told);
        }
        track.DragListener!.Tell(PointerAct.DragMoved, told);
    }

    private void Release(Track track, PointerEvent told, SKPoint place)
    {
        if (!track.Down) return;
        Decide(track);
        Bubble(track.PressedOn, PointerAct.Released, told);
        if (track.Dragging)
        {
            var below = engine.HitTest(
                place, node => node.IsWithin(told.Dragged!) || node.GetAbove<Touchable>() is { LetsDropsThrough: true });
            Bubble(below, PointerAct.Dropped, told with { Over = below });
            track.DragListener!.Tell(PointerAct.DragEnded, told with { Over = below });
        }
        else if (track.Stopped is null && Listener(told.Over, PointerAct.Clicked, told.Pointer) is { } clicked
            && clicked == Listener(track.PressedOn, PointerAct.Clicked, told.Pointer))
        {
            clicked.Tell(PointerAct.Clicked, told);
        }
        End(track, told);
    }

    private void Cancel(Track track, PointerEvent told)
    {
        if (!track.Down) return;
        told = told with { IsTakenAway = true };
        Bubble(track.PressedOn, PointerAct.Released, told);
        if (track.Dragging) track.DragListener!.Tell(PointerAct.DragEnded, told);
        End(track, told);
    }

    private static void End(Track track, PointerEvent told)
    {
        track.Down = track.Dragging = false;
        track.PressedOn = track.Stopped = null;
        track.DragListener = null;
        track.Undecided = null;
        // A finger that is lifted is nowhere, and so are the mouse's other buttons; the mouse stays where it is.
        if (told.Pointer == Mouse) return;
        foreach (var left in track.Inside) left.Tell(PointerAct.Exited, told);
        track.Inside = [];
    }

    /// <summary>Tells who is left and who is entered; an object is entered together with everything that holds it.</summary>
    private static void Cross(Track track, PointerEvent told)
    {
        var inside = new List<Touchable>();
        for (var node = told.Over; node is not null; node = node.Parent)
            if (node.Get<Touchable>() is { Running: true } touchable) inside.Add(touchable);
        var before = track.Inside;
        if (before.SequenceEqual(inside)) return;
        track.Inside = inside;
        foreach (var left in before.Except(inside)) left.Tell(PointerAct.Exited, told);
        foreach (var entered in inside.Except(before)) entered.Tell(PointerAct.Entered, told);
    }

    /// <summary>What a press drags when it slips: nothing, if it is on a button that lies on something that would follow at once.</summary>
    private static Touchable? FindDragged(Node? pressed, int pointer)
    {
        var dragged = Listener(pressed, PointerAct.DragMoved, pointer) ?? Listener(pressed, PointerAct.DragBegan, pointer);
        var isOnButton = dragged is { DragsAtOnce: true } && Listener(pressed, PointerAct.Clicked, pointer) is { } button
            && button.Node != dragged.Node && button.Node.IsWithin(dragged.Node);
        return isOnButton ? null : dragged;
    }

    /// <summary>
    /// The page that a finger scrolls when it pulls at a field, up or down. Along the line it marks text, as the mouse does everywhere, and
    /// in a text that is longer than its field it has no other way to the end.
    /// </summary>
    private static ScrollView? FindPulled(Touchable? dragged, int pointer) =>
        pointer >= 0 && dragged is TextField and not { MultiLine: true, View.Range: > 0 }
            && Listener(dragged.Node.Parent, PointerAct.DragMoved, pointer) is ScrollView { Range: > 0 } page ? page : null;

    private static void Bubble(Node? from, PointerAct act, PointerEvent told) => Listener(from, act, told.Pointer)?.Tell(act, told);

    private static Touchable? Listener(Node? from, PointerAct act, int pointer)
    {
        for (var node = from; node is not null; node = node.Parent)
        {
            foreach (var component in node.Components)
                if (component is Touchable touchable && touchable.Hears(act, pointer)) return touchable;
        }
        return null;
    }
}
