using System.Numerics;
using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>
/// Two numbers and a place for their sum. As the next number drops in, the last one slides to the left, where a meteor hides it.
/// </summary>
internal sealed class MovingEquation
{
    public const float Width = 1200;

    private const float NumberSize = 260;

    /// <summary>How far things jump, drop and fall is told in these.</summary>
    private const float Step = 170;

    private static readonly Vector2 Left = new(-464, 0);
    private static readonly Vector2 Plus = new(-236, 0);
    private static readonly Vector2 Right = new(-20, 0);
    private static readonly Vector2 EqualSign = new(200, 0);
    private static readonly Vector2 Sum = new(440, 0);

    private readonly Node node;
    private readonly Label left;
    private readonly Label plus;
    private readonly Label right;
    private readonly Label answer;
    private readonly Label sliding;
    private readonly Label dropping;
    private readonly VectorImage meteor;
    private readonly List<Tween> moves = [];

    public MovingEquation(Node parent)
    {
        node = parent.Add("Equation").At(Align.Center, default, new(Width, NumberSize));
        foreach (var place in new[] { Left, Right, Sum })
        {
            node.Add("Platform").At(Align.Center, place, new(NumberSize))
                .Add(new Box { Tint = Theme.Surface, Edge = Theme.Border, Corner = Theme.Corner });
        }
        left = Add("Left", Left);
        plus = Add("Plus", Plus, "+");
        right = Add("Right", Right);
        var equalSign = Add("Equals", EqualSign, "=");
        answer = Add("Sum", Sum, "?");
        Parts = [left, plus, right, equalSign, answer];
        sliding = Add("Sliding", Right);
        dropping = Add("Dropping", Right);
        meteor = node.Image(Pictures.Meteor, "Meteor");
        meteor.Node.Size = new(NumberSize * 1.1f);
        IsHidden = false;
    }

    /// <summary>All that can be read, from the left.</summary>
    public IReadOnlyList<Label> Parts { get; }

    public Node LeftNumber => left.Node;

    public Node RightNumber => right.Node;

    /// <summary>What stands where the answer belongs.</summary>
    public string Answer
    {
        set => answer.Text = value;
    }

    /// <summary>Whether the meteor lies on the left number.</summary>
    public bool IsHidden
    {
        get => meteor.Node.Active;
        set
        {
            meteor.Node.Active = value;
            meteor.Node.Position = Left;
        }
    }

    /// <summary>Puts the numbers where they belong, whatever was on its way.</summary>
    public void Show(int first, int second)
    {
        foreach (var move in moves) move.Stop();
        moves.Clear();
        (left.Text, right.Text, answer.Text) = ($"{first}", $"{second}", "?");
        sliding.Text = dropping.Text = "";
        plus.Node.Position = Plus;
    }

    /// <summary>Lets the right number slide to the left. The plus sign gets out of its way.</summary>
    public Wait Slide(double seconds)
    {
        (left.Text, sliding.Text, right.Text) = ("", right.Text, "");
        sliding.Node.Position = Right;
        Start(plus.Animate(seconds, share => plus.Node.Position = Plus with { Y = -0.6f * Step * Swing(share) }).With(Ease.Linear));
        return Start(sliding.Move(Left, seconds).Then(() => (left.Text, sliding.Text) = (sliding.Text, "")));
    }

    /// <summary>Lets the next number drop in.</summary>
    public Wait Drop(int number, double seconds)
    {
        dropping.Text = $"{number}";
        dropping.Node.Position = Right with { Y = 2 * Step };
        return Start(dropping.Move(Right, seconds).Then(() => (right.Text, dropping.Text) = (dropping.Text, "")));
    }

    /// <summary>Lets the meteor fall on the left number, where it stays. One that is there already stays as it is.</summary>
    public Wait Fall(double seconds = 0.33)
    {
        if (IsHidden) return Wait.NextFrame;
        IsHidden = true;
        meteor.Node.Position = Left with { Y = 4 * Step };
        return Start(meteor.Move(Left, seconds).With(Ease.QuadOut));
    }

    /// <summary>There and back, slow at both ends.</summary>
    private static float Swing(double share) => (float)Ease.QuadInOut.At(share < 0.5 ? 2 * share : 2 - 2 * share);

    private Tween Start(Tween move)
    {
        moves.Add(move);
        return move;
    }

    private Label Add(string name, Vector2 place, string text = "") =>
        node.Add(name).At(Align.Center, place, new(NumberSize)).Add(new Label { Text = text, Size = 190, Bold = true, Alignment = Align.Center });
}
