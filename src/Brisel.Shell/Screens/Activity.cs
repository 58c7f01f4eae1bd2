namespace Brisel.Shell;

/// <summary>Something that people can begin on the first screen.</summary>
/// <param name="Describe">Says what it is; gives nothing when it turns out to be unreadable.</param>
public sealed record Activity(string Name, Func<string?> Describe, Action Begin)
{
    /// <summary>Asked whenever the first screen shows.</summary>
    public Func<bool> IsOffered { get; init; } = () => true;

    /// <summary>In which words people are asked for their name before it begins.</summary>
    public Func<NameWords> Words { get; init; } = () => new();

    /// <summary>Batteries are done once they were played to the end.</summary>
    internal bool IsBattery { get; init; }

    /// <summary>The study that somebody takes part in.</summary>
    internal bool IsStudy { get; init; }

    /// <summary>Whether nothing of it is left to begin.</summary>
    internal Func<bool> IsOver { get; init; } = () => false;

    /// <summary>Whether it is the same as one of an earlier list.</summary>
    internal bool IsSameAs(Activity? other) => (Name, IsBattery) == (other?.Name, other?.IsBattery);
}
