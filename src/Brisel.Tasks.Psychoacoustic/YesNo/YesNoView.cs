using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>What a participant sees during the trials: a line that says what to do, and two buttons for the answer.</summary>
internal sealed class YesNoView
{
    private const float TextSize = 84;
    private const float ButtonHeight = 420;
    private const double HighlightSeconds = 0.25;

    private readonly bool hideButtons;
    private readonly Label instructions;
    private readonly Node row;

    /// <param name="hideButtons">Shows the buttons only while they can be pressed.</param>
    public YesNoView(Node room, bool hideButtons)
    {
        this.hideButtons = hideButtons;
        Answers = room.Add<Answers<bool>>();
        Answers.Opened += open =>
        {
            if (open) row!.Active = true;
            else if (Answers.Reaction?.Response is { } heard && Answers.Running) Answers.Run(Highlight(Answers.ButtonFor(heard)));
        };
        instructions = room.Add("Instructions").Fill(200, ButtonHeight, 200, 0)
            .Add(new Label { Size = TextSize, Bold = true, Alignment = Align.Center });
        row = room.Row("Answers", Theme.Gap * 2, alignment: Align.Center).Anchor(default, new(1, 0), default, new(0, ButtonHeight));
        AddButton("No", false, Key.N, Key.Left);
        AddButton("Yes", true, Key.Y, Key.Right);
        HideAnswers();
    }

    public Answers<bool> Answers { get; }

    public string Instructions
    {
        set => instructions.Text = value;
    }

    public void HideAnswers() => row.Active = !hideButtons;

    /// <summary>The button that was pressed lights up for a moment.</summary>
    private static IEnumerator<Wait?> Highlight(Button button)
    {
        var (face, text) = (button.Colors, button.TextColors);
        button.Colors = face with { Disabled = Theme.Accent.Towards(Color.White, 0.2f) };
        button.TextColors = text with { Disabled = Theme.OnAccent };
        yield return Wait.Seconds(HighlightSeconds);
        (button.Colors, button.TextColors) = (face, text);
    }

    private void AddButton(string text, bool heard, params Key[] keys)
    {
        var button = Answers.Add(row, text, heard, ButtonStyle.Primary, keys);
        button.Label!.Size = TextSize;
        button.Node.Sized(height: ButtonHeight).Flexible();
    }
}
