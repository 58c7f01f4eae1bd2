namespace Quarl.Host;

/// <summary>Tells where a recording has lost something from where it was only silent.</summary>
internal sealed class LostSound(Microphones microphones, int channels, int sampleRate)
{
    /// <summary>Seconds of silence that each recording waits for, however long the one before it was silent.</summary>
    private const double LeastSilence = 0.5;

    private readonly List<(double Start, double End)> gaps = [];

    /// <summary>For how many seconds nothing had been heard when the recording began; 0 as soon as something is heard.</summary>
    private double silentBefore = microphones.Silence.Length;

    /// <summary>For how many frames the recording has been silent by now.</summary>
    private long silent;

    /// <summary>Whether silence has taken the place of sound since something was heard last, or the microphone has gone.</summary>
    private bool missed;

    /// <summary>In seconds from the beginning. All are there when the recording has ended.</summary>
    public IReadOnlyList<(double Start, double End)> Gaps => gaps;

    /// <summary>For how many seconds nothing has been heard.</summary>
    public double SilentFor => (double)silent / sampleRate + silentBefore;

    /// <summary>Whether it is silent for longer than a microphone that is there.</summary>
    public bool HearsNothing =>
        silent > LeastSilence * sampleRate && SilentFor > (missed ? MicrophoneSilence.Suspicious : microphones.Silence.Most);

    /// <summary>Silence takes the place of what comes next.</summary>
    public void Miss() => missed = true;

    /// <summary>The microphone has gone, and another one takes its place.</summary>
    public void BeginAnew()
    {
        missed = true;
        microphones.Silence = new();
    }

    /// <param name="start">The frame at which the sound stands.</param>
    public void Hear(ReadOnlySpan<float> sound, long start)
    {
        var frames = sound.Length / channels;
        if (sound.ContainsAnyExcept(0))
        {
            var byItself = !missed;
            EndSilence(start);
            if (byItself) microphones.Silence.End(SilentFor);
            (silent, silentBefore) = (0, 0);
        }
        else
        {
            silent += frames;
        }
        microphones.Silence.Hear(sound, (double)frames / sampleRate);
    }

    /// <param name="length">Of the whole recording, in frames.</param>
    public void End(long length)
    {
        // Nobody can tell whether a file without any sound is complete.
        missed |= silent == length;
        EndSilence(length);
        microphones.Silence.Length = SilentFor;
    }

    /// <summary>Adds a gap, in frames. What was lost before anybody took it may have been silent anyway.</summary>
    public void AddGap(long start, long end)
    {
        var gap = (Start: (double)start / sampleRate, End: (double)end / sampleRate);
        if (gaps is [.., var last] && last.End >= gap.Start) gaps[^1] = (Math.Min(last.Start, gap.Start), Math.Max(last.End, gap.End));
        else gaps.Add(gap);
    }

    private void EndSilence(long end)
    {
        if (missed || HearsNothing) AddGap(end - silent, end);
        missed = false;
    }
}
