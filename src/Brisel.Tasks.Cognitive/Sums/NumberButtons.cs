using System.Numerics;
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>A button for each number that can be the answer.</summary>
public sealed class NumberButtons
{
    private static readonly Color Right = Color.Rgb(0x35C759);

    /// <summary>Dark, so that it differs from the green for those who can't tell red from green, too.</summary>
    private static readonly Color Wrong = Color.Rgb(0x9B1C1C);

    private readonly int[] numbers;
    private readonly (ControlColors Face, ControlColors Text) plain;

    /// <param name="columns">How many buttons make a row.</param>
    public NumberButtons(Node parent, int first, int last, int columns, Vector2 buttonSize)
    {
        numbers = [.. Enumerable.Range(first, last - first + 1)];
        Node = parent.Add("Numbers");
        Node.Add(new Grid { Cell = buttonSize, Spacing = new(Theme.Gap), Columns = columns, Alignment = Align.Center });
        Answers = Node.Add<Answers<int>>();
        foreach (var number in numbers)
        {
            var button = Answers.Add(Node, $"{number}", number);
            button.Label!.Size = Theme.TitleSize;
            plain = (button.Colors, button.TextColors);
        }
    }

    public Node Node { get; }

    public Answers<int> Answers { get; }

    /// <summary>What can be answered, as logs have it.</summary>
    public string Options => string.Join(", ", numbers);

    /// <summary>Shows for a while which numbers were right or wrong. Of two marks on one number the last counts.</summary>
    public Wait Mark(double seconds, params (int Number, bool IsRight)[] marks)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            foreach (var (number, isRight) in marks)
            {
                Paint(number, (Only(isRight ? Right : Wrong), Only(Theme.OnAccent)));
            }
            try
            {
                yield return Wait.Shown(seconds);
            }
            finally
            {
                foreach (var (number, _) in marks) Paint(number, plain);
            }
        }
    }

    private static ControlColors Only(Color color) => new(color, color, color, color);

    private void Paint(int number, (ControlColors Face, ControlColors Text) colors)
    {
        var button = Answers.ButtonFor(number);
        button.TextColors = colors.Text;
        button.Colors = colors.Face;
    }
}
