namespace Halvard.Tovra;

/// <summary>Greets whoever begins another playthrough.</summary>
internal sealed class WelcomeBack : MapPage;
