using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>One place of a <see cref="PlacesBoard"/>: a block, or a hole that something can look out of.</summary>
public sealed class BoardPlace
{
    private static readonly Color Blue = Color.Rgb(0x2B59C3);
    private static readonly Color Green = Color.Rgb(0x35C759);

    private static readonly VectorPicture Hole = Load("Hole");
    private static readonly VectorPicture HoleFront = Load("HoleFront");
    private static readonly VectorPicture HoleCover = Load("HoleCover");

    /// <summary>What looks out of the hole ends here, above the place's lower edge.</summary>
    private const float HoleHeight = 0.11f;

    private readonly VectorImage? figure;
    private readonly Node? cover;
    private readonly Label number;
    private Tween? moving;
    private float height;

    internal BoardPlace(Node node, bool withHole)
    {
        Node = node;
        Button = node.Add(new Button { Interactable = false, TakesDoubleClickAsOne = true });
        if (withHole)
        {
            // The whole place takes taps, not only what can be seen of it.
            node.Add(new Box { Tint = Color.Clear });
            node.Image(Hole, "Hole").Node.Fill();
            var above = node.Add("Above").Anchor(new(0, HoleHeight), new(1, 1.1f), default, default);
            above.Add<Clip>();
            figure = above.Add("Figure").Add(new VectorImage());
            cover = above.Image(HoleCover, "Cover").Node.Anchor(new(0.08f, 0), new(0.92f, 0.92f), default, default);
            node.Image(HoleFront, "Front").Node.Fill();
            Height = 0;
            IsCovered = false;
        }
        else
        {
            Button.Face = node.Add(new Box { Corner = Theme.Corner });
            IsLit = false;
        }

        var badge = node.Add("Badge").Anchor(new(0.28f, withHole ? 0 : 0.28f), new(0.72f, withHole ? 0.44f : 0.72f), default, default);
        badge.Add(new Box { Tint = Theme.Surface, Edge = Theme.Text, Corner = 1000 });
        number = badge.Add("Number").Fill(4).Add(new Label { Bold = true, Alignment = Align.Center, Size = 70, SmallestSize = 10 });
        Number = "";
    }

    public Node Node { get; }

    /// <summary>Colors a block; what looks out of a hole stays as it is.</summary>
    public bool IsLit
    {
        set
        {
            var color = value ? Green : Blue;
            Button.Colors = new(color, color, color.Towards(Color.Black, 0.2f), color);
        }
    }

    /// <summary>What sits in the hole.</summary>
    public VectorPicture? Figure
    {
        get => figure?.Picture;
        set => figure!.Picture = value;
    }

    public Color Tint
    {
        set => figure!.Tint = value;
    }

    /// <summary>Whether something hides what looks out of the hole.</summary>
    public bool IsCovered
    {
        set => cover!.Active = value;
    }

    public string Number
    {
        get => number.Text;
        set
        {
            number.Text = value;
            number.Node.Parent!.Active = value != "";
        }
    }

    internal Button Button { get; }

    /// <summary>How far the figure looks out, from 0 to 1.</summary>
    private float Height
    {
        set
        {
            height = value;
            figure!.Node.Anchor(new(0.14f, value - 1), new(0.86f, value - 0.2f), default, default);
        }
    }

    /// <summary>Lets the figure rise or sink. A block has none.</summary>
    public Wait Move(bool up, double seconds)
    {
        moving?.Stop();
        if (figure is null) return Wait.NextFrame;
        var (from, to) = (height, up ? 1 : 0);
        if (seconds == 0)
        {
            Height = to;
            return Wait.NextFrame;
        }
        return moving = figure.Animate(seconds, share => Height = float.Lerp(from, to, (float)share)).With(Ease.QuadOut);
    }

    private static VectorPicture Load(string name) => VectorPicture.Load(typeof(BoardPlace).Assembly, name);
}
