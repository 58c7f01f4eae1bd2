/*
 * Offers the sentences as a column of buttons and notes which two are pressed, and when. SetOpen
 * lets presses in, each press goes through Press into the list, and Update redraws all buttons
 * from that list and the open flag. After the second press IsAnswered holds and the buttons lock.
 * Clear empties the list for the next trial.
 */
using Brisel.Tasks.Psychoacoustic;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Speech;

/// <summary>Six sentences, of which two are to be pressed.</summary>
public sealed class SentenceBoard : IAnswerBoard
{
    private const int AnswerCount = 2;
    private const float Width = 1640;

    private readonly bool masks;
    private readonly Button[] buttons;
    private readonly List<(int Sentence, double Time)> presses = [];
    private bool open;

    /// <param name="top">How much of the room's upper end is taken.</param>
    /// <param name="masks">Hides the sentences until they have been heard.</param>
    public SentenceBoard(Node room, float top, IReadOnlyList<string> sentences, bool masks)
    {
        this.masks = masks;
        var column = room.Column("Sentences", Theme.Gap, alignment: Align.Center)
            .Anchor(new(0.5f, 0), new(0.5f, 1), new(-Width / 2, 0), new(Width / 2, -top)).Stretched();
        buttons = [.. sentences.Select((sentence, index) => AddButton(column, sentence, index))];
        // Needs the finished buttons, as Clear and Update both go through them.
        Clear();
    }

    /// <summary>What was pressed, and when, in milliseconds since 1970.</summary>
    public IReadOnlyList<(int Sentence, double Time)> Presses => presses;

    public bool IsAnswered => presses.Count == AnswerCount;

    /// <summary>
    /// Leaves the open flag as it is: on a board that is still open, all sentences can be pressed
    /// again at once.
    /// </summary>
    public void Clear()
    {
        presses.Clear();
        Update();
        foreach (var button in buttons) button.Label!.Node.Active = !masks;
    }

    public void SetOpen(bool open)
    {
        this.open = open;
        Update();
        // Closing doesn't hide anything. Masked sentences appear on opening and stay readable
        // until the next Clear.
        if (!open) return;
        foreach (var button in buttons) button.Label!.Node.Active = true;
    }

    private Button AddButton(Node column, string sentence, int index)
    {
        var button = column.Button(sentence, () => Press(index));
        button.ActsOnPress = true;
        button.Label!.Size = Theme.HeadingSize;
        button.Colors = button.Colors.WithoutHover;
        button.Node.Flexible();
        return button;
    }

    private void Press(int sentence)
    {
        presses.Add((sentence, Epoch.Time));
        Update();
    }

    private void Update()
    {
        foreach (var (index, button) in buttons.Index())
        {
            var isPressed = presses.Exists(press => press.Sentence == index);
            // Keeps a sentence from being pressed twice and the list from growing past two, on
            // which the equality in IsAnswered relies. After a press on sentence 4 the other five
            // stay free; after one on sentence 1 as well, none is.
            button.Interactable = open && !isPressed && !IsAnswered;
            // Pressed buttons are disabled too, so their mark has to be put into the colours for
            // the disabled state.
            button.Colors = button.Colors with { Disabled = isPressed ? Theme.Accent : Theme.Sunken };
            button.TextColors = button.TextColors with { Disabled = isPressed ? Theme.OnAccent : Theme.Muted };
        }
    }
}
