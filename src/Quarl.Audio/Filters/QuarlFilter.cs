namespace Quarl.Audio.Filters;

/// <summary>A stream made of others. It owns them: they are prepared before it is, and disposed with it.</summary>
public abstract class QuarlFilter : IQuarlStream
{
    protected bool initialized;

    /// <summary>The wrapped streams, in the order in which they are prepared.</summary>
    public abstract IEnumerable<IQuarlStream> InternalStreams { get; }

    public abstract int Channels { get; }

    public abstract int ChannelSamples { get; }

    public virtual int TotalSamples => IQuarlStream.Length((long)Channels * ChannelSamples);

    public abstract float SamplingRate { get; }

    public virtual void Initialize()
    {
        if (initialized) return;
        initialized = true;
        foreach (var stream in InternalStreams) stream.Initialize();
        OnInitialize();
    }

    /// <summary>The filter's own one-time preparation; a <see cref="Read"/> that needs it calls <see cref="Initialize"/> itself.</summary>
    protected virtual void OnInitialize() { }

    public abstract int Read(float[] data, int offset, int count);

    public abstract void Reset();

    public abstract void Seek(int position);

    public abstract IReadOnlyList<double> GetChannelRMS();

    public abstract IReadOnlyList<PresentationConstraints?> GetPresentationConstraints();

    public virtual void Dispose()
    {
        foreach (var stream in InternalStreams) stream.Dispose();
        GC.SuppressFinalize(this);
    }
}
