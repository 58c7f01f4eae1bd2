namespace Halvard.Tovra;

/// <summary>The map: a crystal for each game, lights for those that were played, and the portal that opens after the last.</summary>
internal sealed class GamesMap : MapPage;
