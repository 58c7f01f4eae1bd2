/*
 * Turns a formula over positions into a stream: derived classes give ValueAt, and this class keeps
 * the position and the length. Both ways of reading initialize first, because OnInitialize may
 * fill a table that ValueAt looks up.
 */
namespace Quarl.Audio.Envelopes;

/// <summary>The base of envelopes that follow a formula.</summary>
public abstract class QuarlEnvelopeStream(int samples) : IQuarlEnvelopeStream
{
    private bool initialized;
    private int position;

    public int Samples => samples;

    public float SamplingRate => IQuarlStream.StandardRate;

    /// <summary>The length of a duration in seconds, a part of a sample counting as a whole one.</summary>
    protected static int SamplesOf(double duration) => (int)Math.Ceiling(IQuarlStream.StandardRate * duration);

    public void Initialize()
    {
        if (initialized) return;
        initialized = true;
        OnInitialize();
    }

    protected virtual void OnInitialize() { }

    protected abstract double ValueAt(int position);

    public int Read(float[] data, int offset, int count)
    {
        Initialize();
        // Seek takes positions past the end, where the difference turns negative and 0 values are
        // read. With 100 samples, a count of 32 at position 90 gives 10, and the rest of the array
        // is left as it was.
        var read = Math.Max(0, Math.Min(count, Samples - position));
        for (var i = 0; i < read; i++) data[offset + i] = (float)ValueAt(position + i);
        position += read;
        return read;
    }

    public bool HasMoreSamples() => position < Samples;

    public float ReadNextSample()
    {
        if (!HasMoreSamples()) return 0;
        Initialize();
        return (float)ValueAt(position++);
    }

    public void Reset() => position = 0;

    public void Seek(int position) => this.position = position;
}
