using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>What belongs to one rule of a task: it is shown, practised, and then assessed.</summary>
public sealed record Block
{
    /// <summary>What logs call the rule; empty where the task has only one.</summary>
    public string Rule { get; init; } = "";

    /// <summary>Shows how it is done. It goes on by itself, and records nothing.</summary>
    public required Section Demonstration { get; init; }

    public required Section Practice { get; init; }

    /// <summary>The second practice, straight after a first one that has failed.</summary>
    public required Section Remedial { get; init; }

    /// <summary>With so many errors the first practice has failed. With 0, everybody practises twice.</summary>
    public required int ErrorsForRemedial { get; init; }

    public required Section Assessment { get; init; }
}

/// <summary>A page to read, and what follows when its button has been pressed.</summary>
/// <param name="Play">
/// Plays the section's trials, however many there are: a list can end it, a procedure or a clock. What it puts into the room goes
/// with it.
/// </param>
public sealed record Section(string Title, string Text, Func<IEnumerator<Wait?>> Play)
{
    public bool Enabled { get; init; } = true;

    /// <summary>Without any, there is nothing to read either. The section's summary still says so.</summary>
    public bool HasTrials { get; init; } = true;

    /// <summary>Advice that stands below the text.</summary>
    public string Tip { get; init; } = "";

    public string Button { get; init; } = "Continue";

    /// <summary>Shows on the page what a trial looks like.</summary>
    public required Action<Node> AddExample { get; init; }

    internal void AddMore(Node page)
    {
        page.AddHelp(Tip);
        AddExample(page);
    }
}
