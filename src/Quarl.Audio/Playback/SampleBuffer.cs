namespace Quarl.Audio;

/// <summary>A quarter of a second of a stereo stream, read ahead.</summary>
internal sealed class SampleBuffer
{
    private readonly float[] samples = new float[22050];
    private int channels;
    private int offset;
    private int size;

    /// <summary>False when the stream ended within this buffer.</summary>
    public bool IsFull => size == samples.Length;

    public void Clear() => offset = size = 0;

    public void Fill(IQuarlStream stream)
    {
        Clear();
        channels = stream.Channels;
        size = stream.Read(samples, 0, samples.Length);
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
