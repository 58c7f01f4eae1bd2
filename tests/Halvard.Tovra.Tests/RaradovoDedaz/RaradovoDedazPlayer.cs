using System.Numerics;
using Halvard.Tovra.RaradovoDedaz;
using Quarl.Host;

namespace Halvard.Tovra.Tests;

/// <summary>Somebody who taps with one hand and traces with the other.</summary>
public sealed class RaradovoDedazPlayer(HeadlessHost host, bool byTouch) : GamePlayer(host, "RaradovoDedazTask", byTouch)
{
    private const int TracingFinger = 1;

    /// <summary>In sides of a figure's square, for each frame.</summary>
    private const float Speed = 0.02f;

    private readonly bool byTouch = byTouch;
    private Cue? answered;
    private double pressAt = double.PositiveInfinity;
    private Figure? figure;
    private Vector2 marker;
    private Vector2 hand;
    private bool touches;

    /// <summary>How far beside the line they trace; null leaves the figures alone.</summary>
    public float? Beside { get; set; } = 0;

    /// <summary>Says whether to tap for a picture, after how many frames; null doesn't.</summary>
    public Func<bool, int?> Think { get; set; } = isTarget => isTarget ? 24 : null;

    /// <summary>The names of the pictures, and whether the button was pressed.</summary>
    public List<(string Picture, bool Pressed)> Diary { get; } = [];

    public List<string> Figures { get; } = [];

    protected override void Act(Node task)
    {
        Tap(task);
        if (Beside is not null) Trace(task.Find("Board/Figure")!);
    }

    private void Tap(Node task)
    {
        var cue = task.Find("Cues")!.Get<CueRows>()!.Cue;
        if (cue is { } shown && answered is null)
        {
            var frames = Think(shown == Cue.Target);
            Diary.Add((shown.Name, frames is not null));
            pressAt = frames is { } count ? Time.Frame + count : double.PositiveInfinity;
        }
        answered = cue;
        if (Time.Frame < pressAt) return;
        pressAt = double.PositiveInfinity;
        if (byTouch) Host.Press("Tap");
        else Host.PressKey(Key.J);
    }

    /// <summary>Leads the marker on, always a little beside the line.</summary>
    private void Trace(Node square)
    {
        var tracing = square.Get<TracingBoard>()!.Tracing;
        if (tracing is null or { IsComplete: true })
        {
            if (figure is not null && tracing is not null) Figures.Add(figure.Name);
            figure = null;
            Lift();
            return;
        }
        // The next line begins elsewhere.
        if (Vector2.Distance(tracing.Marker, marker) > 2 * Speed) Lift();
        (figure, marker) = (tracing.Figure, tracing.Marker);
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(tracing.Direction));
        var beside = marker + Beside!.Value * new Vector2(-sin, cos);
        var ahead = beside + Speed * new Vector2(cos, sin);
        // A finger comes down on the line. The mouse has to get there first.
        var way = ahead - hand;
        hand = byTouch ? ahead : hand + way * Math.Min(1, 2 * Speed / way.Length());
        Move(square.ToWorld(beside * square.Size), square.ToWorld(hand * square.Size));
    }

    private void Move(Vector2 from, Vector2 to)
    {
        if (!byTouch)
        {
            Host.PointerMove(to);
            return;
        }
        if (!touches) Host.PointerDown(from, TracingFinger);
        touches = true;
        Host.PointerMove(to, TracingFinger);
    }

    private void Lift()
    {
        if (touches) Host.PointerUp(default, TracingFinger);
        touches = false;
    }
}
