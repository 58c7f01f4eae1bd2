using Brisel.Shell;
using Brisel.Tasks.Cognitive;
using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>Two large cards side by side. Whoever compares them presses the one that has more.</summary>
public sealed class ComparisonScreen
{
    private const float OutlineWidth = 14;

    /// <summary>How far each card lies beside the one in front of it.</summary>
    internal const float PileShift = 15;

    private const string Foot = "Foot";

    private readonly Node cards;
    private readonly List<Node> behind = [];

    /// <param name="withSubmit">Whether an answer is final only when "Submit" is pressed.</param>
    public ComparisonScreen(Node room, bool withSubmit = false)
    {
        Answers = room.Add<Answers<Direction>>();
        cards = room.Row("Cards", Theme.Edge).Stretched().Fill(0, withSubmit ? TrialBars.SubmitHeight : 0, 0, 0);
        Face = new(room);
        AddCard(Direction.Left, Key.Left);
        AddCard(Direction.Right, Key.Right);
        Answers.Chosen += side => Outline(Theme.Accent, side);
        if (withSubmit) SubmitButton = room.AddSubmit(Answers);
    }

    public Answers<Direction> Answers { get; }

    public Button? SubmitButton { get; }

    public FeedbackFace Face { get; }

    public bool ShowsCards
    {
        set
        {
            cards.Active = value;
            if (!value) ShowBehind(0);
        }
    }

    public void Show(Comparison comparison)
    {
        Outline(Theme.Border);
        ShowsCards = true;
        Fill(Direction.Left, comparison.AddLeft);
        Fill(Direction.Right, comparison.AddRight);
    }

    /// <summary>The lower edge of a card, where a hand hides nothing of it.</summary>
    public Node FootOf(Direction side) => Answers.ButtonFor(side).Node.Find(Foot)!;

    /// <summary>Marks these sides, and no others.</summary>
    public void Outline(Color color, params ReadOnlySpan<Direction> sides)
    {
        foreach (var side in Enum.GetValues<Direction>())
        {
            var face = (Box)Answers.ButtonFor(side).Face!;
            (face.Edge, face.EdgeWidth) = sides.Contains(side) ? (color, OutlineWidth) : (Theme.Border, Theme.LineWidth);
        }
    }

    public void OutlineBoth(Color color) => Outline(color, Direction.Left, Direction.Right);

    /// <summary>Shows that there are more cards behind each of the two.</summary>
    public void ShowBehind(int number)
    {
        while (behind.Count < number)
        {
            var shift = PileShift * (behind.Count + 1);
            var row = cards.Parent!.Row("Behind", Theme.Edge).Stretched().Fill(shift, -shift, -shift, shift);
            row.Order = 0;
            foreach (var _ in Enum.GetValues<Direction>())
                row.Add("Card").Flexible().Add(new Box { Tint = Theme.Surface, Corner = Theme.Corner, Edge = Theme.Border });
            behind.Add(row);
        }
        foreach (var (place, row) in behind.Index()) row.Active = place < number;
    }

    private void Fill(Direction side, Action<Node> add)
    {
        var content = Answers.ButtonFor(side).Node.Find("Content")!;
        content.DestroyChildren();
        add(content);
    }

    private void AddCard(Direction side, Key key)
    {
        var button = Answers.Add(cards, $"{side}", side, key);
        button.Text = "";
        button.Colors = new(Theme.Surface, Theme.Surface, Theme.AccentSoft, Theme.Surface);
        button.Node.Sized().Flexible();
        button.Node.Add(Foot).At(new(0.5f, 0.08f), default, default);
        button.Node.Add("Content").Fill(Theme.Edge).Add<Group>().Touchable = false;
    }
}
