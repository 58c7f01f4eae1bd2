using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>What a participant sees during the trials: a line that says what to do, and a row of large buttons for the answer.</summary>
internal sealed class AnswerRow<T> where T : struct
{
    private const float TextSize = 84;
    private const float ButtonHeight = 420;
    private const double HighlightSeconds = 0.25;

    private readonly bool hideButtons;
    private readonly Label instructions;
    private readonly Node row;
    private Routine? highlight;

    /// <param name="hideButtons">Shows the buttons only while they can be pressed.</param>
    public AnswerRow(Node room, bool hideButtons = false)
    {
        this.hideButtons = hideButtons;
        Answers = room.Add<Answers<T>>();
        Answers.Opened += open =>
        {
            if (open)
            {
                row!.Active = true;
            }
            else if (Answers.Reaction?.Response is { } answer && Answers.Running)
            {
                highlight?.Stop();
                highlight = Answers.Run(Highlight(Answers.ButtonFor(answer)));
            }
        };
        instructions = room.Add("Instructions").Fill(200, ButtonHeight, 200, 0)
            .Add(new Label { Size = TextSize, Bold = true, Alignment = Align.Center });
        row = room.Row("Answers", Theme.Gap * 2, alignment: Align.Center).Anchor(default, new(1, 0), default, new(0, ButtonHeight));
        HideAnswers();
    }

    public Answers<T> Answers { get; }

    public string Instructions
    {
        set => instructions.Text = value;
    }

    public void AddButton(string text, T answer, params Key[] keys)
    {
        var button = Answers.Add(row, text, answer, ButtonStyle.Primary, keys);
        button.Label!.Size = TextSize;
        button.Node.Sized(height: ButtonHeight).Flexible();
    }

    public void HideAnswers() => row.Active = !hideButtons;

    /// <summary>The button that was pressed lights up for a moment.</summary>
    private static IEnumerator<Wait?> Highlight(Button button)
    {
        var (face, text) = (button.Colors, button.TextColors);
        button.Colors = face with { Disabled = Theme.Accent.Towards(Color.White, 0.2f) };
        button.TextColors = text with { Disabled = Theme.OnAccent };
        try
        {
            yield return Wait.Seconds(HighlightSeconds);
        }
        finally
        {
            (button.Colors, button.TextColors) = (face, text);
        }
    }
}
