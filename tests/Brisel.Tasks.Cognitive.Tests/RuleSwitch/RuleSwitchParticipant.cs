using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive.Tests;

/// <summary>Somebody who does the rule switch task: they read the word, and look which button agrees with what is shown.</summary>
public sealed class RuleSwitchParticipant(HeadlessHost host) : Participant(host, "RuleSwitchTask")
{
    /// <summary>How long anybody gets for an answer, in seconds.</summary>
    public const double Patience = 15;

    private readonly Random random = new(1);
    private string? lastRule;

    /// <param name="Seconds">From <see cref="Patience"/> on, the answer comes too late.</param>
    public readonly record struct Thought(bool IsRight, double Seconds);

    /// <param name="Color">The button with the same color.</param>
    /// <param name="Shape">The button with the same shape.</param>
    /// <param name="Pressed">Null if nothing was pressed in time.</param>
    public readonly record struct Memory(string Rule, string Color, string Shape, string? Pressed, double Seconds)
    {
        public string Right => Rule == "Color" ? Color : Shape;
    }

    /// <summary>What was seen and done in between.</summary>
    public List<Memory> Diary { get; } = [];

    /// <summary>Decides on an answer, given whether the rule has just changed. Most people are slower and less sure then.</summary>
    public Func<bool, Thought>? Think { get; set; }

    protected override void Act(Node task)
    {
        if (task.Find("Stim") is not { } shown) return;
        var rule = task.Find("Answers")!.GetAll<Label>().Single(label => label.Text.Length > 0).Text;
        var (stim, left) = (shown.Get<VectorImage>()!, task.Find("Answers/Left/Picture")!.Get<VectorImage>()!);
        var memory = new Memory(rule, SideOf(stim.Tint == left.Tint), SideOf(stim.Picture == left.Picture), null, 0);

        var (isRight, seconds) = (Think ?? ThinkAsMostPeople)(lastRule is not null && lastRule != rule);
        lastRule = rule;
        var answer = SideOf(isRight == (memory.Right == "Left"));
        Host.PressAfter(seconds, answer);
        Diary.Add(memory with { Pressed = seconds < Patience ? answer : null, Seconds = seconds });
    }

    private static string SideOf(bool isLeft) => isLeft ? "Left" : "Right";

    private Thought ThinkAsMostPeople(bool changed) => new(
        random.NextDouble() > (changed ? 0.1 : 0.03),
        Math.Round(0.45 - 0.1 * Math.Log(1 - random.NextDouble()) + (changed ? 0.15 : 0), 5));
}
