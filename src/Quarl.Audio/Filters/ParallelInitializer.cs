using Quarl.Host;

namespace Quarl.Audio.Filters;

/// <summary>Prepares a stream on a worker thread, while the caller goes on; the first read waits for it.</summary>
public sealed class ParallelInitializer : IQuarlStream
{
    private readonly IQuarlStream stream;
    private readonly Lazy<Task> preparation;
    private bool prepared;

    /// <summary>Where to go when the preparation, which may read the stream, is over.</summary>
    private int? destination;

    public ParallelInitializer(IQuarlStream stream)
    {
        this.stream = stream;
        preparation = new(() => Work.Run(stream.Initialize));
    }

    public int Channels => stream.Channels;

    public int TotalSamples => stream.TotalSamples;

    public int ChannelSamples => stream.ChannelSamples;

    public float SamplingRate => stream.SamplingRate;

    /// <summary>Starts the preparation and returns at once.</summary>
    public void Initialize() => _ = preparation.Value;

    /// <summary>Returns when the stream is prepared.</summary>
    public void InitializeNow()
    {
        if (prepared) return;
        preparation.Value.GetAwaiter().GetResult();
        prepared = true;
        if (destination is { } position) Seek(position);
    }

    public int Read(float[] data, int offset, int count)
    {
        InitializeNow();
        return stream.Read(data, offset, count);
    }

    public void Reset()
    {
        if (prepared) stream.Reset();
        else destination = null;
    }

    public void Seek(int position)
    {
        if (prepared) stream.Seek(position);
        else destination = position;
    }

    public IReadOnlyList<double> GetChannelRMS()
    {
        InitializeNow();
        return stream.GetChannelRMS();
    }

    public IReadOnlyList<PresentationConstraints?> GetPresentationConstraints() => stream.GetPresentationConstraints();

    public void Dispose()
    {
        if (preparation.IsValueCreated) preparation.Value.ContinueWith(_ => stream.Dispose(), TaskScheduler.Default);
        else stream.Dispose();
    }
}
