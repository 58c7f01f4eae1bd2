/*
 * Turns presses, drags and arrow keys into a number between two bounds, and draws it as a knob on
 * a line. Pointer and keys both end in Choose, which sets Value and raises Changed if the number
 * has become another. Every value passes through Snap, so it keeps to the steps and bounds.
 * SliderFace reads share, usability and state from the slider whenever it draws.
 */
using SkiaSharp;

namespace Quarl.Host;

/// <summary>Chooses a number by dragging a knob along a line.</summary>
public sealed class Slider : Control
{
    internal const float KnobRadius = Theme.ControlHeight / 4;

    /// <summary>Into how many steps the keys divide a line without steps of its own.</summary>
    private const int StepsByKeys = 50;

    private float value;
    private float minimum;
    private float maximum = 1;
    private float step;

    public Slider()
    {
        DragsAtOnce = true;
        Pressed += press =>
        {
            if (!Ignores(press.Press)) Follow(press);
        };
        DragMoved += Follow;
    }

    /// <summary>The user has moved the knob. Setting <see cref="Value"/> from code tells nobody.</summary>
    public event Action<float>? Changed;

    public float Value
    {
        get => value;
        set => Change(ref this.value, Snap(value));
    }

    public float Minimum
    {
        get => minimum;
        set
        {
            // Assigning the value to itself snaps it to the new bounds, without raising Changed.
            if (Change(ref minimum, value)) Value = this.value;
        }
    }

    public float Maximum
    {
        get => maximum;
        set
        {
            if (Change(ref maximum, value)) Value = this.value;
        }
    }

    /// <summary>Distance between the values that can be chosen; 0 for all.</summary>
    public float Step
    {
        get => step;
        set
        {
            if (Change(ref step, value)) Value = this.value;
        }
    }

    /// <summary>
    /// An empty or reversed range gives 0, which avoids a division by zero.
    /// </summary>
    internal float Share => maximum > minimum ? (value - minimum) / (maximum - minimum) : 0;

    protected override void Use()
    {
    }

    protected override bool Takes(KeyEvent key)
    {
        var direction = key.Key switch { Key.Left => -1, Key.Right => 1, _ => 0 };
        if (direction == 0) return false;
        // Without steps, a range from 0 to 1 moves by 0.02 a key. At either end the key still
        // counts as taken.
        Choose(value + direction * (step > 0 ? step : (maximum - minimum) / StepsByKeys));
        return true;
    }

    private void Follow(PointerEvent pointer)
    {
        if (!Usable) return;
        // Local positions count from the pivot; this makes it the distance from the left edge.
        var x = Node.FromWorld(pointer.Position).X + Node.Pivot.X * Node.Width;
        // The knob's middle travels between one radius from either edge, just as SliderFace draws
        // it. Change both together, or the knob leaves the pointer.
        Choose(minimum + Math.Clamp((x - KnobRadius) / (Node.Width - 2 * KnobRadius), 0, 1) * (maximum - minimum));
    }

    private void Choose(float wanted)
    {
        var before = value;
        Value = wanted;
        // Compared after snapping, so a drag within one step tells nobody.
        if (value != before) Changed?.Invoke(value);
    }

    private float Snap(float wanted)
    {
        // Steps count from the minimum, not from 0.
        if (step > 0) wanted = minimum + MathF.Round((wanted - minimum) / step) * step;
        // Clamped after rounding: from 0 to 1 by 0.6, a wanted 1 becomes 1.2, then 1. The inner
        // Max keeps Clamp from throwing while the minimum exceeds the maximum.
        return Math.Clamp(wanted, minimum, Math.Max(minimum, maximum));
    }
}

/// <summary>The picture of a slider.</summary>
internal sealed class SliderFace : Graphic
{
    private readonly SKPaint paint = new() { IsAntialias = true };

    public required Slider Slider { get; init; }

    protected internal override void Draw(SKCanvas canvas, SKSize size, float opacity)
    {
        const float knob = Slider.KnobRadius;
        var (middle, at) = (size.Height / 2, knob + Slider.Share * (size.Width - 2 * knob));
        var accent = Slider.Usable ? Theme.Accent : Theme.Border;
        Line(canvas, knob, size.Width - knob, middle, Theme.Border, opacity);
        Line(canvas, knob, at, middle, accent, opacity);
        if (Slider.State is ControlState.Hovered or ControlState.Pressed)
        {
            paint.ColorF = accent.WithAlpha(0.15f * opacity);
            canvas.DrawCircle(at, middle, knob + (Slider.State == ControlState.Pressed ? 20 : 12), paint);
        }
        paint.ColorF = accent.WithAlpha(opacity);
        canvas.DrawCircle(at, middle, knob, paint);
        paint.ColorF = Theme.Surface.WithAlpha(opacity);
        canvas.DrawCircle(at, middle, knob - 8, paint);
    }

    private void Line(SKCanvas canvas, float from, float to, float middle, Color color, float opacity)
    {
        paint.ColorF = color.WithAlpha(opacity);
        canvas.DrawRoundRect(from, middle - 6, to - from, 12, 6, 6, paint);
    }
}
