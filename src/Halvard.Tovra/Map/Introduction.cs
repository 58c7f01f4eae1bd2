namespace Halvard.Tovra;

/// <summary>Asks who plays for what the games need to know.</summary>
internal sealed class Introduction : MapPage;
