using System.Numerics;
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Paper;

/// <summary>A bouncing arrow with a word on what to do there.</summary>
internal sealed class TapArrow
{
    /// <summary>How much room it takes up above what it points at.</summary>
    public const float Height = 270;

    private const float Width = 120;
    private const float LineHeight = 54;

    private readonly Node holder = new("Arrow");
    private readonly Label label;

    public TapArrow()
    {
        // The holder hangs on what the arrow points at, and the arrow bounces within it.
        var arrow = holder.Add("Bouncing");
        arrow.Pivot = Align.LowerCenter;
        arrow.At(Align.LowerCenter, new(0, Theme.SmallGap), new(Width));
        var picture = arrow.Image(Drawings.Arrow, "Picture");
        picture.Node.Fill();
        picture.Node.Rotation = 90;
        picture.Tint = Theme.Accent;
        picture.CatchesPointer = false;
        label = arrow.Text("", Theme.TextSize, bold: true, Align.Center);
        label.Wrap = false;
        label.Tint = Theme.Accent;
        label.Node.Name = "Word";
        label.Node.At(Align.UpperCenter, new(0, LineHeight / 2), new(Width, LineHeight));
        arrow.Add<Bouncer>();
        holder.Add<LeaveInPlace>();
    }

    /// <summary>Points at a place on a node, from above or, where there is no room, from below.</summary>
    /// <param name="place">As a share of the node, from its lower left.</param>
    public void PointAt(Node node, Vector2 place, string word, float scale = 1, bool fromBelow = false)
    {
        label.Text = word;
        label.Size = Theme.TextSize / MathF.Sqrt(scale);
        holder.MoveTo(node);
        holder.Pivot = Align.LowerCenter;
        holder.At(place, default, new(Width, Height));
        holder.Scale = new(scale, fromBelow ? -scale : scale);
        label.Node.Scale = new(1, fromBelow ? -1 : 1);
        holder.Active = true;
    }

    public void Hide() => holder.Active = false;
}
