using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive.Tests;

/// <summary>Somebody who adds each number to the one before it, with errors and times of which they keep a diary.</summary>
public abstract class SumsParticipant(HeadlessHost host, string window) : Participant(host, window)
{
    private int? last;
    private int? current;

    /// <param name="Page">What the page before it began with.</param>
    /// <param name="Pressed">Null if nothing was pressed in time.</param>
    public sealed record Memory(string Page, int First, int Second, int? Pressed, double Seconds)
    {
        public bool IsRight => Pressed == First + Second;
    }

    /// <param name="Seconds">From 30 on, the answer comes too late.</param>
    public readonly record struct Thought(bool IsRight, double Seconds);

    public List<Memory> Diary { get; } = [];

    /// <summary>Decides on an answer, given how many there were.</summary>
    public Func<int, Thought> Think { get; set; } = number => new(number % 5 != 3, 0.8 + number % 7 * 0.1);

    /// <summary>They no longer know any number.</summary>
    public void Forget() => last = current = null;

    protected sealed override void Act(Node task)
    {
        if (task.Find("Demonstration") is not null) return;
        if (task.Find("Numbers") is not { } buttons) return;
        if (ReadNumber(task) is { } number && number != current) (last, current) = (current, number);
        if (buttons.Children.First(child => child.Get<Button>() is not null).Get<Button>() is not { Usable: true }) return;
        var (isRight, seconds) = Think(Diary.Count);
        var (first, second) = (last!.Value, current!.Value);
        var pressed = isRight ? first + second : first + second == 6 ? 7 : 6;
        Host.PressAfter(seconds, $"{pressed}");
        Diary.Add(new(Pages.LastOrDefault("").Split(" | ")[0], first, second, seconds < 30 ? pressed : null, seconds));
        Host.RunUntil(() => task.Find("Numbers") is null || ReadNumber(task) != current, limit: 3);
    }

    /// <summary>The number that has come last; null while there is none to be seen.</summary>
    protected abstract int? ReadNumber(Node task);
}
