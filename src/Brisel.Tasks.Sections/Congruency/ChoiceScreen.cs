using Brisel.Shell;
using Brisel.Tasks.Cognitive;
using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>What an answer looks like on its button.</summary>
/// <param name="Picture">A drawing that faces left. On the right it faces right.</param>
/// <param name="Color">Null for a drawing that takes on the colour of a button's text.</param>
public readonly record struct AnswerLook(VectorPicture Picture, Color? Color = null);

/// <summary>The screen of a trial with two answers: what it asks about, and below it a button on each side.</summary>
public sealed class ChoiceScreen
{
    /// <summary>How much of its light the pressed button loses.</summary>
    private const float Darkening = 0.65f;

    private readonly Node buttons;
    private readonly bool isExample;

    /// <param name="isExample">Shows only how a trial looks. Nobody can press anything.</param>
    public ChoiceScreen(Node room, AnswerLook left, AnswerLook right, bool isExample = false)
    {
        this.isExample = isExample;
        Stimulus = room.Add("Stimulus").Fill(0, SideAnswers.Height, 0, 0);
        Face = new(room.Add("Mark").Fill(0, SideAnswers.Height, 0, 0));
        Answers = room.Add<Answers<Direction>>();
        buttons = room.AddAnswerRow();
        Add(Direction.Left, left, Key.Left);
        Add(Direction.Right, right, Key.Right);
        ShowPressed(null);
    }

    /// <summary>The room for what is asked about.</summary>
    public Node Stimulus { get; }

    public Answers<Direction> Answers { get; }

    public FeedbackFace Face { get; }

    public bool ShowsButtons
    {
        set => buttons.Active = value;
    }

    public Button ButtonFor(Direction side) => Answers.ButtonFor(side);

    /// <summary>Puts a screen in small on a page.</summary>
    /// <param name="add">Fills it as a trial does.</param>
    public static void AddExample(Node page, AnswerLook left, AnswerLook right, Action<ChoiceScreen> add) =>
        page.AddSmallScreen(room => add(new(room, left, right, isExample: true)));

    /// <summary>Lets the last answer be seen until the next trial.</summary>
    public void ShowPressed(Direction? side)
    {
        foreach (var direction in Enum.GetValues<Direction>())
        {
            var button = ButtonFor(direction);
            var (face, picture) = (button.Colors.Normal, button.TextColors.Normal);
            var (plainFace, plainPicture) = isExample ? (face, picture) : (Theme.Sunken, picture.WithAlpha(0.3f));
            var isPressed = direction == side;
            button.Colors = button.Colors with { Disabled = isPressed ? face.Towards(Color.Black, Darkening) : plainFace };
            button.TextColors = button.TextColors with { Disabled = !isPressed ? plainPicture : picture == Theme.Text ? Theme.OnAccent : picture };
        }
    }

    private void Add(Direction side, AnswerLook look, Key key)
    {
        var button = Answers.Add(buttons, $"{side}", look.Picture, side, key);
        button.Node.Sized(height: SideAnswers.Height).Flexible();
        button.Picture!.Node.Scale = new(side == Direction.Left ? 1 : -1, 1);
        if (look.Color is { } color) button.TextColors = new(color, color, color, color);
    }
}
