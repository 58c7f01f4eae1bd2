using Brisel.Shell;
using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive.Tests;

/// <summary>Somebody who plays dogs and monkeys.</summary>
public sealed class DogsAndMonkeysParticipant(HeadlessHost host) : Participant(host, "DogsAndMonkeys")
{
    /// <summary>How long anybody gets for an answer, in seconds.</summary>
    public const double Patience = 15;

    private readonly Random random = new(1);

    /// <param name="Seconds">From <see cref="Patience"/> on, the answer comes too late.</param>
    public readonly record struct Thought(bool IsRight, double Seconds);

    /// <param name="Page">How many pages had been read before.</param>
    /// <param name="Pressed">Null if nothing was pressed in time.</param>
    public readonly record struct Memory(int Page, bool IsDog, string Side, string? Pressed, double Seconds)
    {
        public string Right => IsDog == (Side == "Left") ? "Left" : "Right";
    }

    /// <summary>What was seen and done in between.</summary>
    public List<Memory> Diary { get; } = [];

    /// <summary>Decides on an answer, given whether it is a dog. Most people are slower and less sure with monkeys.</summary>
    public Func<bool, Thought>? Think { get; set; }

    protected override void Act(Node task)
    {
        var side = task.Find("LeftPicture") is not null ? "Left" : "Right";
        if (task.Find($"{side}Picture")?.Get<VectorImage>() is not { } picture) return;
        var memory = new Memory(Pages.Count, picture.Picture == Drawings.DogFace, side, null, 0);
        var (isRight, seconds) = (Think ?? ThinkAsMostPeople)(memory.IsDog);
        var answer = isRight == (memory.Right == "Left") ? "Left" : "Right";
        Host.PressAfter(seconds, answer);
        Diary.Add(memory with { Pressed = seconds < Patience ? answer : null, Seconds = seconds });
    }

    private Thought ThinkAsMostPeople(bool isDog) => new(
        random.NextDouble() > (isDog ? 0.02 : 0.08),
        Math.Round(0.35 - 0.08 * Math.Log(1 - random.NextDouble()) + (isDog ? 0 : 0.08), 5));
}
