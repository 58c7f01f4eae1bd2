using Quarl.Host;

namespace Quarl.Audio;

/// <summary>
/// Finds holes that the device has left in a sound, because its samples came too late or it stood still. It asks for everything later from then
/// on. The sound thread's own, except for <see cref="Seconds"/>.
/// </summary>
internal sealed class DeviceGap
{
    /// <summary>
    /// So many late requests in a row tell of a hole. A single one does no harm, since the device has samples in reserve, and asks for the next
    /// ones at their time again.
    /// </summary>
    private const int Several = 8;

    /// <summary>Nothing shorter can be told from the unrest of a device.</summary>
    private const double Shortest = 0.005;

    /// <summary>How much the clocks of the device and of the computer may differ.</summary>
    private const double Drift = 0.001;

    /// <summary>Where the latest request began, and where the device has played the sound's last samples, in frames.</summary>
    private long latest, end = long.MaxValue;

    /// <summary>
    /// The least that has been usual since the latest hole, and the drift after that. A single request may come early, and make all others look
    /// late.
    /// </summary>
    private double usual;

    /// <summary>Since the sound began. With the first few of them, what is usual still tells of what was before.</summary>
    private int requests;

    private double leastLate, seconds;
    private int late;

    /// <summary>The holes until the sound began, or went on, for the last time, and those since then.</summary>
    private double earlier, holes;

    public double Seconds => Volatile.Read(ref seconds);

    /// <summary>Whether the device has got the last samples.</summary>
    public bool HasAll => end < long.MaxValue;

    /// <summary>Another sound comes, which nobody plays yet.</summary>
    public void Forget()
    {
        end = long.MaxValue;
        earlier = holes = 0;
        Volatile.Write(ref seconds, 0);
    }

    /// <summary>
    /// The sound begins, or goes on, with the present request. If the device stood still before, that is long after it should. A shorter hole
    /// before the sound is none in it.
    /// </summary>
    public void Begin(SoundFlow flow)
    {
        (latest, end, usual, requests, late) = (flow.Frames, long.MaxValue, Math.Max(flow.Lateness, flow.UsualLateness), 0, 0);
        // It may have been stopped in the same standstill.
        (earlier, holes) = (earlier + holes, 0);
        if (flow.Pause >= SoundOutput.ShortestStandstill) Tell(flow.Pause);
        earlier = seconds;
    }

    /// <summary>The device has got the last samples.</summary>
    public void End(SoundFlow flow) => end = flow.Frames + (long)(flow.Delay * SoundOutput.SampleRate);

    /// <summary>The sound is stopped while the device stands still for so many seconds. Nobody else is in here then.</summary>
    public void Break(double standstill) => Tell(holes + standstill);

    /// <summary>Looks at a request, and tells whether the sound has been heard to its end, as far as that needs to be known.</summary>
    public bool Follow(SoundFlow flow)
    {
        usual += Drift * (flow.Frames - latest) / SoundOutput.SampleRate;
        latest = flow.Frames;
        if (++requests >= SoundFlow.Several && usual - flow.UsualLateness is > 0 and var early)
        {
            // What the device asks for after all was no hole.
            if (early > Shortest) holes = Math.Max(0, holes - early);
            usual = flow.UsualLateness;
        }
        var lateness = flow.Lateness - usual;
        if (lateness <= Shortest) late = 0;
        else leastLate = late++ == 0 ? lateness : Math.Min(leastLate, lateness);
        if (late >= Several || lateness >= SoundOutput.ShortestStandstill) Tell(holes + leastLate);
        if (late >= Several) (holes, usual, late) = (holes + leastLate, usual + leastLate, 0);
        return flow.Frames >= end && flow.Lateness - usual <= Shortest;
    }

    private void Tell(double gap) => Volatile.Write(ref seconds, Math.Max(seconds, earlier + gap));
}
