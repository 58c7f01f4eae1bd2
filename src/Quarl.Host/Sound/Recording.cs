using Quarl.Host.Platform;

namespace Quarl.Host;

/// <summary>Sound that a microphone writes into a buffer of fixed length, once or round and round.</summary>
public sealed class Recording : IDisposable
{
    private readonly IMicrophone microphone;
    private readonly float[] samples;
    private readonly float[] incoming;
    private readonly bool looping;
    private readonly Lock gate = new();
    private int position;
    private bool ended;

    internal Recording(IMicrophone microphone, double seconds, int channels, int sampleRate, bool looping)
    {
        this.microphone = microphone;
        this.looping = looping;
        Channels = channels;
        SampleRate = sampleRate;
        samples = new float[(int)Math.Round(seconds * sampleRate) * channels];
        incoming = new float[Math.Min(samples.Length, sampleRate * channels / 10)];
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

    /// <summary>Copies interleaved samples from a frame on, going round at the end of a looping buffer.</summary>
    public void Copy(int frame, Span<float> target)
    {
        Take();
        lock (gate)
        {
            for (var at = frame * Channels; target.Length > 0; at = 0)
            {
                var part = samples.AsSpan(at, Math.Min(target.Length, samples.Length - at));
                part.CopyTo(target);
                target = target[part.Length..];
            }
        }
    }

    /// <summary>Stops listening; what was recorded stays.</summary>
    public void Dispose()
    {
        if (Ended) return;
        ended = true;
        microphone.Dispose();
    }

    private void Take()
    {
        lock (gate)
        {
            while (!ended)
            {
                var wanted = looping ? incoming.Length : Math.Min(incoming.Length, samples.Length - position);
                var count = microphone.Read(incoming.AsSpan(0, wanted));
                if (count == 0) return;
                var first = Math.Min(count, samples.Length - position);
                incoming.AsSpan(0, first).CopyTo(samples.AsSpan(position));
                incoming.AsSpan(first, count - first).CopyTo(samples);
                position += count;
                if (looping) position %= samples.Length;
                if (looping || position < samples.Length) continue;
                ended = true;
                microphone.Dispose();
            }
        }
    }
}

/// <summary>The microphones of the device.</summary>
public sealed class Microphones
{
    private readonly ISoundDevice device;

    internal Microphones(ISoundDevice device) => this.device = device;

    public IReadOnlyList<string> Names => device.Microphones;

    /// <summary>
    /// Begins to record from a microphone (null: the usual one). Null when there is none or the user doesn't allow it;
    /// the first call may ask the user.
    /// </summary>
    public Recording? Record(
        double seconds, string? name = null, int channels = 1, int sampleRate = SoundOutput.SampleRate, bool looping = false) =>
        device.OpenMicrophone(name, channels, sampleRate) is { } microphone
            ? new(microphone, seconds, channels, sampleRate, looping)
            : null;
}
