namespace Halvard.Tovra;

/// <summary>Shows where the portal has led, and what somebody has reached.</summary>
internal sealed class Conclusion : MapPage;
