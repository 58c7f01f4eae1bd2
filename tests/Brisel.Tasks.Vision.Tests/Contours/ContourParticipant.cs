using System.Numerics;
using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Vision.Tests;

/// <summary>Somebody who looks for the contour in a field of patches, and taps it.</summary>
/// <param name="window">That of the task, or of its tutorial.</param>
public sealed class ContourParticipant(HeadlessHost host, string window) : Participant(host, window)
{
    private Node? answered;

    /// <param name="Seconds">From the moment in which the patches appear; null for no tap at all.</param>
    public readonly record struct Thought(bool Finds, double? Seconds);

    /// <summary>Decides on a tap, given the number of the trial.</summary>
    public Func<int, Thought> Think { get; set; } = _ => new(true, 1);

    public int Trials { get; private set; }

    protected override void Act(Node task)
    {
        if (task.Find("Guide/Outline") is { } guide)
        {
            Host.Run(2);
            Host.PressAt(guide.ToWorld(default));
            return;
        }
        // A field stays on the screen for a while after it has been tapped.
        if (task.Find("Field/Target")?.Children is not [var first, ..] shape || first == answered) return;
        answered = first;
        var (finds, seconds) = Think(Trials++);
        if (seconds is not { } thinking) return;
        // The frame that shows the patches has just passed.
        Host.Run(thinking - Host.FrameSeconds);
        var places = shape.Select(patch => patch.ToWorld(default)).ToArray();
        Host.PressAt(finds ? (places.Aggregate(Vector2.Min) + places.Aggregate(Vector2.Max)) / 2 : new(4, 4));
    }
}
