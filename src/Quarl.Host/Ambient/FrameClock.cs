using System.Diagnostics;

namespace Quarl.Host;

/// <summary>
/// Time as scenes see it: it stands still within a frame and moves between frames. The loop advances it by what
/// the real clock says, a windowless host by whatever the test asks for.
/// </summary>
public sealed class FrameClock
{
    private readonly long started = Stopwatch.GetTimestamp();
    private readonly DateTimeOffset? virtualStart;
    private double realAtFrame;

    /// <summary>A clock that follows the machine's, or, with a start, one that moves only when it is advanced.</summary>
    public FrameClock(DateTimeOffset? virtualStart = null) => this.virtualStart = virtualStart;

    /// <summary>Scaled seconds since the start, constant within a frame.</summary>
    public double Now { get; private set; }

    /// <summary>Scaled duration of the last frame in seconds.</summary>
    public double Delta { get; private set; }

    /// <summary>Duration of the last frame in seconds, whatever the scale.</summary>
    public double UnscaledDelta { get; private set; }

    /// <summary>Number of the frame, from 0.</summary>
    public long Frame { get; private set; }

    /// <summary>How fast <see cref="Now"/> moves: 1 in real time, 0 freezes a game.</summary>
    public double Scale
    {
        get;
        set => field = double.IsFinite(value) && value >= 0
            ? value
            : throw new ArgumentOutOfRangeException(nameof(value), value, "A time scale is 0 or more.");
    } = 1;

    /// <summary>Unscaled seconds since the start, running on within a frame.</summary>
    public double Real => virtualStart is null ? Stopwatch.GetElapsedTime(started).TotalSeconds : realAtFrame;

    /// <summary>The wall clock.</summary>
    public DateTimeOffset UtcNow => virtualStart is { } start ? start + TimeSpan.FromSeconds(realAtFrame) : DateTimeOffset.UtcNow;

    /// <summary>Begins the next frame, <paramref name="seconds"/> of real time after the last.</summary>
    internal void Advance(double seconds)
    {
        realAtFrame += seconds;
        UnscaledDelta = seconds;
        Delta = seconds * Scale;
        Now += Delta;
        Frame++;
    }
}
