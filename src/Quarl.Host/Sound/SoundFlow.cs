namespace Quarl.Host;

/// <summary>How the device takes its samples: when they will be heard, and how punctually it asks for them. The sound thread's own.</summary>
public sealed class SoundFlow
{
    /// <summary>A busy machine lets single requests come late, and the next one early. So many tell what is usual.</summary>
    public const int Several = 5;

    private readonly double[] latest = new double[Several], sorted = new double[Several];
    private int requests;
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

    /// <summary>How late it usually asks: the median of the latest requests.</summary>
    public double UsualLateness { get; private set; }

    /// <summary>Seconds between this request and the one before.</summary>
    public double Pause { get; private set; }

    /// <param name="now">In seconds.</param>
    /// <param name="delay">Until the first frame of the request is heard.</param>
    internal void Begin(double now, double delay)
    {
        (Delay, Pause, last) = (delay, now - last, now);
        Lateness = now - (double)Frames / SoundOutput.SampleRate;

        // What was usual before a standstill tells nothing about what follows.
        if (Pause >= SoundOutput.ShortestStandstill) requests = 0;
        latest[requests++ % Several] = Lateness;
        var known = sorted.AsSpan(0, Math.Min(requests, Several));
        latest.AsSpan(0, known.Length).CopyTo(known);
        known.Sort();
        UsualLateness = known[known.Length / 2];
    }

    internal void Take(int frames)
    {
        Frames += frames;
        Delay += (double)frames / SoundOutput.SampleRate;
    }
}
