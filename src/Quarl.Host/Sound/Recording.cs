using Quarl.Host.Platform;

namespace Quarl.Host;

/// <summary>
/// Sound that a microphone writes into a buffer of fixed length, once or round and round. While the microphone is unplugged, silence
/// takes its place, so that whatever follows stands at its time.
/// </summary>
public sealed class Recording : IDisposable
{
    /// <summary>Seconds for which a busy system may hold back what a microphone hears.</summary>
    private const double MostDelay = 0.5;

    /// <summary>Seconds for which a sound server may hang, and hand over afterwards what it has heard meanwhile.</summary>
    private const double LongestHang = 2;

    /// <summary>Seconds by which sound may seem to come early or late, as it comes in pieces and a busy system hands them over unevenly.</summary>
    private const double MostHaste = 0.1;

    /// <summary>Seconds of silence that each recording waits for, however long the one before it was silent.</summary>
    private const double LeastSilence = 0.5;

    private readonly Microphones microphones;
    private readonly IMicrophone microphone;
    private readonly TimeProvider time;
    private readonly long begun;
    private readonly float[] samples;
    private readonly float[] incoming;
    private readonly bool looping;
    private readonly Lock gate = new();
    private readonly List<(double Start, double End)> gaps = [];

    /// <summary>For how many seconds nothing had been heard when the recording began.</summary>
    private readonly double silentBefore;

    private int position;
    private bool ended;

    /// <summary>
    /// How many frames have been written since the beginning, how many of them when something was heard last, and how many were taken.
    /// </summary>
    private long written, heard, taken;

    /// <summary>For how many frames' time the microphone has given something, or silence has taken its place.</summary>
    private long covered;

    /// <summary>When somebody has last asked for what came in, in frames.</summary>
    private long looked;

    /// <summary>When something has come in last, in frames. Null when nothing has since the microphone was opened anew.</summary>
    private long? came = 0;

    /// <summary>
    /// What came in last. After a hang it waits for the rest of what the sound server has held back: only then is it known how much was lost,
    /// and where it stands.
    /// </summary>
    private float[] held = [];

    /// <summary>Since when it waits, in frames; null when it needn't.</summary>
    private long? resumed;

    /// <summary>How many frames are missing before it. Less than none: silence has taken the place of its beginning.</summary>
    private long missing;

    /// <summary>Whether silence has taken the place of sound that may still come: a sound server may hang again before it has handed over all.</summary>
    private bool replaced;

    /// <summary>Whether silence has taken the place of sound since something was heard last, or the microphone has gone.</summary>
    private bool missed;

    internal Recording(
        Microphones microphones, IMicrophone microphone, double seconds, int channels, int sampleRate, bool looping, TimeProvider time)
    {
        this.microphones = microphones;
        this.microphone = microphone;
        this.looping = looping;
        this.time = time;
        begun = time.GetTimestamp();
        silentBefore = microphones.Silence.Length;
        Channels = channels;
        SampleRate = sampleRate;
        samples = new float[(int)Math.Round(seconds * sampleRate) * channels];
        incoming = new float[samples.Length];
    }

    public int Channels { get; }

    public int SampleRate { get; }

    /// <summary>Length of the buffer in frames.</summary>
    public int Length => samples.Length / Channels;

    /// <summary>True when a buffer that is filled once is full, or when the recording was stopped.</summary>
    public bool Ended
    {
        get
        {
            Take();
            return ended;
        }
    }

    /// <summary>The frame that will be written next.</summary>
    public int Position
    {
        get
        {
            Take();
            return position / Channels;
        }
    }

    /// <summary>Whether the microphone gives nothing at the moment, not even noise.</summary>
    public bool HearsNothing =>
        !held.AsSpan().ContainsAnyExcept(0)
        && written - heard > LeastSilence * SampleRate
        && SilentFor > (missed ? MicrophoneSilence.Suspicious : microphones.Silence.Most);

    /// <summary>
    /// Where the microphone gave nothing, or nobody has taken it in time, in seconds from the beginning. All are there when the recording
    /// has ended.
    /// </summary>
    public IReadOnlyList<(double Start, double End)> Gaps => gaps;

    /// <summary>How many frames' time has passed since the beginning.</summary>
    private long Now => (long)(time.GetElapsedTime(begun).TotalSeconds * SampleRate);

    /// <summary>For how many seconds nothing has been heard.</summary>
    private double SilentFor => (double)(written - heard) / SampleRate + (heard == 0 ? silentBefore : 0);

    /// <summary>Copies interleaved samples from a frame on, going round at the end of a looping buffer.</summary>
    public void Copy(int frame, Span<float> target)
    {
        Take();
        lock (gate) CopyWritten(frame, target);
    }

    /// <summary>What has come in since the last call.</summary>
    /// <param name="lost">How many frames before it the buffer holds no longer.</param>
    public float[] TakeNew(out long lost)
    {
        Take();
        lock (gate)
        {
            lost = Math.Max(0, written - taken - Length);
            if (lost > 0) AddGap(taken, taken + lost);
            var news = new float[(written - taken - lost) * Channels];
            CopyWritten((int)((taken + lost) % Length), news);
            taken = written;
            return news;
        }
    }

    /// <summary>Stops listening; what was recorded stays.</summary>
    public void Dispose()
    {
        lock (gate)
        {
            Take(isLast: true);
            if (!ended) End();
        }
    }

    private void CopyWritten(int frame, Span<float> target)
    {
        for (var at = frame * Channels; target.Length > 0; at = 0)
        {
            var part = samples.AsSpan(at, Math.Min(target.Length, samples.Length - at));
            part.CopyTo(target);
            target = target[part.Length..];
        }
    }

    private void Take(bool isLast = false)
    {
        lock (gate)
        {
            if (ended) return;
            var now = Now;
            var mostDelay = (long)(MostDelay * SampleRate);
            var longestHang = (long)(LongestHang * SampleRate);
            if (Read() is { Length: > 0 } news)
            {
                if (came is null || now - came > mostDelay) (resumed, missing) = (now, long.MaxValue);
                (held, came) = ([.. held, .. news], now);
                missing = Math.Min(missing, now - covered - held.Length / Channels);
                if (!replaced && missing < MostHaste * SampleRate) resumed = null;
            }

            var stoodStill = now - looked > longestHang && now - covered - held.Length / Channels > mostDelay;
            if (held.Length == 0) WriteSilence(now - covered - longestHang);
            else if (resumed is null || now - resumed >= mostDelay || stoodStill || isLast) WriteHeld();
            // Some sound servers hand over more slowly than they hear. What they still hold at the end is lost.
            if (isLast && now - written > mostDelay) WriteSilence(now - written);

            if (!looping && position == samples.Length)
            {
                End();
            }
            else if (stoodStill)
            {
                // The system may hand over for long what it has heard meanwhile, and what follows would come late.
                microphone.Restart();
                came = null;
            }
            else if (held.Length == 0 && Math.Max(SilentFor, (now - covered) / (double)SampleRate) > MicrophoneSilence.Suspicious
                && microphone.Renew())
            {
                (missed, replaced, came) = (true, true, null);
                microphones.Silence = new();
            }
            // To open a microphone anew can take long, and is no standstill after which it has to be opened anew.
            looked = Now;
        }
    }

    /// <summary>What has come in: more than the buffer holds, when nobody has asked for a while.</summary>
    private float[] Read()
    {
        var room = looping ? samples.Length : samples.Length - position;
        float[] news = [];
        int count;
        do
        {
            count = microphone.Read(incoming.AsSpan(0, room));
            news = [.. news, .. incoming.AsSpan(0, count)];
        }
        while (looping && count == room);
        return news;
    }

    private void WriteHeld()
    {
        var sound = held;
        if (resumed is null)
        {
            replaced = false;
        }
        else
        {
            WriteSilence(missing);
            sound = sound[(int)(Math.Max(0, -missing) * Channels)..];
        }
        (held, resumed, covered) = ([], null, came!.Value);
        Write(sound);
    }

    private void WriteSilence(long frames)
    {
        if (frames <= 0) return;
        missed = replaced = true;
        covered += frames;
        var silence = new float[SampleRate / 10 * Channels];
        for (var left = frames * Channels; left > 0; left -= silence.Length) Write(silence.AsSpan(0, (int)Math.Min(left, silence.Length)));
    }

    private void Write(ReadOnlySpan<float> sound)
    {
        var isHeard = sound.ContainsAnyExcept(0);
        if (isHeard)
        {
            var byItself = !missed;
            EndGap();
            if (byItself) microphones.Silence.End(SilentFor);
        }
        written += sound.Length / Channels;
        if (isHeard) heard = written;
        microphones.Silence.Hear(sound, (double)sound.Length / Channels / SampleRate);

        while (sound.Length > 0 && position < samples.Length)
        {
            var part = sound[..Math.Min(sound.Length, samples.Length - position)];
            part.CopyTo(samples.AsSpan(position));
            position += part.Length;
            if (looping) position %= samples.Length;
            sound = sound[part.Length..];
        }
    }

    private void EndGap()
    {
        if (missed || HearsNothing) AddGap(heard, written);
        missed = false;
    }

    /// <summary>What was lost before anybody took it may have been silent anyway.</summary>
    private void AddGap(long start, long end)
    {
        var gap = (Start: (double)start / SampleRate, End: (double)end / SampleRate);
        if (gaps is [.., var last] && last.End >= gap.Start)
        {
            gaps.RemoveAt(gaps.Count - 1);
            gap = (Math.Min(last.Start, gap.Start), Math.Max(last.End, gap.End));
        }
        gaps.Add(gap);
    }

    private void End()
    {
        // Nobody can tell whether a file without any sound is complete.
        missed |= heard == 0;
        EndGap();
        microphones.Silence.Length = SilentFor;
        ended = true;
        microphone.Dispose();
    }
}

/// <summary>The microphones of the device.</summary>
public sealed class Microphones
{
    private readonly ISoundDevice device;
    private readonly TimeProvider time;

    internal Microphones(ISoundDevice device, TimeProvider time) => (this.device, this.time) = (device, time);

    public IReadOnlyList<string> Names => device.Microphones;

    /// <summary>What all recordings tell about the microphone.</summary>
    internal MicrophoneSilence Silence { get; set; } = new();

    /// <summary>
    /// Begins to record from a microphone (null: the usual one). Null when there is none or the user doesn't allow it;
    /// the first call may ask the user.
    /// </summary>
    public Recording? Record(
        double seconds, string? name = null, int channels = 1, int sampleRate = SoundOutput.SampleRate, bool looping = false) =>
        device.OpenMicrophone(name, channels, sampleRate) is { } microphone
            ? new(this, microphone, seconds, channels, sampleRate, looping, time)
            : null;
}
