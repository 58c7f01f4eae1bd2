/*
 * Holds an on/off answer and paints it as a track with a knob. The control flips its value in Use
 * and then raises Changed, while the setter alone raises nothing. The face keeps no copy: it reads
 * value, usability and hover from its required Toggle at each draw.
 */
using SkiaSharp;

namespace Quarl.Host;

/// <summary>A switch between on and off.</summary>
public sealed class Toggle : FormQuestion
{
    private bool on;

    public Toggle() => Clicked += click =>
    {
        // A double-click switches once.
        if (!click.IsDoubleClick) UseBy(click.Press);
    };

    /// <summary>The user has switched it. Setting <see cref="On"/> from code tells nobody.</summary>
    public event Action<bool>? Changed;

    public Label? Label { get; set; }

    public bool On
    {
        get => on;
        set => Change(ref on, value);
    }

    internal override bool IsFilledIn => false;

    protected override void Use()
    {
        if (!Usable) return;
        // Stored before the event, so listeners that read On find the value they are handed.
        On = !on;
        Changed?.Invoke(on);
    }

    protected override void Show(ControlState state)
    {
        base.Show(state);
        if (Label is not null) Label.Tint = state == ControlState.Disabled ? Theme.Muted : Theme.Text;
    }
}

/// <summary>The picture of a toggle: a track with a knob.</summary>
internal sealed class ToggleFace : Graphic
{
    private readonly SKPaint paint = new() { IsAntialias = true };

    public required Toggle Toggle { get; init; }

    protected internal override void Draw(SKCanvas canvas, SKSize size, float opacity)
    {
        var usable = Toggle.Usable;
        var track = Toggle.On ? Theme.Accent : Theme.Outline;
        // Being disabled comes before hovering, so an unusable switch never lights up under the
        // pointer.
        if (!usable) track = track.Towards(Theme.Background, 0.6f);
        else if (Toggle.State == ControlState.Hovered) track = track.Towards(Color.White, 0.12f);
        paint.ColorF = track.Faded(opacity);
        var round = size.Height / 2;
        canvas.DrawRoundRect(0, 0, size.Width, size.Height, round, round, paint);
        paint.ColorF = Color.White.WithAlpha(opacity);
        // In a track of 100 by 60, the knob's centre is at 30 when off and 70 when on, its radius
        // 22.
        canvas.DrawCircle(Toggle.On ? size.Width - round : round, round, round - 8, paint);
    }
}
