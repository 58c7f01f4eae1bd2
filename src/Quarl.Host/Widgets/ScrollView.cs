using System.Numerics;
using SkiaSharp;

namespace Quarl.Host;

/// <summary>Shows a part of something taller than itself, moved by dragging, flicking or the wheel.</summary>
public sealed class ScrollView : Touchable, ISized
{
    internal const float WheelStep = 160;
    private const float LeastHeight = 2 * Theme.ControlHeight;

    /// <summary>How fast the content glides: so many times the way that is left, each second.</summary>
    private const float Friction = 5;

    /// <summary>What glides to the end aims so far beyond it. Else it would only creep at last, while the last lines are still faded.</summary>
    private const float Landing = 24;

    /// <summary>A finger that has rested for longer doesn't flick.</summary>
    private const double LongestRest = 0.05;

    /// <summary>In inches: about two millimetres. What has so little of its way left hardly moves, and can be aimed at.</summary>
    private const float NearlyThere = 0.08f;

    private readonly Reader reader;
    private float offset;
    private bool isHeld;

    /// <summary>How far the content still glides by itself.</summary>
    private float way;

    /// <summary>Whether it does so since it was flicked, and not since somebody was led on.</summary>
    private bool isFlicked;

    /// <summary>Room above the content, and below it.</summary>
    private float above;
    private float below;

    public ScrollView()
    {
        reader = new(this);
        // How fast the finger is that drags the content, and when it has moved last.
        var (speed, movedAt) = (0f, 0.0);
        DragBegan += drag => (speed, movedAt) = (0, drag.Time);
        DragMoved += drag =>
        {
            var seconds = (float)(drag.Time - movedAt);
            if (seconds > 0) speed = float.Lerp(speed, drag.Movement.Y / seconds, 0.5f);
            movedAt = drag.Time;
            Stop();
            Offset += drag.Movement.Y;
        };
        DragEnded += drag => (way, isFlicked) = (drag.Time - movedAt < LongestRest ? speed / Friction : 0, true);
        Pressed += _ => Stop();
        Scrolled += wheel => Offset -= wheel.Movement.Y * WheelStep;
    }

    /// <summary>What is moved: a node below this one.</summary>
    public required Node Content { get; init; }

    /// <summary>Says plainly that something follows below, as long as that is so.</summary>
    public required Node More { get; init; }

    /// <summary>How far the content's upper edge lies above the view's.</summary>
    public float Offset
    {
        get => offset;
        set
        {
            if (!Change(ref offset, Math.Clamp(value, -above, Range))) return;
            Place();
            reader.Look();
        }
    }

    /// <summary>The largest offset.</summary>
    public float Range => Math.Max(0, Content.Height + below - Node.Height);

    /// <summary>Whether there is more below what is in sight.</summary>
    internal bool GoesOn => EndInSight < Content.Height;

    /// <summary>How far down one can read now.</summary>
    internal float EndInSight => EndOfSight(offset);

    /// <summary>Where nothing can be scrolled, a press may slip by half a centimetre: hands tremble.</summary>
    internal override float Slip => Scrolls ? base.Slip : 0.2f;

    internal override bool Scrolls => Range + above >= 1;

    /// <summary>Under a finger it stands still, so that this finds what it presses, and drags it no further than it moves itself.</summary>
    private bool IsUnderFinger => Engine.Pointers.Hold(Content);

    /// <summary>Where the view comes to rest.</summary>
    private float Goal => way == 0 ? offset : Math.Clamp(offset + way, -above, Range);

    /// <summary>Shows something new, of which nobody has seen anything, from its beginning.</summary>
    public void Begin()
    {
        Stop();
        Offset = 0;
        reader.Forget();
    }

    /// <summary>Whether all of a node within the content has been in sight, be it at different times.</summary>
    public bool HasShown(Node node) => reader.HasSeen(node);

    /// <summary>
    /// Glides on to what nobody has seen yet, and hands the keyboard to the first question that comes into sight. False if there is nothing
    /// left.
    /// </summary>
    public bool ShowUnseen()
    {
        if (reader.FindNext() is not { } top) return false;
        var question = Content.GetAll<FormQuestion>().FirstOrDefault(question => !HasShown(question.Node));
        Glide(Math.Max(top - ScrollFade.Depth / 2 - offset, Node.Height / 2));
        // Whoever leads on by the keys of the button itself stays there.
        if (Engine.Input.Focus is not (null or TextField)) return true;
        Engine.Input.Focus = question is not null && EndOf(question.Node) <= EndOfSight(Goal) ? question : null;
        return true;
    }

    /// <summary>Glides on by half of what is in sight, so that nobody loses their place.</summary>
    internal void ShowMore() => Glide(Node.Height / 2);

    /// <summary>
    /// Stops the content below a pointer that still moves since it was flicked, and returns it if the press does nothing else. What is typed
    /// next belongs into the field that was touched last, so a field takes the press all the same.
    /// </summary>
    internal static Node? Catch(Node? over)
    {
        for (var view = over?.GetAbove<ScrollView>(); view is not null; view = view.Node.Parent?.GetAbove<ScrollView>())
        {
            var isMoving = view.isFlicked && !view.IsUnderFinger
                && MathF.Abs(view.Goal - view.offset) >= NearlyThere * view.Engine.Screen.DotsPerInch;
            if (!isMoving || over != view.Node && !over!.IsWithin(view.Content)) continue;
            view.Stop();
            return over.GetAbove<Touchable>() is TextField ? null : view.Content;
        }
        return null;
    }

    /// <summary>Leaves the content where it is, for whoever moves it by hand.</summary>
    internal void Stop() => way = 0;

    /// <summary>The same for whoever has flicked it, and does something else before it rests.</summary>
    internal void StopFlick()
    {
        if (isFlicked) Stop();
    }

    /// <summary>
    /// Two corners of what can be seen of a node, in a view or not. If it is scrolled away, the upper one doesn't lie above the lower one.
    /// </summary>
    internal static (Vector2 Low, Vector2 High) FindInSight(Node node)
    {
        var corners = node.WorldCorners();
        var (low, high) = (corners[0], corners[2]);
        if (node.GetAbove<ScrollView>() is not { } view) return (low, high);
        var edges = view.Node.WorldCorners();
        return (low with { Y = Math.Max(low.Y, edges[0].Y) }, high with { Y = Math.Min(high.Y, edges[2].Y) });
    }

    /// <summary>Moves as little as it takes to show a node within the content.</summary>
    public void Show(Node node)
    {
        Node.Engine?.Arrange();
        Place();
        var corners = node.WorldCorners();
        Show(corners[0].Y, corners[2].Y);
    }

    /// <summary>
    /// Shows what somebody comes to next. Of what doesn't fit, the beginning comes first, and whoever is in the middle of it reads on.
    /// </summary>
    internal void LeadTo(Node node)
    {
        Node.Engine?.Arrange();
        Place();
        var (corners, view) = (node.WorldCorners(), Node.WorldCorners());
        var (bottom, top, room, glide) = (corners[0].Y, corners[2].Y, view[2].Y - view[0].Y, Goal - offset);
        if (top - bottom > room && top + glide > view[2].Y && bottom + glide < view[2].Y - ScrollFade.Depth) return;
        Show(Math.Max(bottom, top - room + 2 * ScrollFade.Depth), top);
    }

    /// <summary>Moves as little as it takes to show what lies between two heights on the virtual screen.</summary>
    internal void Show(float bottom, float top)
    {
        if (isHeld) return;
        var view = Node.WorldCorners();
        // What glides into sight needs no help.
        var goal = Goal;
        // Not quite to the edge, where the content fades away.
        var (above, below) = (top + goal - offset + ScrollFade.Depth - view[2].Y, view[0].Y + ScrollFade.Depth - bottom - goal + offset);
        if (above > 0) Offset -= above;
        else if (below > 0) Offset += Math.Min(below, Range - goal);
    }

    /// <summary>Hands the keyboard to a control without leading there, for whoever reads on before that.</summary>
    internal void Focus(Control control)
    {
        isHeld = true;
        try
        {
            Engine.Input.Focus = control;
        }
        finally
        {
            isHeld = false;
        }
    }

    /// <summary>
    /// Scrolls so that a node stays where it is while the content changes. Around a short content there is room for that until somebody
    /// scrolls back.
    /// </summary>
    public void Keep(Node node, Action change)
    {
        var place = node.WorldPosition.Y;
        change();
        if (!node.Exists) return;
        Node.Engine?.Arrange();
        Place();
        var wanted = offset + place - node.WorldPosition.Y;
        // Room for a warning is fine. More of it, where a long field has become short, would look like a page that lacks its beginning.
        if (wanted < -LeastHeight) wanted = 0;
        above = Math.Max(above, -wanted);
        below = Math.Max(below, wanted - (Content.Height - Node.Height));
        Offset = wanted;
    }

    /// <summary>Keeps what somebody is about to use where it is while the content changes: what has the focus, or else what the pointer is at.</summary>
    public void Keep(Action change)
    {
        if (FindInUse() is { } used) Keep(used, change);
        else change();
    }

    /// <summary>How far the lower edge of a node lies below the content's upper edge.</summary>
    internal float EndOf(Node node) => Content.LocalCorners()[2].Y - Content.FromWorld(node.WorldCorners()[0]).Y;

    /// <summary>In a column the view is as high as its content, and gives way where there is too little room.</summary>
    public AxisSize? Wish(Axis axis) =>
        axis == Axis.X ? null : new(Math.Min(LeastHeight, ContentHeight), ContentHeight);

    protected override void OnLateFrame()
    {
        if (way != 0 && !IsUnderFinger)
        {
            // Equally far, however long the frames are.
            var step = way * (1 - MathF.Exp(-Friction * (float)Time.UnscaledDelta));
            Offset += step;
            way = MathF.Abs(way - step) > 0.5f && offset > 0 && offset < Range ? way - step : 0;
        }
        above = Math.Clamp(-offset, 0, above);
        below = Math.Clamp(offset + Node.Height - Content.Height, 0, below);
        // The content may have become shorter.
        if (offset > Range) Offset = Range;
        // Whoever has pressed it and glides to the end can press what lies there at once.
        More.Active = EndOfSight(Goal) < Content.Height;
        Place();
    }

    private void Glide(float distance) => (way, isFlicked) = (Math.Min(distance, Range - offset + Landing), false);

    /// <summary>How far down one can read at an offset. Where the content goes on, it fades away.</summary>
    private float EndOfSight(float offset) =>
        Content.Height - offset > Node.Height + 1 ? offset + Node.Height - ScrollFade.Depth : Content.Height;

    private Node? FindInUse()
    {
        if (Engine.Input.Focus is Component { Node: var focused } && focused.IsWithin(Content)) return focused;
        if ((Engine.Pointers.Position(0) ?? Engine.Pointers.Position(-1)) is not { } pointer) return null;
        // What holds other things changes its height with them.
        return Content.Descendants().Where(node => node.Children.Length == 0).MinBy(node =>
        {
            var corners = node.WorldCorners();
            return Math.Max(0, Math.Max(corners[0].Y - pointer.Y, pointer.Y - corners[2].Y));
        });
    }

    private float ContentHeight => Arrangement.Wish(Content, Axis.Y).Preferred;

    private void Place()
    {
        Content.AnchorMin = new(0, 1);
        Content.AnchorMax = new(1, 1);
        Content.Pivot = new(0.5f, 1);
        var inset = Range > 0 ? ScrollBar.Width : 0;
        Content.SizeDelta = Content.SizeDelta with { X = -inset };
        Content.Position = new(-inset / 2, offset);
    }
}

/// <summary>Lets the content of a scroll view fade away where it goes on, so that nobody takes a part for the whole.</summary>
internal sealed class ScrollFade : Graphic
{
    public const float Depth = 96;
    private readonly SKPaint paint = new();

    public ScrollFade() => CatchesPointer = false;

    public required ScrollView View { get; init; }

    protected internal override void Draw(SKCanvas canvas, SKSize size, float opacity)
    {
        // A little beyond the edge, or a line of half pixels would show there.
        var shade = SKRect.Create(0, -2, size.Width, Depth + 2);
        paint.Shader ??= Shade();
        paint.ColorF = Color.Black.WithAlpha(opacity);
        if (View.GoesOn)
        {
            using var upright = new SKAutoCanvasRestore(canvas);
            canvas.Scale(1, -1, 0, size.Height / 2);
            canvas.DrawRect(shade, paint);
        }
        if (View.Offset <= 1) return;
        // Above there is no word on it that has to be read.
        canvas.Scale(1, 0.5f);
        canvas.DrawRect(shade, paint);
    }

    /// <summary>Takes on the colour of whatever the view lies on.</summary>
    private SKShader Shade()
    {
        var below = Theme.Background;
        for (var node = View.Node; node is not null; node = node.Parent)
        {
            if (node.Get<Box>() is not { Tint.A: 1 } box) continue;
            below = box.Tint;
            break;
        }
        return SKShader.CreateLinearGradient(
            default, new(0, Depth), [below.ToBytes(), below.ToBytes(), below.WithAlpha(0).ToBytes()], [0, 0.5f, 1], SKShaderTileMode.Clamp);
    }
}
