namespace Halvard.Tovra;

/// <summary>What somebody has reached in a game.</summary>
/// <param name="Score">The latest.</param>
/// <param name="HighScore">The best.</param>
public sealed record GameScore(string GameName, double Score, double HighScore);
