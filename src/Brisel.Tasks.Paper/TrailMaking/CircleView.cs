using System.Numerics;
using Quarl.Host;

namespace Brisel.Tasks.Paper;

/// <summary>A circle on the sheet, with its number or letter.</summary>
internal sealed class CircleView
{
    /// <summary>Lines show through, but don't hide the text.</summary>
    public static readonly Color Face = Color.White.WithAlpha(0.7f);

    private const float Edge = 5;

    private readonly Box ring;

    /// <param name="radius">As a share of the sheet.</param>
    public CircleView(Node sheet, Vector2 position, Vector2 radius, string text)
    {
        Node = sheet.Add("Circle").Anchor(position - radius, position + radius, default, default);
        ring = Node.Add(new Box { Tint = Face, EdgeWidth = Edge, Corner = float.MaxValue, CatchesPointer = false });
        Node.Add("Text").Fill(2 * Edge).Add(new Label
        {
            Text = text, Plain = true, Weight = Fonts.SemiBold, Size = Theme.TextSize, SmallestSize = 10, Wrap = false, Alignment = Align.Center,
            Tint = Color.Black,
        });
        Color = Color.Black;
    }

    public Node Node { get; }

    /// <summary>Of the ring alone: the text must be read in every state of the circle.</summary>
    public Color Color
    {
        get => ring.Edge;
        set => ring.Edge = value;
    }
}
