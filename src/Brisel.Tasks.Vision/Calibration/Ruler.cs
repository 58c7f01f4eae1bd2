/*
 * Draws a line of a round number of centimetres, to be held against a real ruler. The owner sets
 * PixelsPerCentimetre, and each late frame picks the length anew, so the line follows a change of
 * scale or width.
 */
using Quarl.Host;

namespace Brisel.Tasks.Vision;

/// <summary>A line that is as long as it says, if the display is calibrated. It takes the longest length that there is room for.</summary>
internal sealed class Ruler : Component
{
    /// <summary>
    /// Must run from longest to shortest, because the first that fits is taken.
    /// </summary>
    private static readonly int[] Lengths = [10, 5, 2, 1];

    private Node line = null!;
    private Label text = null!;

    public float PixelsPerCentimetre { get; set; }

    protected override void OnCreated()
    {
        line = Node.Add("Line").At(Align.LowerLeft, default, default);
        line.Pivot = Align.LowerLeft;
        line.Add("Length").Anchor(new(0, 0.5f), new(1, 0.5f), new(0, -3), new(0, 3)).Add(new Box { Tint = Theme.Text });
        line.Add("Start").Anchor(new(0, 0), new(0, 1), default, new(4, 0)).Add(new Box { Tint = Theme.Text });
        line.Add("End").Anchor(new(1, 0), new(1, 1), new(-4, 0), default).Add(new Box { Tint = Theme.Text });
        text = Node.Add("Text").Anchor(new(0, 1), new(1, 1), new(0, -56), default).Add(new Label { Size = Theme.SmallSize });
    }

    protected override void OnLateFrame()
    {
        // At 40 pixels per centimetre and a width of 300, 10 cm would take 400, so 5 cm with 200
        // is chosen. Find gives 0 where none fits; then the shortest is drawn all the same.
        var centimetres = Array.Find(Lengths, length => length * PixelsPerCentimetre <= Node.Width);
        if (centimetres == 0) centimetres = Lengths[^1];
        line.Size = new(centimetres * PixelsPerCentimetre, 60);
        text.Text = $"{centimetres} cm. If your ruler says otherwise, change the pixels per inch.";
    }
}
