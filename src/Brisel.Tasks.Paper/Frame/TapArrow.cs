using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Paper;

/// <summary>A bouncing arrow with a word on what to do there. It points from above.</summary>
internal sealed class TapArrow
{
    /// <summary>How much room it takes up above what it points at.</summary>
    public const float Height = 270;

    private const float Width = 120;

    private readonly Node holder = new("Arrow");
    private readonly Label label;

    public TapArrow()
    {
        // The holder hangs on what the arrow points at, and the arrow bounces within it.
        var arrow = holder.Add("Bouncing").At(Align.LowerCenter, new(0, Theme.SmallGap), new(Width));
        arrow.Pivot = Align.LowerCenter;
        var picture = arrow.Image(Drawings.Arrow, "Picture");
        picture.Node.Fill();
        picture.Node.Rotation = 90;
        picture.Tint = Theme.Accent;
        picture.CatchesPointer = false;
        label = arrow.Text("", Theme.TextSize, bold: true, Align.LowerCenter);
        label.Wrap = false;
        label.Tint = Theme.Accent;
        label.Node.Name = "Word";
        label.Node.Pivot = Align.LowerCenter;
        label.Node.At(Align.UpperCenter, default, new(Width, Theme.TextSize * 1.2f));
        arrow.Add<Bouncer>();
        holder.Add<LeaveInPlace>();
    }

    public void PointAt(Node target, string word)
    {
        label.Text = word;
        holder.MoveTo(target);
        holder.Pivot = Align.LowerCenter;
        holder.At(Align.UpperCenter, default, new(Width, Height));
        holder.Active = true;
    }

    public void Hide() => holder.Active = false;
}
