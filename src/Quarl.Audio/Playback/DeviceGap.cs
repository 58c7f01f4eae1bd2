using Quarl.Host;

namespace Quarl.Audio;

/// <summary>
/// Finds holes that the device has left in a sound, because its samples came too late or it stood still. It asks for everything later from then
/// on. The sound thread's own, except for <see cref="Seconds"/>.
/// </summary>
internal sealed class DeviceGap
{
    /// <summary>Nothing shorter can be told from the unrest of a device.</summary>
    private const double Shortest = 0.005;

    /// <summary>How much the clocks of the device and of the computer may differ.</summary>
    private const double Drift = 0.001;

    /// <summary>Where the sound began, and the request with its last samples, in frames of the device.</summary>
    private long begin, end;

    private double usual, leastLate, seconds;
    private int late;

    public double Seconds => Volatile.Read(ref seconds);

    /// <summary>Another sound comes, which nobody plays yet.</summary>
    public void Forget() => Volatile.Write(ref seconds, 0);

    /// <summary>The sound begins, or goes on, with the present request.</summary>
    public void Begin(SoundFlow flow) => (begin, end, usual, late) = (flow.Frames, long.MaxValue, flow.LeastLateness, 0);

    /// <summary>The device has got the last samples.</summary>
    public void End(SoundFlow flow) => end = flow.Frames + (long)(flow.Delay * SoundOutput.SampleRate);

    /// <summary>The sound is stopped while the device stands still for so many seconds. Nobody else is in here then.</summary>
    public void Break(double standstill) => Volatile.Write(ref seconds, Math.Max(seconds, standstill));

    /// <summary>Looks at a request, and tells whether the sound has been heard to its end, as far as that needs to be known.</summary>
    public bool Follow(SoundFlow flow)
    {
        var lateness = flow.Lateness - usual - Drift * (flow.Frames - begin) / SoundOutput.SampleRate;
        if (lateness <= Shortest) late = 0;
        else leastLate = late++ == 0 ? lateness : Math.Min(leastLate, lateness);
        if (late >= SoundFlow.Several || lateness >= SoundOutput.ShortestStandstill) Volatile.Write(ref seconds, Math.Max(seconds, leastLate));
        return flow.Frames >= end && late is 0 or >= SoundFlow.Several;
    }
}
