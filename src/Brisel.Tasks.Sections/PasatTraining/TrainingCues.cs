using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>How the numbers of the training game come.</summary>
public enum TrainingCueType { Single, Divided, Cards }

/// <summary>Shows the numbers of the training game.</summary>
internal abstract class TrainingCue
{
    // In seconds.
    protected const double CueTime = 3;

    /// <summary>Shows the two numbers with which a run begins.</summary>
    public virtual IEnumerator<Wait?> Begin(int first, int second)
    {
        yield return Wait.For(Next(first));
        yield return Wait.Shown(1);
        yield return Wait.For(Next(second));
    }

    public abstract IEnumerator<Wait?> Next(int number);
}

/// <summary>An equation whose first number a meteor hides, from the second sum on.</summary>
internal sealed class EquationCue(Node room) : TrainingCue
{
    private const double MoveTime = 0.7;

    private readonly MovingEquation equation = new(room);

    public override IEnumerator<Wait?> Begin(int first, int second)
    {
        equation.Show(first, second);
        equation.IsHidden = false;
        yield break;
    }

    public override IEnumerator<Wait?> Next(int number)
    {
        equation.Fall();
        equation.Slide(MoveTime);
        yield return equation.Drop(number, MoveTime);
    }
}

/// <summary>Two numbers at once. When they have gone, a frame says which of them counts.</summary>
internal sealed class DividedCue : TrainingCue
{
    private const float Size = 420;
    private const double HighlightTime = 1;

    private readonly Box[] frames = new Box[2];
    private readonly Label[] numbers = new Label[2];

    public DividedCue(Node room)
    {
        for (var side = 0; side < 2; side++)
        {
            var place = room.Add("Number").At(Align.Center, new((side - 0.5f) * Size * 1.2f, 0), new(Size));
            frames[side] = place.Add(new Box { Tint = Theme.Surface, Corner = Theme.Corner, EdgeWidth = 16 });
            numbers[side] = place.Add("Text").Fill().Add(new Label { Size = 300, Bold = true, Alignment = Align.Center });
        }
    }

    public override IEnumerator<Wait?> Next(int number)
    {
        var side = Chance.Shared.Next(2);
        int other;
        do other = Chance.Shared.Next(1, 10);
        while (other == number);
        (numbers[side].Text, numbers[1 - side].Text) = ($"{number}", $"{other}");
        yield return Wait.Shown(CueTime);
        numbers[0].Text = numbers[1].Text = "";
        frames[side].Edge = Theme.Accent;
        yield return Wait.Shown(HighlightTime);
        frames[side].Edge = Color.Clear;
    }
}

/// <summary>A pile of cards, on which each new one covers the last.</summary>
internal sealed class CardsCue(Node room) : TrainingCue
{
    private const float CardSize = 460;
    private const double DropTime = 0.5;

    private int cards;

    public override IEnumerator<Wait?> Next(int number)
    {
        var card = room.Add("Card").At(Align.Center, new(0, 1000), new(CardSize * 0.8f, CardSize)).AsCard();
        card.Get<Box>()!.Edge = Theme.Border;
        card.Rotation = cards++ % 3 * 4 - 4;
        var label = card.Add("Number").Fill().Add(new Label { Text = $"{number}", Size = 300, Bold = true, Alignment = Align.Center });
        yield return label.Animate(DropTime, share => card.Position = new(0, 1000 * (1 - (float)share))).With(Ease.QuadOut);
    }
}
