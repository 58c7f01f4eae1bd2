using System.Numerics;
using SkiaSharp;

namespace Quarl.Host;

/// <summary>What keys do that mean nothing to the focused control: they move the focus, lead on, or lead out.</summary>
internal sealed class FocusWalk(Engine engine)
{
    /// <summary>What lies straight ahead is nearer than what lies as far to the side, by this factor.</summary>
    private const float Sideways = 2;

    private FocusRing? ring;

    public void Go(Component? focused, KeyEvent key)
    {
        switch (key.Key)
        {
            case Key.Tab: Step([.. InReach()], focused, engine.Input.Shift ? -1 : 1); break;
            case Key.Left: Move(focused, new(-1, 0)); break;
            case Key.Right: Move(focused, new(1, 0)); break;
            case Key.Up: Move(focused, new(0, 1)); break;
            case Key.Down: Move(focused, new(0, -1)); break;
            case Key.Enter or Key.KeypadEnter when !key.Repeated: UseMain(); break;
            case Key.Escape when !key.Repeated: Front()?.Escaped?.Invoke(); break;
        }
    }

    /// <summary>The next control in reading order, round and round.</summary>
    private void Step(List<Control> controls, Component? focused, int step)
    {
        if (controls.Count == 0) return;
        var from = focused ?? engine.Input.LastUsed;
        var place = controls.FindIndex(control => control == from);
        Focus(controls[place < 0 ? (step > 0 ? 0 : ^1) : (place + step + controls.Count) % controls.Count]);
    }

    private void Move(Component? focused, Vector2 direction)
    {
        // In a task the key may be an answer that comes too early or too late. It leads nobody out.
        var near = InReach().Where(control => !control.ComesLast);
        if (focused is not Control)
        {
            Step([.. near], null, 1);
            return;
        }
        var from = Centre(focused.Node);
        var next = near.Where(control => control != focused)
            .Select(control => (Control: control, Way: Centre(control.Node) - from))
            .Select(other => (other.Control, Ahead: Vector2.Dot(other.Way, direction), Aside: Math.Abs(Cross(other.Way, direction))))
            .Where(other => other.Ahead > 1 && other.Ahead * Sideways >= other.Aside)
            .DefaultIfEmpty()
            .MinBy(other => other.Ahead + Sideways * other.Aside);
        if (next.Control is not null) Focus(next.Control);
    }

    private void UseMain()
    {
        var main = InReach().OfType<Button>().Where(button => button.IsMain).Take(2).ToArray();
        if (main.Length == 1) main[0].UseByKey();
        else engine.Input.Presses.Miss();
    }

    private void Focus(Control control)
    {
        engine.Input.Focus = control;
        engine.Input.ShowFocus();
        // As everywhere else, what is typed next takes the place of a short text: a 40 must not become 4050.
        if (control is TextField { MultiLine: false } field) field.SelectAll();
    }

    public void ShowRing()
    {
        if (ring is { Exists: true }) return;
        var node = engine.Scenes.Lasting.Root.Add("Focus");
        node.Add<Layer>().Order = int.MaxValue;
        ring = node.Add<FocusRing>();
    }

    /// <summary>The controls that can be used now, in drawing order, which is that of reading, and then those that lead away.</summary>
    private IEnumerable<Control> InReach()
    {
        var controls = Front() is { } front ? front.Node.GetAll<Control>() : engine.Scenes.GetAll<Control>();
        return controls.Where(control => control is { Running: true, Usable: true }).OrderBy(control => control.ComesLast);
    }

    /// <summary>What covers the screen, so that keys reach nothing behind it.</summary>
    public Layer? Front() => engine.Scenes.GetAll<Layer>().Where(layer => layer is { Modal: true, Running: true }).MaxBy(layer => layer.Order);

    /// <summary>The modal layer that a node belongs to; null for those of the pages.</summary>
    public static Layer? LayerOf(Node node)
    {
        for (var above = node; above is not null; above = above.Parent)
            if (above.Get<Layer>() is { Modal: true } layer) return layer;
        return null;
    }

    private static Vector2 Centre(Node node)
    {
        var corners = node.WorldCorners();
        return (corners[0] + corners[2]) / 2;
    }

    private static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;
}

/// <summary>Lies around the control that has the focus, for those who work with keys.</summary>
internal sealed class FocusRing : Graphic
{
    private const float Distance = 8, LineWidth = 8;
    private readonly SKPaint paint = new() { IsAntialias = true, IsStroke = true };

    public FocusRing() => CatchesPointer = false;

    protected override void OnLateFrame()
    {
        var input = Engine.Input;
        var control = input.FocusShows && input.Focus is Control { Running: true } focused and not TextField ? focused : null;
        var (low, high) = control is null ? default : ScrollView.FindInSight(control.Node);
        var isShown = low.Y < high.Y;
        Tint = isShown ? Theme.Accent : Color.Clear;
        if (!isShown) return;
        var margin = new Vector2(Distance);
        Node.Anchor(default, default, low - margin, high + margin);
    }

    protected internal override void Draw(SKCanvas canvas, SKSize size, float opacity)
    {
        Draw(canvas, size, Color.White.WithAlpha(opacity * Tint.A), 2 * LineWidth);
        Draw(canvas, size, Tint.Faded(opacity), LineWidth);
    }

    private void Draw(SKCanvas canvas, SKSize size, Color color, float width)
    {
        paint.ColorF = color;
        paint.StrokeWidth = width;
        canvas.DrawRoundRect(0, 0, size.Width, size.Height, Theme.Corner + Distance, Theme.Corner + Distance, paint);
    }
}
