namespace Quarl.Host;

/// <summary>How the device takes its samples: when they will be heard, and how punctually it asks for them. The sound thread's own.</summary>
public sealed class SoundFlow
{
    /// <summary>
    /// Requests that tell more than one. A single one may be late without harm, since the device has samples in reserve, and asks for the
    /// next ones at their time again.
    /// </summary>
    public const int Several = 8;

    private readonly double[] latest = new double[Several];
    private int requests;

    /// <summary>How many frames the device has taken so far.</summary>
    public long Frames { get; private set; }

    /// <summary>Seconds until the next frame is heard.</summary>
    public double Delay { get; private set; }

    /// <summary>
    /// How late the device asks for samples, in seconds, from a point of its own: only differences tell anything. After a hole in the sound it
    /// asks for all that follows later by as much.
    /// </summary>
    public double Lateness { get; private set; }

    /// <summary>The least of the latest requests, which is what the device is used to.</summary>
    public double LeastLateness => latest.Min();

    /// <param name="now">In seconds.</param>
    /// <param name="delay">Until the first frame of the request is heard.</param>
    internal void Begin(double now, double delay)
    {
        Delay = delay;
        Lateness = now - (double)Frames / SoundOutput.SampleRate;
        if (requests == 0) Array.Fill(latest, Lateness);
        latest[requests++ % Several] = Lateness;
    }

    internal void Take(int frames)
    {
        Frames += frames;
        Delay += (double)frames / SoundOutput.SampleRate;
    }
}
