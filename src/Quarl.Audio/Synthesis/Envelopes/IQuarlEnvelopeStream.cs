namespace Quarl.Audio.Envelopes;

/// <summary>A curve of one value for each frame, that shapes or steers a sound.</summary>
public interface IQuarlEnvelopeStream
{
    /// <summary>The length, or <see cref="IQuarlStream.Endless"/>.</summary>
    int Samples { get; }

    /// <summary>Values a second.</summary>
    float SamplingRate { get; }

    /// <summary>Does the expensive part ahead of the first read. Later calls do nothing.</summary>
    void Initialize();

    /// <summary>Writes the next <paramref name="count"/> values and returns how many there were: fewer only at the end.</summary>
    int Read(float[] data, int offset, int count);

    bool HasMoreSamples();

    /// <summary>The next value; 0 after the end.</summary>
    float ReadNextSample();

    void Reset();

    /// <summary>Makes <paramref name="position"/> the next value to be read.</summary>
    void Seek(int position);
}
