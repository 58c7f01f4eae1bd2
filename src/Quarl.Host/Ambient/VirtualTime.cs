/*
 * Keeps a tick count that Advance alone moves, and a list of armed timers under one lock. Advance
 * asks NextDue for the earliest timer, which sets the time to that timer's due moment, and then
 * runs its callback on the calling thread.
 */
namespace Quarl.Host;

/// <summary>A time that moves only when it is told to, and takes the timers that hang on it along.</summary>
public sealed class VirtualTime(DateTimeOffset start) : TimeProvider
{
    private readonly Lock gate = new();
    private readonly List<Timer> timers = [];
    private long ticks;

    /// <summary>How far somebody has set the device's clock.</summary>
    public TimeSpan ClockChange { get; set; }

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;

    public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;

    public override long GetTimestamp() => Interlocked.Read(ref ticks);

    /// <summary>
    /// ClockChange shifts only the wall clock; timestamps and timers go by the ticks and don't
    /// notice it.
    /// </summary>
    public override DateTimeOffset GetUtcNow() => start.AddTicks(GetTimestamp()) + ClockChange;

    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
    {
        var timer = new Timer(this, () => callback(state));
        timer.Change(dueTime, period);
        return timer;
    }

    /// <summary>Moves on, stopping at each timer that becomes due on the way.</summary>
    public void Advance(TimeSpan duration)
    {
        // A timer due at 4 s with a period of 4 s, advanced by 10 s from 0, fires at 4 and 8, and
        // the time ends at 10. Timers that a callback arms fire in the same call if they fall due
        // by then.
        var end = GetTimestamp() + duration.Ticks;
        while (NextDue(end) is { } timer) timer.Fire();
        Interlocked.Exchange(ref ticks, end);
    }

    private Timer? NextDue(long end)
    {
        lock (gate)
        {
            var next = timers.MinBy(timer => timer.Due);
            if (next is null || next.Due > end) return null;
            // Max keeps an overdue timer from turning the time back.
            Interlocked.Exchange(ref ticks, Math.Max(ticks, next.Due));
            // Counts from the last due moment, so periods don't drift.
            if (next.Period > 0) next.Due += next.Period;
            else timers.Remove(next);
            return next;
        }
    }

    private sealed class Timer(VirtualTime time, Action fire) : ITimer
    {
        public long Due { get; set; }

        public long Period { get; private set; }

        public Action Fire => fire;

        public bool Change(TimeSpan dueTime, TimeSpan period)
        {
            lock (time.gate)
            {
                // Removed first, so that arming again replaces the old entry instead of listing
                // the timer twice. An infinite due time leaves it disarmed.
                time.timers.Remove(this);
                if (dueTime == Timeout.InfiniteTimeSpan) return true;
                Due = time.GetTimestamp() + dueTime.Ticks;
                Period = period == Timeout.InfiniteTimeSpan ? 0 : period.Ticks;
                time.timers.Add(this);
                return true;
            }
        }

        public void Dispose()
        {
            lock (time.gate) time.timers.Remove(this);
        }

        public ValueTask DisposeAsync()
        {
            Dispose();
            return default;
        }
    }
}
