using Quarl.Host;
using Quarl.Utility;

namespace Quarl.Audio;

/// <summary>When a sound began. The sound thread notes it, without waiting for anybody who reads it.</summary>
internal sealed class SoundOnset
{
    // Not the time of Epoch, which stands still while an input is handled.
    private readonly FrameClock clock = Time.Clock;
    private double epoch = double.NaN;
    private double real = double.NaN;

    public bool IsKnown => !double.IsNaN(Volatile.Read(ref epoch));

    /// <summary>Not a number until the sound has begun.</summary>
    public Moment Value => new(Volatile.Read(ref epoch), real);

    public void Forget()
    {
        Volatile.Write(ref epoch, double.NaN);
        real = double.NaN;
    }

    /// <summary>The sound thread's part.</summary>
    /// <param name="delay">Seconds from now until the first sample is heard.</param>
    public void Note(double delay)
    {
        real = clock.Running + delay;
        Volatile.Write(ref epoch, (clock.Provider.GetUtcNow() - Epoch.UnixEpoch).TotalMilliseconds + delay * 1000);
    }
}
