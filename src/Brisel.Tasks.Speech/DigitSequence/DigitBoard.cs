/*
 * Collects a typed sequence of digits and keeps two lists: the answer as it stands, and a history
 * of each digit and deletion with its time. Keyboard events go to Press, which changes the lists
 * and calls Update to redraw the entry and set which keys are allowed. Submitting sets IsAnswered;
 * filling the last place doesn't. Clear starts afresh for the next trial.
 */
using Brisel.Shell;
using Brisel.Tasks.Psychoacoustic;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Speech;

/// <summary>A pad of digits, and above it a place for each that was heard.</summary>
public sealed class DigitBoard : IAnswerBoard
{
    /// <summary>What stands for "Delete" among the inputs.</summary>
    private const int Deletion = -1;

    private const string Digits = "0123456789";
    private const float EntryHeight = 220;

    /// <summary>
    /// A function rather than a number, as the length belongs to the current sequence. It is asked
    /// again at each press and redraw.
    /// </summary>
    private readonly Func<int> getLength;
    private readonly LetterNumberKeyboard keyboard;
    private readonly Label entry;
    private readonly List<int> answer = [];
    private readonly List<(int Input, double Time)> presses = [];
    private bool open;

    /// <param name="top">How much of the room's upper end is taken.</param>
    /// <param name="getLength">Tells how many digits were heard.</param>
    public DigitBoard(Node room, float top, string submitText, Func<int> getLength)
    {
        this.getLength = getLength;
        entry = room.Add("Entry").Anchor(new(0, 1), new(1, 1), new(0, -top - EntryHeight), new(0, -top))
            .Add(new Label { Size = 150, SmallestSize = Theme.TextSize, Weight = Fonts.SemiBold, Alignment = Align.Center, Plain = true });
        keyboard = room.Add("Keyboard").Fill(0, 0, 0, top + EntryHeight + Theme.Gap)
            .Add(new LetterNumberKeyboard { IsSilent = true, DoneText = submitText });
        // Turns the character into its value, as in '7' - '0' = 7, which holds for the characters
        // 0 to 9.
        keyboard.Typed += digit => Press(digit - '0');
        keyboard.Deleted += () => Press(Deletion);
        keyboard.Done += () => IsAnswered = true;
        keyboard.Open([.. LetterNumberKeyboard.Numbers, "0"]);
        Update();
    }

    public bool IsAnswered { get; private set; }

    public IReadOnlyList<int> Answer => answer;

    /// <summary>All that was pressed, and when, in milliseconds since 1970.</summary>
    public IReadOnlyList<(int Input, double Time)> Presses => presses;

    public void Clear()
    {
        IsAnswered = false;
        answer.Clear();
        presses.Clear();
        Update();
    }

    /// <summary>
    /// Closing blanks the entry but keeps the answer and the presses, so they can still be judged
    /// and logged.
    /// </summary>
    public void SetOpen(bool open)
    {
        this.open = open;
        Update();
    }

    private void Press(int input)
    {
        // Noted before it is known whether the input has any effect. With three places filled, a
        // fourth digit enters the history but not the answer.
        presses.Add((input, Epoch.Time));
        if (input != Deletion && answer.Count < getLength()) answer.Add(input);
        else if (input == Deletion && answer.Count > 0) answer.RemoveAt(answer.Count - 1);
        Update();
    }

    private void Update()
    {
        // The length isn't asked for while the board is closed, so the constructor can call Update
        // before there is a sequence.
        var length = open ? getLength() : 0;
        // With three digits heard and 5 and 2 typed, this shows "5 2 _". An answer longer than the
        // sequence would make Repeat throw, so Clear must come before opening for a shorter one.
        entry.Text = open ? string.Join(' ', answer.Select(digit => $"{digit}").Concat(Enumerable.Repeat("_", length - answer.Count))) : "";
        // Digits stay allowed when all places are full, which is how surplus ones reach the
        // history. Submitting needs a full answer.
        keyboard.Allow(open ? Digits : "", open && answer.Count > 0, open && answer.Count == length);
    }
}
