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
    private int path;
    private float way;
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

    private void Trace(Node square)
    {
        var tracing = square.Get<TracingBoard>()!.Tracing;
        if (tracing is null or { IsComplete: true })
        {
            if (figure is not null && tracing is not null) Figures.Add(figure.Name);
            Lift();
            figure = null;
            return;
        }
        if (figure != tracing.Figure) (figure, path, way) = (tracing.Figure, 0, 0);
        var corners = figure.Paths[path];
        var (segment, part) = ((int)way, way - (int)way);
        var (from, to) = (corners[segment], corners[segment + 1]);
        var direction = Vector2.Normalize(to - from);
        // Beside the line, so that the nearest point of it is where the marker is.
        var place = Vector2.Lerp(from, to, part) + new Vector2(-direction.Y, direction.X) * Beside!.Value;
        Move(square.ToWorld(place * square.Size));

        way = part + Speed / Vector2.Distance(from, to) >= 1 ? segment + 1 : way + Speed / Vector2.Distance(from, to);
        if (way < corners.Length - 1) return;
        // To the very end, and then to the beginning of the next line.
        Move(square.ToWorld((to + direction * 0.01f + new Vector2(-direction.Y, direction.X) * Beside.Value) * square.Size));
        Lift();
        (path, way) = (Math.Min(path + 1, figure.Paths.Length - 1), 0);
    }

    private void Move(Vector2 place)
    {
        if (!byTouch)
        {
            Host.PointerMove(place);
            return;
        }
        if (!touches) Host.PointerDown(place, TracingFinger);
        touches = true;
        Host.PointerMove(place, TracingFinger);
    }

    private void Lift()
    {
        if (touches) Host.PointerUp(default, TracingFinger);
        touches = false;
    }
}
