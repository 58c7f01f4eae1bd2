namespace Quarl.Host;

/// <summary>
/// Time as scenes see it: it stands still within a frame and moves between frames. Below it lies the machine's time, or
/// a <see cref="VirtualTime"/> that a windowless host moves as fast as it can.
/// </summary>
public sealed class FrameClock(TimeProvider provider)
{
    /// <summary>Scaled seconds between fixed steps.</summary>
    public const double FixedStep = 0.002;

    private readonly long started = provider.GetTimestamp();
    private long fixedSteps;
    private Moment? handled;
    private double stoppedFor;
    private double? stoppedSince;

    private sealed record Moment(double Real, DateTimeOffset UtcNow);

    /// <summary>The time below, for delays and time-outs that should follow this clock.</summary>
    public TimeProvider Provider => provider;

    /// <summary>Scaled seconds since the start, constant within a frame.</summary>
    public double Now { get; private set; }

    /// <summary>Scaled duration of the last frame in seconds.</summary>
    public double Delta { get; private set; }

    /// <summary>Duration of the last frame in seconds, whatever the scale.</summary>
    public double UnscaledDelta { get; private set; }

    /// <summary>Scaled seconds since the start, counted in whole fixed steps: during one, its own time.</summary>
    public double FixedNow => fixedSteps * FixedStep;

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

    /// <summary>Unscaled seconds since the start, running on within a frame. While an input is handled, it stands at its time.</summary>
    public double Real => handled?.Real ?? Running;

    /// <summary>Unscaled seconds since the start, for other threads: they never stand still.</summary>
    public double Running => provider.GetElapsedTime(started).TotalSeconds;

    /// <summary>Unscaled seconds since the start, without the times in which the clock was <see cref="Stopped"/>, or nothing moved at all.</summary>
    public double Played => (stoppedSince ?? Real) - stoppedFor;

    /// <summary>Holds everything that goes by scaled time or by <see cref="Played"/>, while somebody is asked a question, say.</summary>
    public bool Stopped
    {
        get => stoppedSince is not null;
        set
        {
            if (value == Stopped) return;
            if (!value)
            {
                stoppedFor += Real - stoppedSince!.Value;
                Absences++;
            }
            stoppedSince = value ? Real : null;
        }
    }

    /// <summary>How often <see cref="Played"/> has left something out. Only the wall clock may tell how long that was.</summary>
    public int Absences { get; private set; }

    /// <summary>The wall clock. While an input is handled, it stands at its time.</summary>
    public DateTimeOffset UtcNow => handled?.UtcNow ?? provider.GetUtcNow();

    /// <summary>
    /// Lets the clock stand at the time at which the system received an input, so many seconds ago. Whoever asks for the time
    /// of an answer gets the time of the press, however long the program takes to come to it.
    /// </summary>
    internal void Stand(double age) => handled = new(Real - age, UtcNow.AddSeconds(-age));

    /// <summary>Lets the clock go on when the input has been handled.</summary>
    internal void GoOn() => handled = null;

    /// <summary>Leaves out of <see cref="Played"/> what nobody could see or do anything in.</summary>
    internal void Skip(double seconds)
    {
        Absences++;
        if (!Stopped) stoppedFor += seconds;
    }

    /// <summary>Begins the next frame, <paramref name="seconds"/> of real time after the last.</summary>
    internal void Advance(double seconds)
    {
        UnscaledDelta = seconds;
        Delta = Stopped ? 0 : seconds * Scale;
        Now += Delta;
        Frame++;
    }

    /// <summary>Takes the next fixed step if it is due.</summary>
    internal bool TakeFixedStep()
    {
        if ((fixedSteps + 1) * FixedStep > Now) return false;
        fixedSteps++;
        return true;
    }
}
