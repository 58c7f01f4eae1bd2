using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Quarl.Host;

/// <summary>
/// What lies on the screen, from back to front: made from the node trees whenever they have changed, drawn from for each
/// picture, and searched from its end for what the pointer touches.
/// </summary>
internal sealed class DisplayList : IDisposable
{
    /// <summary>Spreads the noise of successive frames as evenly as can be, without drawing on the chance of the tasks.</summary>
    private const double GoldenRatio = 0.6180339887498949;

    /// <param name="Graphic">What is drawn; null for what only catches the pointer.</param>
    private readonly record struct Item(Node Node, Graphic? Graphic, Surroundings Surroundings)
    {
        public Matrix3x2 ToWindow => Surroundings.ToWindow;
        public float Opacity => Surroundings.Opacity;
        public bool Touchable => Surroundings.Touchable;
        public int Clip => Surroundings.Clip;
        public bool Linear => Surroundings.Linear;
        public bool Visible => Graphic is not null && Opacity > 0;

        /// <summary>From the graphic's own coordinates to the window's.</summary>
        public SKMatrix Place => ToSkia(FromUpperLeft(Node, Node.Size) * ToWindow);

        /// <summary>All that the graphic may paint, in its own coordinates.</summary>
        public SKRect Reach
        {
            get
            {
                var (size, overhang) = (Node.Size, Graphic!.Overhang);
                return new(-overhang, -overhang, size.X + overhang, size.Y + overhang);
            }
        }

        /// <summary>The colour of a plain box that hides the whole window; null for all else.</summary>
        public Color? GetGround(SKSizeI window)
        {
            if (this is not { Graphic: Box { IsPlain: true } box, Opacity: >= 1, Clip: < 0, Place: { SkewX: 0, SkewY: 0 } place }) return null;
            // Sums of decimals may miss a window's edge by a trifle.
            var area = SKRect.Inflate(place.MapRect(SKRect.Create(Node.Size.X, Node.Size.Y)), 0.01f, 0.01f);
            return area.Contains(SKRect.Create(window)) ? box.Tint : null;
        }
    }

    private readonly record struct ClipArea(Matrix3x2 ToWindow, SKRect Area, int Outer);

    private readonly record struct Surroundings(Matrix3x2 ToWindow, float Opacity, bool Touchable, int Clip, bool Linear);

    private readonly record struct PendingLayer(int Order, Node Node, Surroundings Surroundings);

    private readonly List<Item> items = [];
    private readonly List<ClipArea> clips = [];
    private readonly List<PendingLayer> layers = [];
    private LinearSurface? linear;

    /// <summary>Another one each time that the list is made anew.</summary>
    public int Version { get; private set; }

    /// <summary>What is drawn, with its opacity.</summary>
    public IEnumerable<(Graphic Graphic, float Opacity)> Visible =>
        from item in items where item.Visible select (item.Graphic, item.Opacity);

    public void Build(IEnumerable<Node> roots, Screen screen)
    {
        Version++;
        items.Clear();
        clips.Clear();
        layers.Clear();
        foreach (var root in roots) Add(root, new(screen.ToWindowMatrix(), 1, true, -1, false), ownLayer: false);
        // A layer may hold further layers, which queue up behind it.
        while (layers.Count > 0)
        {
            var next = 0;
            for (var i = 1; i < layers.Count; i++)
                if (layers[i].Order < layers[next].Order) next = i;
            var layer = layers[next];
            layers.RemoveAt(next);
            Add(layer.Node, layer.Surroundings, ownLayer: true);
        }
    }

    /// <summary>Draws everything onto a canvas of the window's size; off-screen surfaces live in the graphics context, if any.</summary>
    public void Draw(SKCanvas canvas, SKSizeI size, GRContext? graphics)
    {
        for (int first = 0, end = 0; first < items.Count; first = end)
        {
            while (end < items.Count && items[end].Linear == items[first].Linear) end++;
            var run = CollectionsMarshal.AsSpan(items)[first..end];
            if (!run[0].Linear)
            {
                Draw(run, canvas);
                continue;
            }
            if (linear is null || linear.Size != size || linear.Graphics != graphics)
            {
                linear?.Dispose();
                linear = new(size, graphics);
            }
            var ground = run[0].GetGround(size);
            if (ground is not null) run = run[1..];
            foreach (var item in run)
                if (item.Visible) linear.Include(item.Place.MapRect(item.Reach));
            Draw(run, linear.Begin(ground));
            linear.Show(canvas, seed: (float)(Time.Frame * GoldenRatio % 1));
        }
    }

    public void Dispose()
    {
        linear?.Dispose();
        linear = null;
    }

    private void Draw(ReadOnlySpan<Item> run, SKCanvas canvas)
    {
        var clip = -1;
        canvas.Save();
        foreach (var item in run)
        {
            if (!item.Visible) continue;
            if (item.Clip != clip)
            {
                canvas.Restore();
                canvas.Save();
                clip = item.Clip;
                for (var area = clip; area >= 0; area = clips[area].Outer)
                {
                    canvas.SetMatrix(ToSkia(clips[area].ToWindow));
                    canvas.ClipRect(clips[area].Area, antialias: true);
                }
            }
            canvas.SetMatrix(item.Place);
            if (canvas.QuickReject(item.Reach)) continue;
            var (graphic, size) = (item.Graphic!, item.Node.Size);
            var saved = canvas.Save();
            try
            {
                graphic.Draw(canvas, new(size.X, size.Y), item.Opacity);
            }
            catch (Exception exception)
            {
                Log.Error($"{graphic} could not be drawn and is switched off.", exception);
                graphic.Enabled = false;
            }
            canvas.RestoreToCount(saved);
        }
        canvas.Restore();
    }

    /// <summary>The foremost node under a point of the window that catches the pointer.</summary>
    public Node? Hit(SKPoint point, Func<Node, bool>? ignore = null)
    {
        for (var i = items.Count - 1; i >= 0; i--)
        {
            var item = items[i];
            if (!item.Touchable || item.Graphic is { CatchesPointer: false } || !item.Node.Exists) continue;
            if (!Contains(item.ToWindow, Area(item.Node), point) || !InClip(item.Clip, point)) continue;
            if (ignore?.Invoke(item.Node) != true) return item.Node;
        }
        return null;
    }

    private void Add(Node node, Surroundings around, bool ownLayer)
    {
        if (!node.ActiveInTree) return;
        if (!ownLayer && node.Get<Layer>() is { Enabled: true } layer)
        {
            layers.Add(new(layer.Order, node, around));
            return;
        }
        var here = around with { ToWindow = node.LocalMatrix * around.ToWindow };
        if (node.Get<Group>() is { Enabled: true } group)
        {
            here = here with
            {
                Opacity = here.Opacity * group.Opacity,
                Touchable = here.Touchable && group.Touchable,
            };
        }
        if (node.Get<LinearLight>() is { Enabled: true }) here = here with { Linear = true };
        foreach (var component in node.Components)
        {
            if (component is Graphic { Enabled: true } graphic)
            {
                graphic.InLinearLight = here.Linear;
                items.Add(new(node, graphic, here));
            }
            else if (component is Touchable { Enabled: true } && node.Get<Graphic>() is null)
            {
                items.Add(new(node, null, here));
            }
        }
        if (node.Get<Clip>() is { Enabled: true })
        {
            clips.Add(new(here.ToWindow, Area(node), here.Clip));
            here = here with { Clip = clips.Count - 1 };
        }
        foreach (var child in node.Children) Add(child, here, ownLayer: false);
    }

    private bool InClip(int clip, SKPoint point)
    {
        for (; clip >= 0; clip = clips[clip].Outer)
            if (!Contains(clips[clip].ToWindow, clips[clip].Area, point)) return false;
        return true;
    }

    private static bool Contains(Matrix3x2 toWindow, SKRect area, SKPoint point)
    {
        if (!Matrix3x2.Invert(toWindow, out var fromWindow)) return false;
        var local = Vector2.Transform(new(point.X, point.Y), fromWindow);
        return area.Contains(local.X, local.Y);
    }

    private static SKRect Area(Node node)
    {
        var size = node.Size;
        var min = -node.Pivot * size;
        return new(min.X, min.Y, min.X + size.X, min.Y + size.Y);
    }

    /// <summary>From a graphic's own coordinates, with the origin at the upper left and y downwards, to its node's space.</summary>
    private static Matrix3x2 FromUpperLeft(Node node, Vector2 size) =>
        new(1, 0, 0, -1, -node.Pivot.X * size.X, (1 - node.Pivot.Y) * size.Y);

    private static SKMatrix ToSkia(Matrix3x2 matrix) =>
        new(matrix.M11, matrix.M21, matrix.M31, matrix.M12, matrix.M22, matrix.M32, 0, 0, 1);
}
