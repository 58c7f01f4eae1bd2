using System.Numerics;
using Quarl.Host;
using SkiaSharp;

namespace Halvard.Tovra.RaradovoDedaz;

/// <summary>Shows a figure, and takes what a finger or the mouse traces. A finger touches; the mouse only moves.</summary>
internal sealed class TracingBoard : Graphic
{
    private const int Mouse = -1;
    private const float LineWidth = 26;

    private static readonly Color Line = Color.Rgb(0x8FA3C8);

    private readonly SKPaint paint = new()
    {
        IsAntialias = true, IsStroke = true, StrokeWidth = LineWidth, StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round,
    };

    private readonly List<TracePoint> points = [];
    private VectorImage marker = null!;
    private Tracing? tracing;
    private int? finger;
    private Vector2? mouse;
    private double startTime;
    private double lastProgress;

    /// <summary>Whether whoever traces uses a finger.</summary>
    public required bool ByTouch { get; init; }

    /// <summary>Takes the finger, which may slip out of the figure's square.</summary>
    public required Node Area { get; init; }

    public Tracing? Tracing => tracing;

    /// <summary>All that was traced of this figure. The move that completes it is none of it.</summary>
    public IReadOnlyList<TracePoint> Points => points;

    /// <summary>For how many seconds nobody has got on with the figure.</summary>
    public double Rest => tracing is null ? 0 : Time.Played - lastProgress;

    public void Begin(Figure figure)
    {
        points.Clear();
        (tracing, finger) = (new(figure, ByTouch), null);
        startTime = lastProgress = Time.Played;
        mouse = Engine.Pointers.Position(Mouse);
        ShowMarker();
        Invalidate();
    }

    public void Clear()
    {
        tracing = null;
        marker.Node.Active = false;
        Invalidate();
    }

    /// <summary>Takes a place in the figure's square.</summary>
    public void Trace(Vector2 place)
    {
        if (tracing is not { IsComplete: false }) return;
        // The next line of a figure begins elsewhere, so it needs a touch of its own.
        var traced = tracing.Distance;
        if (tracing.Extend(place)) finger = null;
        if (tracing.Distance > traced) lastProgress = Time.Played;
        ShowMarker();
        if (!tracing.IsComplete) points.Add(new((int)((Time.Played - startTime) * 1000), tracing.Distance, place, tracing.Marker));
    }

    protected override void OnCreated()
    {
        marker = Node.Image(Pictures.Marker, "Marker");
        marker.Node.Size = new(110);
        marker.CatchesPointer = false;
        marker.Node.Active = false;
        var touch = Area.Add(new Touchable { DragsAtOnce = true });
        touch.Pressed += press =>
        {
            if (press.Pointer >= 0) finger ??= press.Pointer;
        };
        touch.Released += release =>
        {
            if (release.Pointer == finger) finger = null;
        };
        touch.DragMoved += move =>
        {
            if (move.Pointer == finger && !Engine.Clock.Stopped) Trace(ToFigure(move.Position));
        };
    }

    protected override void OnFrame()
    {
        if (Engine.Clock.Stopped || Engine.Pointers.Position(Mouse) is not { } place || place == mouse) return;
        mouse = place;
        Trace(ToFigure(place));
    }

    protected override void Draw(SKCanvas canvas, SKSize size, float opacity)
    {
        if (tracing is null) return;
        paint.ColorF = Line.Faded(opacity);
        foreach (var corners in tracing.Figure.Paths)
        {
            using var path = Polyline.Through(
                corners.Select(corner => new SKPoint((0.5f + corner.X) * size.Width, (0.5f - corner.Y) * size.Height)));
            canvas.DrawPath(path, paint);
        }
    }

    private Vector2 ToFigure(Vector2 place) => Node.FromWorld(place) / Node.Size;

    private void ShowMarker()
    {
        marker.Node.Active = !tracing!.IsComplete;
        if (tracing.IsComplete) return;
        marker.Node.At(Align.Center, tracing.Marker * Node.Size, marker.Node.Size);
        marker.Node.Rotation = tracing.Direction;
    }
}
