using System.Numerics;
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>A button for each number that can be the answer.</summary>
public sealed class NumberButtons
{
    private static readonly Color Right = Color.Rgb(0x35C759);
    private static readonly Color Wrong = Color.Rgb(0xE5484D);

    private readonly int[] numbers;
    private readonly ControlColors plain;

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
            plain = button.Colors;
        }
    }

    public Node Node { get; }

    public Answers<int> Answers { get; }

    /// <summary>What can be answered, as logs have it.</summary>
    public string Options => string.Join(", ", numbers);

    /// <summary>Shows for a while whether a number was right.</summary>
    public Wait Mark(int number, bool isRight, double seconds)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            var button = Answers.ButtonFor(number);
            var color = isRight ? Right : Wrong;
            button.Colors = new(color, color, color, color);
            try
            {
                yield return Wait.Shown(seconds);
            }
            finally
            {
                button.Colors = plain;
            }
        }
    }
}
