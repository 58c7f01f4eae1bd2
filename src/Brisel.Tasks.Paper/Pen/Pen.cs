using System.Numerics;
using Quarl.Host;
using Quarl.Mathematics;

namespace Brisel.Tasks.Paper;

internal enum PenAct { Down, Drag, Up }

/// <summary>
/// Draws on the canvas of its node wherever a finger, a pen or the mouse goes. Demonstrations and replays move it themselves. The
/// line goes through every point that the system reports; what is logged is one sample for each frame.
/// </summary>
internal sealed class Pen : Component
{
    private const int MainMouseButton = -1;

    private readonly List<Line> lines = [];
    private Line? line;
    private int? pointer;
    private float pressure;
    private bool badPressureReported;
    private Pixel at;
    private Pixel sampled;

    public required DrawingCanvas Canvas { get; init; }

    public Color Color { get; set; } = Color.Black;

    /// <summary>In pixels of the canvas.</summary>
    public int Radius { get; set; } = 1;

    /// <summary>Whether participants can draw. When they no longer can, the pen leaves the sheet.</summary>
    public bool Allowed
    {
        get;
        set
        {
            field = value;
            if (!value) Lift();
        }
    }

    /// <summary>Lays a canvas on a sheet, with a pen for it.</summary>
    public static Pen AddTo(Node sheet)
    {
        var node = sheet.Add("Canvas").Fill();
        return node.Add(new Pen { Canvas = node.Add<DrawingCanvas>() });
    }

    /// <summary>Whether the pen touches the sheet.</summary>
    public bool IsDown => line is not null;

    /// <summary>Where a stroke begins that wants to begin at this place: there, or on the line that it goes on with; null refuses it.</summary>
    public Func<Pixel, Pixel?> Begins { get; set; } = place => place;

    /// <summary>The pen has come to the next pixel of its way.</summary>
    public event Action<Pixel>? Passed;

    /// <summary>The pen has been lifted.</summary>
    public event Action<Pixel>? Lifted;

    /// <summary>What is worth logging, with the pressure from 0 to 1. A mouse has none.</summary>
    public event Action<PenAct, Pixel, float>? Sampled;

    public bool PutDown(Vector2 place)
    {
        var pixel = Pixel.At(place);
        if (Begins(pixel) is not { } start) return false;
        at = start;
        BeginLine(start == pixel ? place : start.ToVector());
        if (start != pixel) Move(place);
        if (!IsDown) return true;
        sampled = pixel;
        Sampled?.Invoke(PenAct.Down, pixel, pressure);
        Pass(pixel);
        return true;
    }

    public void Move(Vector2 place)
    {
        var (from, to) = (at, Pixel.At(place));
        BezierCurves.PlotLine(from.X, from.Y, to.X, to.Y, (x, y) =>
        {
            // Whoever hears of a pixel may take the pen away.
            if (IsDown && at != new Pixel(x, y)) Pass(at = new(x, y));
        });
        line?.Add(place);
        Canvas.Repaint();
    }

    public void Lift()
    {
        if (!IsDown) return;
        Sample();
        TakeAway();
        Lifted?.Invoke(at);
        Sampled?.Invoke(PenAct.Up, at, pressure);
    }

    /// <summary>Ends the stroke without a word.</summary>
    public void TakeAway() => (line, pointer) = (null, null);

    /// <summary>The lines that were drawn since they were last taken. One that is being drawn goes on as another.</summary>
    public IReadOnlyList<Line> TakeLines()
    {
        Line[] taken = [.. lines];
        lines.Clear();
        if (!IsDown) return taken;
        line!.Add(at.ToVector());
        BeginLine(at.ToVector());
        return taken;
    }

    protected override void OnCreated()
    {
        var touch = Node.Add(new Touchable { DragsAtOnce = true });
        touch.Pressed += press =>
        {
            if (!Allowed || IsDown || press.Pointer < MainMouseButton) return;
            pointer = press.Pointer;
            Follow(press, place =>
            {
                if (!PutDown(place)) pointer = null;
            });
        };
        touch.DragMoved += move => Follow(move, Move);
        touch.Released += release =>
        {
            if (release.Pointer != pointer) return;
            Follow(release, Move);
            Lift();
        };
    }

    protected override void OnFrame()
    {
        if (IsDown) Sample();
    }

    private void Follow(PointerEvent happening, Action<Vector2> to)
    {
        if (happening.Pointer != pointer) return;
        pressure = happening.Pointer < 0 ? 0 : Check(happening.Pressure);
        var place = Node.FromWorld(happening.Position) / Node.Size + Node.Pivot;
        to(place * new Vector2(Canvas.Width, Canvas.Height));
    }

    private float Check(float told)
    {
        if (float.IsFinite(told)) return told;
        if (!badPressureReported) Log.Error($"The pen got an invalid pressure: {told}");
        badPressureReported = true;
        return 0;
    }

    /// <summary>A hand that rests trembles, which is no movement.</summary>
    private void Sample()
    {
        if ((at.ToVector() - sampled.ToVector()).LengthSquared() < Radius) return;
        sampled = at;
        Sampled?.Invoke(PenAct.Drag, at, pressure);
    }

    private void Pass(Pixel pixel)
    {
        if (pixel.X >= 0 && pixel.Y >= 0 && pixel.X < Canvas.Width && pixel.Y < Canvas.Height) Passed?.Invoke(pixel);
    }

    private void BeginLine(Vector2 place) => lines.Add(line = Canvas.Draw(place, Color, Radius));
}
