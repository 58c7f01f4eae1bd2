using Quarl.Host.Platform;

namespace Quarl.Host;

/// <summary>
/// Sound that a microphone writes into a buffer of fixed length, once or round and round. While the microphone is unplugged, silence
/// takes its place, so that whatever follows stands at its time.
/// </summary>
public sealed class Recording : IDisposable
{
    private readonly IMicrophone microphone;
    private readonly bool looping;
    private readonly TimeProvider time;
    private readonly long begun;
    private readonly float[] incoming;
    private readonly SoundBuffer buffer;
    private readonly LateSound lateSound;
    private readonly LostSound lostSound;

    /// <summary>When somebody has last asked for what came in, in frames.</summary>
    private long looked;

    private bool ended;

    internal Recording(
        Microphones microphones, IMicrophone microphone, double seconds, int channels, int sampleRate, bool looping, TimeProvider time)
    {
        this.microphone = microphone;
        this.looping = looping;
        this.time = time;
        begun = time.GetTimestamp();
        Channels = channels;
        SampleRate = sampleRate;
        buffer = new((int)Math.Round(seconds * sampleRate), channels, looping);
        incoming = new float[Length * channels];
        lateSound = new(channels, sampleRate);
        lostSound = new(microphones, channels, sampleRate);
    }

    public int Channels { get; }

    public int SampleRate { get; }

    /// <summary>Length of the buffer in frames.</summary>
    public int Length => buffer.Length;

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
            return buffer.Position;
        }
    }

    /// <summary>Whether the microphone gives nothing at the moment, not even noise.</summary>
    public bool HearsNothing => !lateSound.Waiting.ContainsAnyExcept(0) && lostSound.HearsNothing;

    /// <summary>
    /// Where the microphone gave nothing, or nobody has taken it in time, in seconds from the beginning. All are there when the recording
    /// has ended.
    /// </summary>
    public IReadOnlyList<(double Start, double End)> Gaps => lostSound.Gaps;

    /// <summary>How many frames' time has passed since the beginning.</summary>
    private long Now => (long)(time.GetElapsedTime(begun).TotalSeconds * SampleRate);

    /// <summary>Copies interleaved samples from a frame on, going round at the end of a looping buffer.</summary>
    public void Copy(int frame, Span<float> target)
    {
        Take();
        buffer.Copy(frame, target);
    }

    /// <summary>What has come in since the last call.</summary>
    /// <param name="lost">How many frames before it the buffer holds no longer.</param>
    public float[] TakeNew(out long lost)
    {
        Take();
        var news = buffer.TakeNew(out lost);
        var start = buffer.Written - news.Length / Channels;
        if (lost > 0) lostSound.AddGap(start - lost, start);
        return news;
    }

    /// <summary>Stops listening; what was recorded stays.</summary>
    public void Dispose()
    {
        Take(isLast: true);
        if (!ended) End();
    }

    private void Take(bool isLast = false)
    {
        if (ended) return;
        var now = Now;
        lateSound.Add(Read(), now);
        var hasPiledUp = lateSound.HasPiledUp(looked, now);
        var (silence, sound) = lateSound.Place(now, isLast || hasPiledUp);
        WriteSilence(silence);
        Write(sound);
        if (isLast) WriteSilence(lateSound.GiveUp(buffer.Written, now));

        if (buffer.IsFull)
        {
            End();
        }
        else if (hasPiledUp)
        {
            // What follows would come late, behind all of that.
            microphone.Restart();
            lateSound.BeginAnew();
        }
        else if (lateSound.Waiting.IsEmpty
            && Math.Max(lostSound.SilentFor, (double)lateSound.GetMissing(now) / SampleRate) > MicrophoneSilence.Suspicious
            && microphone.Renew())
        {
            lateSound.BeginAnew();
            lostSound.BeginAnew();
        }
        // To open a microphone anew can take long, and is no standstill after which it has to be opened anew.
        looked = Now;
    }

    /// <summary>What has come in: more than the buffer holds, when nobody has asked for a while.</summary>
    private float[] Read()
    {
        var room = looping ? incoming.Length : incoming.Length - buffer.Position * Channels;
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

    private void WriteSilence(long frames)
    {
        if (frames == 0) return;
        lostSound.Miss();
        var silence = new float[SampleRate / 10 * Channels];
        for (var left = frames * Channels; left > 0; left -= silence.Length) Write(silence.AsSpan(0, (int)Math.Min(left, silence.Length)));
    }

    private void Write(ReadOnlySpan<float> sound)
    {
        lostSound.Hear(sound, buffer.Written);
        buffer.Write(sound);
    }

    private void End()
    {
        lostSound.End(buffer.Written);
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
