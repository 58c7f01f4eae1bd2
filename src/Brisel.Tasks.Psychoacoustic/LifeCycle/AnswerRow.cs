using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>What a participant sees during the trials: a line that says what to do, and a row of large buttons for the answer.</summary>
internal sealed class AnswerRow<T> where T : struct
{
    private const float TextSize = 84;
    private const float ButtonHeight = 420;

    private readonly bool hideButtons;
    private readonly Label instructions;
    private readonly Node row;

    /// <param name="hideButtons">Shows the buttons only while they can be pressed.</param>
    public AnswerRow(Node room, bool hideButtons = false)
    {
        this.hideButtons = hideButtons;
        Answers = room.Add(new Answers<T> { HighlightSeconds = 0.25 });
        Answers.Opened += open =>
        {
            if (open) row!.Active = true;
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
}
