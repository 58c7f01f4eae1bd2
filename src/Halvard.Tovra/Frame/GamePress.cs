using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>When a press reached the system, and when the program. In seconds since the start of the program, to the millisecond.</summary>
internal readonly record struct GamePress(double Received, double Handled)
{
    public static readonly GamePress None = new(-1, -1);

    /// <summary>While a press is handled, the clock stands at its time. The machine's own goes on.</summary>
    public static GamePress Now => new(Math.Round(Time.Real, 3), Math.Round(Time.Clock.Running, 3));

    public double Delay => this == None ? -1 : Math.Round(Handled - Received, 3);
}
