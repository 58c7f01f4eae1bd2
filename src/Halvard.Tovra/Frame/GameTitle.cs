namespace Halvard.Tovra;

/// <summary>By which names a game goes, and what its scores are worth.</summary>
/// <param name="LogName">The name of its logs.</param>
/// <param name="TypeName">Its name in evaluations.</param>
/// <param name="NameKey">The key of the name that players read.</param>
/// <param name="CompleteStatus">What evaluations call a section that was played to its end.</param>
/// <param name="StarThresholds">See <see cref="Stars.For"/>.</param>
public sealed record GameTitle(string LogName, string TypeName, string NameKey, string CompleteStatus, int[] StarThresholds);
