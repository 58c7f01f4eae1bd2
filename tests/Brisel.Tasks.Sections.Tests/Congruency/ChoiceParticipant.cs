using System.Text.Json.Nodes;
using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Sections.Tests;

/// <summary>Somebody who does a task whose trials have two answers. They watch demonstrations, and do nothing then.</summary>
public abstract class ChoiceParticipant(HeadlessHost host, string window) : Participant(host, window)
{
    /// <summary>How long anybody gets for an answer, in seconds.</summary>
    public const double Patience = 15;

    private readonly Random random = new(1);

    /// <param name="PageNumber">How many pages had been read.</param>
    /// <param name="Page">What the page before the trial began with.</param>
    /// <param name="Seen">What there was to see.</param>
    /// <param name="Pressed">Null if nothing was pressed in time.</param>
    public sealed record Memory(int PageNumber, string Page, string Seen, string Right, string? Pressed, double Seconds)
    {
        public bool IsRight => Pressed == Right;
    }

    /// <param name="Seconds">From <see cref="Patience"/> on, the answer comes too late.</param>
    public readonly record struct Thought(bool IsRight, double Seconds);

    /// <summary>What was seen and done.</summary>
    public List<Memory> Diary { get; } = [];

    /// <summary>Decides on an answer, given the title of the page before. Most people err now and then.</summary>
    public Func<string, Thought>? Think { get; set; }

    /// <summary>What a record of the task's log says was seen, in the words of the diary.</summary>
    public abstract string ReadSeen(JsonNode record);

    /// <summary>Which side a record says was pressed; null for none.</summary>
    public abstract string? ReadPressed(JsonNode record);

    /// <summary>Says what the screen asks about, and which side is the right answer.</summary>
    protected abstract (string Seen, string Right)? Look(Node stimulus);

    protected sealed override void Act(Node task)
    {
        if (task.Find("Trials/Stimulus") is not { } stimulus || Look(stimulus) is not var (seen, right)) return;
        var page = Pages.LastOrDefault("").Split(" | ")[0];
        var (isRight, seconds) = Think?.Invoke(page) ?? ThinkAsMostPeople();
        var answer = isRight ? right : right == "Left" ? "Right" : "Left";
        Host.PressAfter(seconds, answer);
        Diary.Add(new(Pages.Count, page, seen, right, seconds < Patience ? answer : null, seconds));
    }

    private Thought ThinkAsMostPeople() => new(random.NextDouble() > 0.1, Math.Round(0.35 - 0.1 * Math.Log(1 - random.NextDouble()), 5));
}
