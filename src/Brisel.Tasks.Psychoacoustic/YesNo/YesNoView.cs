/*
 * Builds the instruction line and the row with the two answer buttons, and decides when the row
 * can be seen. The buttons are added to Answers, which ties each to its value and keys. Opening
 * the answers shows the row, and HideAnswers takes it away again if the buttons are to be hidden.
 */
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>What a participant sees during the trials: a line that says what to do, and two buttons for the answer.</summary>
internal sealed class YesNoView
{
    private const float TextSize = 84;
    /// <summary>
    /// Used for the space that the instructions leave free, for the row and for the buttons, so
    /// that text and buttons don't overlap.
    /// </summary>
    private const float ButtonHeight = 420;

    private readonly bool hideButtons;
    private readonly Label instructions;
    private readonly Node row;

    /// <param name="hideButtons">Shows the buttons only while they can be pressed.</param>
    public YesNoView(Node room, bool hideButtons)
    {
        this.hideButtons = hideButtons;
        Answers = room.Add(new Answers<bool> { LightsUp = true });
        // Closing the answers leaves the row as it is, so the buttons stay until HideAnswers is
        // called. The row is made further down, so the answers must not open before the
        // constructor has ended.
        Answers.Opened += open =>
        {
            if (open) row!.Active = true;
        };
        instructions = room.Add("Instructions").Fill(200, ButtonHeight, 200, 0)
            .Add(new Label { Size = TextSize, Bold = true, Alignment = Align.Center });
        row = room.Row("Answers", Theme.Gap * 2, alignment: Align.Center).Anchor(default, new(1, 0), default, new(0, ButtonHeight));
        // No comes first and yes second, in line with the left and right arrow keys.
        AddButton("No", false, Key.N, Key.Left);
        AddButton("Yes", true, Key.Y, Key.Right);
        HideAnswers();
    }

    public Answers<bool> Answers { get; }

    public string Instructions
    {
        set => instructions.Text = value;
    }

    /// <summary>
    /// With hideButtons false this shows the row, so the buttons can be seen all the time.
    /// </summary>
    public void HideAnswers() => row.Active = !hideButtons;

    private void AddButton(string text, bool heard, params Key[] keys)
    {
        var button = Answers.Add(row, text, heard, ButtonStyle.Primary, keys);
        button.Label!.Size = TextSize;
        button.Node.Sized(height: ButtonHeight).Flexible();
    }
}
