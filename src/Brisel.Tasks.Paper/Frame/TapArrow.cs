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
    private readonly Node tag;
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
        tag = arrow.Add("Tag");
        tag.Add(new Box { Tint = Theme.Accent, Corner = Theme.SmallGap, CatchesPointer = false });
        label = tag.Text("", Theme.TextSize, bold: true, Align.Center);
        label.Wrap = false;
        label.Tint = Theme.OnAccent;
        label.Node.Name = "Word";
        label.Node.Fill();
        arrow.Add<Bouncer>();
        holder.Add<LeaveInPlace>();
    }

    /// <summary>Points at a place on a node.</summary>
    /// <param name="place">As a share of the node, from its lower left.</param>
    /// <param name="side">Where the arrow lies, seen from the place: above, unless it says otherwise.</param>
    public void PointAt(Node node, Vector2 place, string word, float scale = 1, Vector2? side = null)
    {
        var from = side ?? Vector2.UnitY;
        Write(word, scale);
        holder.MoveTo(node);
        holder.Pivot = Align.LowerCenter;
        holder.At(place, default, new(Width, Height));
        holder.Scale = new(scale);
        holder.Rotation = float.RadiansToDegrees(MathF.Atan2(-from.X, from.Y));
        tag.At(Align.UpperCenter, new(0, Vector2.Dot(Vector2.Abs(from), tag.Size) / 2), tag.Size);
        tag.Rotation = -holder.Rotation;
        holder.Active = true;
    }

    /// <summary>The room that the arrow and its word take up on a side of what it points at, wherever they bounce.</summary>
    public IEnumerable<(Vector2 Middle, Vector2 Size)> GetRooms(string word, float scale, Vector2 side)
    {
        Write(word, scale);
        const float nearest = Theme.SmallGap + Width, farthest = Height - LineHeight;
        var along = Vector2.Abs(side);
        yield return (scale * farthest / 2 * side, scale * Vector2.Max(along * farthest, new(Width)));
        yield return (
            scale / 2 * (nearest + farthest + Vector2.Dot(along, tag.Size)) * side, scale * (tag.Size + (farthest - nearest) * along));
    }

    public void Hide() => holder.Active = false;

    private void Write(string word, float scale)
    {
        label.Text = word;
        label.Size = Theme.TextSize / MathF.Sqrt(scale);
        tag.Size = new(label.Wish(Axis.X)!.Value.Preferred + Theme.Gap, Math.Max(LineHeight, label.Size * 1.3f));
    }
}
