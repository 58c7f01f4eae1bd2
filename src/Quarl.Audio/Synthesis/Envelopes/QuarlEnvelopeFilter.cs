/*
 * Holds the streams that a compound envelope is made of and passes Initialize, Reset and Seek on
 * to them. Derived classes supply the length, the end test and the block Read, on which
 * ReadNextSample is built. The first stream sets the sampling rate for the rest.
 */
namespace Quarl.Audio.Envelopes;

/// <summary>An envelope made of others.</summary>
public abstract class QuarlEnvelopeFilter : IQuarlEnvelopeStream
{
    protected readonly List<IQuarlEnvelopeStream> streams = [];
    /// <summary>
    /// Lets ReadNextSample go through the block Read without allocating an array for each value.
    /// </summary>
    private readonly float[] next = new float[1];
    private bool initialized;

    private protected QuarlEnvelopeFilter(IEnumerable<IQuarlEnvelopeStream> streams) => AddStreams(streams);

    public IEnumerable<IQuarlEnvelopeStream> InternalStreams => streams;

    public abstract int Samples { get; }

    public float SamplingRate => streams.Count == 0 ? IQuarlStream.StandardRate : streams[0].SamplingRate;

    public void AddStream(IQuarlEnvelopeStream stream) => AddStreams([stream]);

    public void AddStreams(IEnumerable<IQuarlEnvelopeStream> streams)
    {
        this.streams.AddRange(streams);
        // Compares with the first stream in the list, so in an empty filter the first newcomer
        // sets the rate. The streams are already in the list when this throws.
        if (this.streams.Exists(stream => stream.SamplingRate != SamplingRate))
        {
            throw new StreamCompositionException($"{GetType().Name} requires all streams have the same samplingRate.");
        }
    }

    public void Initialize()
    {
        if (initialized) return;
        initialized = true;
        foreach (var stream in streams) stream.Initialize();
    }

    public abstract int Read(float[] data, int offset, int count);

    public abstract bool HasMoreSamples();

    public float ReadNextSample() => HasMoreSamples() && Read(next, 0, 1) == 1 ? next[0] : 0;

    public virtual void Reset()
    {
        foreach (var stream in streams) stream.Reset();
    }

    public virtual void Seek(int position)
    {
        foreach (var stream in streams) stream.Seek(position);
    }
}
