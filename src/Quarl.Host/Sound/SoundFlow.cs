namespace Quarl.Host;

/// <summary>How the device takes its samples: when they will be heard, and how punctually it asks for them. The sound thread's own.</summary>
public sealed class SoundFlow
{
    private double last = double.NaN;

    /// <summary>How many frames the device has taken so far.</summary>
    public long Frames { get; private set; }

    /// <summary>Seconds until the next frame is heard.</summary>
    public double Delay { get; private set; }

    /// <summary>
    /// How late the device asks for samples, in seconds, from a point of its own: only differences tell anything. After a hole in the sound it
    /// asks for all that follows later by as much.
    /// </summary>
    public double Lateness { get; private set; }

    /// <summary>Seconds between this request and the one before.</summary>
    public double Pause { get; private set; }

    /// <param name="now">In seconds.</param>
    /// <param name="delay">Until the first frame of the request is heard.</param>
    internal void Begin(double now, double delay)
    {
        (Delay, Pause, last) = (delay, now - last, now);
        Lateness = now - (double)Frames / SoundOutput.SampleRate;
    }

    internal void Take(int frames)
    {
        Frames += frames;
        Delay += (double)frames / SoundOutput.SampleRate;
    }
}
