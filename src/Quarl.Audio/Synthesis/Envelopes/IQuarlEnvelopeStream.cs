namespace Quarl.Audio.Envelopes;

/// <summary>A curve of one value for each frame, that shapes or steers a sound.</summary>
public interface IQuarlEnvelopeStream : ISampleSource<float>
{
    /// <summary>The length, or <see cref="IQuarlStream.Endless"/>.</summary>
    int Samples { get; }

    /// <summary>Values a second.</summary>
    float SamplingRate { get; }

    bool HasMoreSamples();

    /// <summary>The next value; 0 after the end.</summary>
    float ReadNextSample();
}
