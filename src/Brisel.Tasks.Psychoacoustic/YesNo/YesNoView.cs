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
    private readonly Button no;
    private readonly Button yes;
    private readonly (ControlColors Face, ControlColors Text) plainColors;

    /// <param name="hideButtons">Shows the buttons only while they can be pressed.</param>
    public YesNoView(Node room, bool hideButtons)
    {
        this.hideButtons = hideButtons;
        instructions = room.Add("Instructions").Fill(200, ButtonHeight, 200, 0)
            .Add(new Label { Size = TextSize, Bold = true, Alignment = Align.Center });
        row = room.Row("Answers", Theme.Gap * 2, alignment: Align.Center).Anchor(default, new(1, 0), default, new(0, ButtonHeight));
        no = AddButton("No", false);
        yes = AddButton("Yes", true);
        plainColors = (yes.Colors, yes.TextColors);
        HideAnswers();
    }

    public string Instructions
    {
        set => instructions.Text = value;
    }

    /// <summary>Takes the presses on the buttons.</summary>
    public Reaction<bool>? Answer { get; set; }

    public void OpenAnswers()
    {
        SetUsable(true);
        row.Active = true;
    }

    /// <summary>Ends the answering. The button that was pressed lights up for a moment.</summary>
    public void CloseAnswers()
    {
        SetUsable(false);
        if (Answer?.Response is { } heard) row.Get<Stack>()!.Run(Highlight(heard ? yes : no));
    }

    public void HideAnswers()
    {
        SetUsable(false);
        row.Active = !hideButtons;
    }

    private IEnumerator<Wait?> Highlight(Button button)
    {
        button.Colors = plainColors.Face with { Disabled = Theme.Accent.Towards(Color.White, 0.2f) };
        button.TextColors = plainColors.Text with { Disabled = Theme.OnAccent };
        yield return Wait.Seconds(HighlightSeconds);
        (button.Colors, button.TextColors) = plainColors;
    }

    private Button AddButton(string text, bool heard)
    {
        var button = row.AnswerButton(text, () => Answer?.Respond(heard), ButtonStyle.Primary);
        button.Label!.Size = TextSize;
        button.Node.Sized(height: ButtonHeight).Flexible();
        return button;
    }

    private void SetUsable(bool usable)
    {
        foreach (var button in new[] { no, yes })
        {
            button.Interactable = usable;
            (button.Colors, button.TextColors) = plainColors;
        }
    }
}
