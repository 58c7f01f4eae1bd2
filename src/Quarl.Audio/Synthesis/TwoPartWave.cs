namespace Quarl.Audio.Synthesis;

/// <summary>An endless wave whose period has two straight parts; the duty cycle is the first one's share.</summary>
public abstract class TwoPartWave : PeriodicWave
{
    private readonly Part first;
    private readonly Part second;

    private protected TwoPartWave(
        double frequency, double phase, double dutyCycle, (double Start, double End) first, (double Start, double End) second)
        : base(frequency, phase)
    {
        this.first = new(first.Start, first.End, Period * Math.Clamp(dutyCycle, 0, 1));
        this.second = new(second.Start, second.End, Period - this.first.Length);
    }

    public override IReadOnlyList<double> GetChannelRMS() => [Math.Sqrt((first.Energy + second.Energy) / Period)];

    protected sealed override double ValueAt(double position) =>
        position < first.Length ? first.ValueAt(position) : second.ValueAt(position - first.Length);

    /// <summary>
    /// Adds the wave to a sum of which only the changes are written down: by how much its values jump, and by how much their growth from
    /// frame to frame changes. Nothing does but where a part begins.
    /// </summary>
    /// <param name="start">The frame at which the sum begins.</param>
    internal void AddChanges(long start, Span<double> jumps, Span<double> bends)
    {
        var position = PositionAt(start);
        var begin = -position;
        var turn = second.Growth - first.Growth;
        jumps[0] += ValueAt(position);
        bends[0] += (position < first.Length ? first : second).Growth;
        if (position < first.Length) Change(begin + first.Length, second.Start - first.End, turn, jumps, bends);
        for (begin += Period; begin <= jumps.Length; begin += Period)
        {
            Change(begin, first.Start - second.End, -turn, jumps, bends);
            Change(begin + first.Length, second.Start - first.End, turn, jumps, bends);
        }
    }

    private static void Change(double time, double jump, double turn, Span<double> jumps, Span<double> bends)
    {
        var frame = (int)Math.Ceiling(time);
        if (frame >= jumps.Length) return;
        jumps[frame] += jump + turn * (frame - time);
        bends[frame] += turn;
    }

    private sealed class Part(double start, double end, double length)
    {
        public double Start => start;

        public double Length => length;

        /// <summary>From one frame to the next.</summary>
        public double Growth { get; } = length > 0 ? (end - start) / length : 0;

        /// <summary>Where it arrives: a part of no length stays where it starts.</summary>
        public double End { get; } = length > 0 ? end : start;

        public double Energy => length * (start * start + start * end + end * end) / 3;

        public double ValueAt(double position) => start + Growth * position;
    }
}
