namespace Quarl.Host;

/// <summary>Keeps interleaved samples: until it is full, or round and round.</summary>
internal sealed class SoundBuffer(int frames, int channels, bool looping)
{
    private readonly float[] samples = new float[frames * channels];
    private long taken;

    public int Length => frames;

    /// <summary>How many frames have come since the beginning, also those that it holds no longer or had no room for.</summary>
    public long Written { get; private set; }

    /// <summary>The frame that will be written next.</summary>
    public int Position => (int)(looping ? Written % Length : Math.Min(Written, Length));

    public bool IsFull => !looping && Written >= Length;

    public void Write(ReadOnlySpan<float> sound)
    {
        var at = Position * channels;
        Written += sound.Length / channels;
        if (!looping) sound = sound[..Math.Min(sound.Length, samples.Length - at)];
        for (; sound.Length > 0; at = 0)
        {
            var part = sound[..Math.Min(sound.Length, samples.Length - at)];
            part.CopyTo(samples.AsSpan(at));
            sound = sound[part.Length..];
        }
    }

    /// <summary>Copies samples from a frame on, going round at the end.</summary>
    public void Copy(int frame, Span<float> target)
    {
        for (var at = frame * channels; target.Length > 0; at = 0)
        {
            var part = samples.AsSpan(at, Math.Min(target.Length, samples.Length - at));
            part.CopyTo(target);
            target = target[part.Length..];
        }
    }

    /// <summary>What has come since the last call.</summary>
    /// <param name="lost">How many frames before it the buffer holds no longer.</param>
    public float[] TakeNew(out long lost)
    {
        lost = Math.Max(0, Written - taken - Length);
        var news = new float[(Written - taken - lost) * channels];
        Copy((int)((taken + lost) % Length), news);
        taken = Written;
        return news;
    }
}
