using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive.Tests;

/// <summary>Somebody who does the flanker task.</summary>
public sealed class FlankerParticipant(HeadlessHost host) : Participant(host, "Flanker")
{
    /// <summary>How long anybody gets for an answer, in seconds.</summary>
    public const double Patience = 15;

    private readonly Random random = new(1);

    /// <param name="Seconds">From <see cref="Patience"/> on, the answer comes too late.</param>
    public readonly record struct Thought(bool IsRight, double Seconds);

    /// <param name="Agree">Whether all pictures faced the same way.</param>
    /// <param name="Pressed">Null if nothing was pressed in time.</param>
    public readonly record struct Memory(bool Agree, string Target, string? Pressed, double Seconds);

    /// <summary>What was seen and done in between.</summary>
    public List<Memory> Diary { get; } = [];

    /// <summary>Decides on an answer, given whether the pictures agree. Most people are slower and less sure when they don't.</summary>
    public Func<bool, Thought>? Think { get; set; }

    protected override void Act(Node task)
    {
        if (task.Find("Places/Row") is not { } row) return;
        var target = Facing(row.Find("Target")!);
        var agree = row.GetAll<VectorImage>().All(picture => Facing(picture.Node) == target);
        var (isRight, seconds) = (Think ?? ThinkAsMostPeople)(agree);
        var answer = isRight ? target : target == "Left" ? "Right" : "Left";
        Host.PressAfter(seconds, answer);
        Diary.Add(new(agree, target, seconds < Patience ? answer : null, seconds));
    }

    private Thought ThinkAsMostPeople(bool agree) => new(
        random.NextDouble() > (agree ? 0.02 : 0.08),
        Math.Round(0.35 - 0.08 * Math.Log(1 - random.NextDouble()) + (agree ? 0 : 0.07), 5));

    private static string Facing(Node picture) => picture.Scale.X > 0 ? "Left" : "Right";
}
