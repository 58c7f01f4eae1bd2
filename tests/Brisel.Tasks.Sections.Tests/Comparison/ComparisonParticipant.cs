using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Sections.Tests;

/// <summary>Somebody who looks at two cards and presses one of them, and "Submit" where there is such a button.</summary>
public sealed class ComparisonParticipant(HeadlessHost host, string window) : Participant(host, window)
{
    /// <summary>What was seen on a card.</summary>
    /// <param name="Value">The number, or how many animals there were.</param>
    public sealed record Side(string Text, float Value, bool IsLarge);

    /// <param name="Pressed">Null if there was no answer in time.</param>
    public sealed record Memory(string Page, Side Left, Side Right, string? Pressed, double Seconds)
    {
        public string More => Left.Value > Right.Value ? "Left" : "Right";

        public bool IsRight => Pressed == More;

        /// <summary>Whether the side with more has the larger animals; null if all have one size.</summary>
        public bool? IsCongruent => Left.IsLarge == Right.IsLarge ? null : (More == "Left") == Left.IsLarge;
    }

    public readonly record struct Thought(bool IsRight, double Seconds);

    public List<Memory> Diary { get; } = [];

    /// <summary>Decides on an answer.</summary>
    public Func<Memory, Thought> Think { get; set; } = _ => new(true, 0.4);

    /// <summary>How long there is an answer to be given.</summary>
    public double Patience { get; set; } = 15;

    protected override void Act(Node task)
    {
        if (task.Find("Trials/Cards") is not { } cards || !cards.GetAll<Button>().First().Usable) return;
        var seen = new Memory(Pages.LastOrDefault("").Split(" | ")[0], LookAt(cards.Find("Left")!), LookAt(cards.Find("Right")!), null, 0);
        var (isRight, seconds) = Think(seen);
        var answer = isRight == (seen.More == "Left") ? "Left" : "Right";
        if (seconds >= Patience)
        {
            Host.Run(Patience + 0.1);
            Diary.Add(seen with { Seconds = seconds });
            return;
        }
        if (task.Find("Submit row") is null)
        {
            Host.PressAfter(seconds, answer);
        }
        else
        {
            // Whoever submits may have had another opinion before.
            var submitTime = Time.Now + seconds;
            Host.PressAfter(seconds / 4, answer == "Left" ? "Right" : "Left");
            Host.PressAfter(0.05, answer);
            Host.PressAfter(submitTime - Time.Now, "Submit");
        }
        Diary.Add(seen with { Pressed = answer, Seconds = seconds });
    }

    private static Side LookAt(Node card)
    {
        var animals = card.GetAll<VectorImage>().Select(image => image.Node.Name).ToArray();
        if (animals.Length > 0) return new($"{animals.Length}", animals.Length, animals[0] == "Large");
        var text = string.Join("/", card.Find("Content")!.GetAll<Label>().Select(label => label.Text));
        return new(text, new WrittenNumber(text).Value, false);
    }
}
