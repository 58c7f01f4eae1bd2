namespace Halvard.Tovra;

/// <summary>How often somebody has played a game.</summary>
/// <param name="LastPlaySession">The playthrough in which they played it last.</param>
public sealed record GamePlayCount(string GameName, int PlayCount, int LastPlaySession = -1);
