namespace Brisel.Shell;

/// <summary>What people read who come back to a task that has waited for them.</summary>
public sealed record AbsenceWords
{
    public string Title { get; init; } = "The task has waited for you";

    /// <summary>The window was minimised.</summary>
    public string Hidden { get; init; } = "Its window was out of sight. Go on as soon as you are ready.";

    /// <summary>The device slept, or did something else.</summary>
    public string StoodStill { get; init; } = "This device has slept, or stood still. Go on as soon as you are ready.";

    public string GoOn { get; init; } = "Go on";
}
