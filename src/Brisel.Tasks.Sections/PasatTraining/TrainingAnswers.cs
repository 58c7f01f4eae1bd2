/*
 * Takes an answer to a sum by button, by typing or by dragging a card onto a line. The panel calls
 * Ask, which waits without a limit and leaves the answer in Number, then IsRight, and then Mark,
 * which shows the result. The same object serves sum after sum, so Ask has to clear what the last
 * answer left.
 */
using Brisel.Shell;
using Brisel.Tasks.Cognitive;
using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>How players of the training game answer.</summary>
public enum TrainingResponseType { NumPad, MultipleChoice, NumberLine }

/// <summary>Takes the answers of the training game. Nothing presses for time.</summary>
internal abstract class TrainingAnswer
{
    protected const double MarkTime = 0.5;

    public int Number { get; protected set; }

    public virtual bool IsRight(int sum) => Number == sum;

    /// <summary>Waits for an answer.</summary>
    public abstract IEnumerator<Wait?> Ask();

    /// <summary>Shows whether it was right, and if not, what is.</summary>
    public abstract IEnumerator<Wait?> Mark(int right);
}

internal sealed class PressedAnswer(NumberButtons buttons) : TrainingAnswer
{
    public override IEnumerator<Wait?> Ask()
    {
        yield return buttons.Answers.Ask();
        // Ask is called without a time limit, so a response is expected here; a null would throw.
        Number = buttons.Answers.Reaction.Response!.Value;
    }

    public override IEnumerator<Wait?> Mark(int right)
    {
        yield return buttons.Mark(MarkTime, (Number, false), (right, true));
    }
}

internal sealed class TypedAnswer : TrainingAnswer
{
    private const int MostDigits = 2;

    private static readonly string[] Digits = [.. LetterNumberKeyboard.Numbers, "0"];

    private readonly Label display;
    private readonly LetterNumberKeyboard keyboard;
    private bool isDone;

    public TypedAnswer(Node room)
    {
        display = room.Text("", 200, bold: true, Align.Center);
        display.Node.Anchor(new(0, 0.72f), new(1, 0.95f), default, default);
        keyboard = room.Add("Keys").Anchor(new(0, 0.1f), new(1, 0.7f), default, default).Add<LetterNumberKeyboard>();
        // A third digit is ignored: after 1 and 2, pressing 3 leaves 12.
        keyboard.Typed += digit => Text = Text.Length < MostDigits ? Text + digit : Text;
        // With nothing typed the minimum is 0, so deleting does nothing instead of cutting past
        // the start.
        keyboard.Deleted += () => Text = Text[..^Math.Min(1, Text.Length)];
        // Finishing with no digits is ignored, which also keeps an empty text from the parsing in
        // Ask.
        keyboard.Done += () => isDone = Text != "";
    }

    private string Text
    {
        get;
        set
        {
            field = value;
            display.Text = value == "" ? "?" : value;
        }
    } = "";

    public override IEnumerator<Wait?> Ask()
    {
        (Text, isDone) = ("", false);
        keyboard.Open(Digits);
        yield return Wait.Until(() => isDone);
        keyboard.Close();
        Number = int.Parse(Text);
    }

    public override IEnumerator<Wait?> Mark(int right)
    {
        display.Tint = Number == right ? Theme.Success : Theme.Danger;
        yield return Wait.Shown(MarkTime);
        if (Number != right)
        {
            (display.Text, display.Tint) = ($"{right}", Theme.Success);
            // The right number stays twice as long as the mark on the wrong one, 1 s against 0.5
            // s.
            yield return Wait.Shown(2 * MarkTime);
        }
        (display.Text, display.Tint) = ("", Theme.Text);
    }
}

internal sealed class LineAnswer : TrainingAnswer
{
    private const int End = 25;

    private readonly NumberLine line;
    private bool isPut;

    public LineAnswer(Node room)
    {
        line = new(room, 0, End);
        // A share of the line becomes the nearest whole number: 0.37 of 25 is 9.25, so 9. An exact
        // half goes to the even neighbour, so 12.5 gives 12.
        line.Dropped += share => (Number, isPut) = ((int)Math.Round(share * End), true);
    }

    /// <summary>One step of the line is narrower than a finger.</summary>
    public override bool IsRight(int sum) => Math.Abs(Number - sum) <= 1;

    public override IEnumerator<Wait?> Ask()
    {
        // Cleared before dragging opens; otherwise the last drop would end this wait at once.
        isPut = false;
        line.Show(NumberLine.FaceDown);
        line.CanDrag = true;
        yield return Wait.Until(() => isPut);
        line.CanDrag = false;
    }

    public override IEnumerator<Wait?> Mark(int right)
    {
        // An answer that is off by one is taken as the sum itself, so a 9 for 10 shows only the
        // 10. A 7 is shown in red for 1 s first, and then the 10.
        if (IsRight(right)) Number = right;
        else yield return Show(Number, Theme.Danger);
        yield return Show(right, NumberLine.RightPlace);
        line.ShowsCard = false;

        Wait Show(int number, Color color)
        {
            line.Show(new($"{number}"));
            // Turns the number back into a share of the line: 10 of 25 lies at 0.4. The cast
            // avoids whole-number division, which would give 0.
            line.Place = new((float)number / End, 0);
            line.Mark(line.Place.X, color, 2 * MarkTime);
            return Wait.Shown(2 * MarkTime);
        }
    }
}
