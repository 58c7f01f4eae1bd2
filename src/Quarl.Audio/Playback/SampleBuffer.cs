namespace Quarl.Audio;

/// <summary>A quarter of a second of a stereo stream, or half a second of a mono one, read ahead.</summary>
internal sealed class SampleBuffer
{
    private readonly float[] samples = new float[22050];
    private int channels;
    private int offset;
    private int size;

    /// <summary>Whose turn it is: the listener's while true, the reader's while false.</summary>
    private volatile bool ready;

    public bool IsReady => ready;

    /// <summary>False when the stream ended within this buffer.</summary>
    public bool IsFull => size == samples.Length;

    /// <summary>Reads on, and tells whether the stream goes on after that. A buffer that couldn't be filled is the end of it.</summary>
    public bool Fill(IQuarlStream stream)
    {
        try
        {
            channels = stream.Channels;
            var read = stream.Read(samples, 0, samples.Length);
            foreach (var sample in samples.AsSpan(0, read))
            {
                // Sound devices turn infinities and NaN into a loud bang.
                if (!float.IsFinite(sample)) throw new StreamCompositionException($"A sound must not have a sample of {sample}.");
            }

            size = read;
            return IsFull;
        }
        finally
        {
            ready = true;
        }
    }

    /// <summary>Makes room for what comes next.</summary>
    public void Empty()
    {
        offset = size = 0;
        ready = false;
    }

    /// <summary>Moves frames to a stereo output, one channel to both sides, and returns how many samples it wrote there.</summary>
    public int MoveTo(Span<float> output)
    {
        var frames = Math.Min(output.Length / 2, (size - offset) / Math.Max(1, channels));
        var source = samples.AsSpan(offset, frames * channels);
        offset += source.Length;
        if (channels == 2) source.CopyTo(output);
        else for (var i = 0; i < frames; i++) output[2 * i] = output[2 * i + 1] = source[i];
        return 2 * frames;
    }
}
