using SkiaSharp;

namespace Quarl.Host;

/// <summary>Shows a part of something taller than itself, moved by dragging, flicking or the wheel.</summary>
public sealed class ScrollView : Touchable, ISized
{
    internal const float WheelStep = 160;
    private const float LeastHeight = 2 * Theme.ControlHeight;
    private const float MarkRoom = 28;
    private float offset;
    private float speed;
    private bool gliding;

    public ScrollView()
    {
        DragMoved += drag =>
        {
            speed = Time.UnscaledDelta > 0 ? drag.Movement.Y / (float)Time.UnscaledDelta : 0;
            Offset += drag.Movement.Y;
        };
        DragEnded += _ => gliding = true;
        Pressed += _ => gliding = false;
        Scrolled += wheel => Offset -= wheel.Movement.Y * WheelStep;
    }

    /// <summary>What is moved: a node below this one.</summary>
    public required Node Content { get; init; }

    /// <summary>How far the content's upper edge lies above the view's.</summary>
    public float Offset
    {
        get => offset;
        set
        {
            if (Change(ref offset, Math.Clamp(value, 0, Range))) Place();
        }
    }

    /// <summary>The largest offset.</summary>
    public float Range => Math.Max(0, Content.Height - Node.Height);

    /// <summary>Moves as little as it takes to show a node within the content.</summary>
    public void Show(Node node)
    {
        Node.Engine?.Arrange();
        var corners = node.WorldCorners();
        var view = Node.WorldCorners();
        if (corners[2].Y > view[2].Y) Offset -= corners[2].Y - view[2].Y;
        else if (corners[0].Y < view[0].Y) Offset += view[0].Y - corners[0].Y;
    }

    /// <summary>In a column the view is as high as its content, and gives way where there is too little room.</summary>
    public AxisSize? Wish(Axis axis) =>
        axis == Axis.X ? null : new(Math.Min(LeastHeight, ContentHeight), ContentHeight);

    protected override void OnLateFrame()
    {
        if (gliding)
        {
            Offset += speed * (float)Time.UnscaledDelta;
            speed *= MathF.Exp(-5 * (float)Time.UnscaledDelta);
            gliding = MathF.Abs(speed) >= 10 && offset > 0 && offset < Range;
        }
        // The content may have become shorter.
        if (offset > Range) Offset = Range;
        Place();
    }

    private float ContentHeight => Arrangement.Wish(Content, Axis.Y).Preferred;

    private void Place()
    {
        Content.AnchorMin = new(0, 1);
        Content.AnchorMax = new(1, 1);
        Content.Pivot = new(0.5f, 1);
        // What scrolls leaves room for the mark that shows it.
        var inset = Range > 0 ? MarkRoom : 0;
        Content.SizeDelta = Content.SizeDelta with { X = -inset };
        Content.Position = new(-inset / 2, offset);
    }
}

/// <summary>The thin line that tells where a scroll view stands.</summary>
internal sealed class ScrollMark : Graphic
{
    private readonly SKPaint paint = new() { IsAntialias = true };

    public ScrollMark() => CatchesPointer = false;

    public required ScrollView View { get; init; }

    /// <param name="area">Where the line may lie.</param>
    /// <param name="offset">How far the view has moved, of the range that it can move.</param>
    public static void Draw(SKCanvas canvas, SKPaint paint, SKRect area, float offset, float range, float opacity)
    {
        if (range <= 0) return;
        var length = Math.Max(60, area.Height * area.Height / (range + area.Height));
        var top = area.Top + offset / range * (area.Height - length);
        paint.ColorF = Theme.Muted with { A = 0.5f * opacity };
        canvas.DrawRoundRect(area.Left, top, area.Width, length, area.Width / 2, area.Width / 2, paint);
    }

    protected internal override void Draw(SKCanvas canvas, SKSize size, float opacity) =>
        Draw(canvas, paint, SKRect.Create(size), View.Offset, View.Range, opacity);
}
