namespace Halvard.Tovra;

/// <summary>By which names a game goes, and what its scores are worth.</summary>
/// <param name="Name">Its name on the map and in the keys of its texts.</param>
/// <param name="LogName">The name of its logs.</param>
/// <param name="TypeName">Its name in evaluations.</param>
/// <param name="CompleteStatus">What evaluations call a section that was played to its end.</param>
/// <param name="StarThresholds">See <see cref="Stars.For"/>.</param>
public sealed record GameTitle(string Name, string LogName, string TypeName, string CompleteStatus, int[] StarThresholds)
{
    /// <summary>The key of the name that players read.</summary>
    public string NameKey => $"{Name}_Name";
}
