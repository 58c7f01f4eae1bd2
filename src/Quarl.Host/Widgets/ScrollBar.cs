using SkiaSharp;

namespace Quarl.Host;

/// <summary>The bar beside a scroll view: it shows where the view stands, and moves it when it is dragged or pressed.</summary>
internal sealed class ScrollBar : Touchable
{
    /// <summary>Wide enough for a finger. The line that is seen is thinner.</summary>
    public const float Width = 44;
    private float grip;

    public ScrollBar()
    {
        DragsAtOnce = true;
        Pressed += Grasp;
        DragMoved += Follow;
    }

    public required ScrollView View { get; init; }

    private float Depth(PointerEvent pointer) => Node.LocalCorners()[2].Y - Node.FromWorld(pointer.Position).Y;

    private void Grasp(PointerEvent pointer)
    {
        View.Stop();
        var (top, length) = ScrollMark.Place(Node.Height, View.Offset, View.Range);
        grip = Depth(pointer) - top;
        // A press beside the bar moves its middle there.
        if (grip < 0 || grip > length) grip = length / 2;
        Follow(pointer);
    }

    private void Follow(PointerEvent pointer)
    {
        var (_, length) = ScrollMark.Place(Node.Height, View.Offset, View.Range);
        if (Node.Height > length) View.Offset = (Depth(pointer) - grip) / (Node.Height - length) * View.Range;
    }
}

/// <summary>The line that tells where a scroll view stands.</summary>
internal sealed class ScrollMark : Graphic
{
    private const float LineWidth = 16;
    private readonly SKPaint paint = new() { IsAntialias = true };

    public required ScrollView View { get; init; }

    /// <summary>Where the line begins, and how long it is.</summary>
    public static (float Top, float Length) Place(float room, float offset, float range)
    {
        var length = Math.Min(room, Math.Max(80, room * room / (range + room)));
        return (range > 0 ? Math.Max(0, offset) / range * (room - length) : 0, length);
    }

    /// <param name="area">Where the line may lie.</param>
    /// <param name="offset">How far the view has moved, of the range that it can move.</param>
    public static void Draw(SKCanvas canvas, SKPaint paint, SKRect area, float offset, float range, float opacity)
    {
        if (range <= 0) return;
        var (top, length) = Place(area.Height, offset, range);
        paint.ColorF = Theme.Muted.WithAlpha(0.6f * opacity);
        canvas.DrawRoundRect(area.Left, area.Top + top, area.Width, length, area.Width / 2, area.Width / 2, paint);
    }

    protected override void OnLateFrame() => CatchesPointer = View.Range > 0;

    protected internal override void Draw(SKCanvas canvas, SKSize size, float opacity) =>
        Draw(canvas, paint, SKRect.Create(size.Width - LineWidth, 0, LineWidth, size.Height), View.Offset, View.Range, opacity);
}
