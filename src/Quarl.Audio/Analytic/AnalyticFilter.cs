using Quarl.Mathematics;

namespace Quarl.Audio.AnalyticStreams;

/// <summary>An analytic stream made of others. It owns them: they are prepared before it is, and disposed with it.</summary>
public abstract class AnalyticFilter : IAnalyticStream
{
    private bool initialized;

    public abstract IEnumerable<IAnalyticStream> InternalStreams { get; }

    public abstract int Samples { get; }

    public abstract double SamplingRate { get; }

    public void Initialize()
    {
        if (initialized) return;
        initialized = true;
        foreach (var stream in InternalStreams) stream.Initialize();
        OnInitialize();
    }

    /// <summary>The filter's own one-time preparation.</summary>
    protected virtual void OnInitialize() { }

    public abstract int Read(Complex64[] data, int offset, int count);

    public abstract void Reset();

    public abstract void Seek(int position);

    public abstract double GetRMS();

    public abstract PresentationConstraints? GetPresentationConstraints();

    public virtual void Dispose()
    {
        foreach (var stream in InternalStreams) stream.Dispose();
        GC.SuppressFinalize(this);
    }
}

/// <summary>A filter of one analytic stream. Whatever it doesn't override is as the stream has it.</summary>
public abstract class SimpleAnalyticFilter(IAnalyticStream stream) : AnalyticFilter
{
    protected readonly IAnalyticStream stream = stream;

    public override IEnumerable<IAnalyticStream> InternalStreams => [stream];

    public override int Samples => stream.Samples;

    public override double SamplingRate => stream.SamplingRate;

    public override void Reset() => stream.Reset();

    public override void Seek(int position) => stream.Seek(position);

    public override double GetRMS() => stream.GetRMS();

    public override PresentationConstraints? GetPresentationConstraints() => stream.GetPresentationConstraints();
}
