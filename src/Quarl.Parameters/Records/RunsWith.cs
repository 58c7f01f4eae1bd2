namespace Quarl.Parameters;

/// <summary>
/// The values of a number with which its task gives results, where the field takes others, too: batteries that hold them still open, and
/// the check before they run refuses the number by its title. On a class it is for the only value of a group.
/// </summary>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Class)]
public sealed class RunsWithAttribute(double atLeast = double.NegativeInfinity, double atMost = double.PositiveInfinity) : Attribute
{
    public double AtLeast { get; } = atLeast;

    public double AtMost { get; } = atMost;

    /// <summary>Whether the task makes the best of any other number that a variable brings, and only whoever types one has to think again.</summary>
    public bool OnlyWhenTyped { get; init; }
}

/// <summary>How much anybody can do.</summary>
public static class Doable
{
    /// <summary>Hours without a break.</summary>
    public const int Trials = 5_000;

    /// <summary>An hour, for what people have to wait for before they can go on.</summary>
    public const int Seconds = 60 * 60;

    /// <inheritdoc cref="Seconds"/>
    public const int Milliseconds = 1000 * Seconds;

    /// <summary>Nobody answers within less, in seconds.</summary>
    public const double Reaction = 0.1;

    /// <summary>For what is to be seen, in seconds. Less than the shortest picture of any display.</summary>
    public const double Glimpse = 0.001;
}
