namespace Quarl.Audio;

/// <summary>The base of streams that make their own samples.</summary>
public abstract class QuarlStream : IQuarlStream
{
    protected bool initialized;

    public abstract int Channels { get; }

    public abstract int TotalSamples { get; }

    public abstract int ChannelSamples { get; }

    public abstract float SamplingRate { get; }

    public abstract IReadOnlyList<double> GetChannelRMS();

    /// <summary>None, unless a stream knows which calibration it stands on.</summary>
    public virtual IReadOnlyList<PresentationConstraints?> GetPresentationConstraints() => new PresentationConstraints?[Channels];

    public void Initialize()
    {
        if (initialized) return;
        initialized = true;
        OnInitialize();
    }

    /// <summary>The one-time preparation; a <see cref="Read"/> that finds it undone calls <see cref="Initialize"/> itself.</summary>
    protected virtual void OnInitialize() { }

    public abstract int Read(float[] data, int offset, int count);

    public abstract void Reset();

    public abstract void Seek(int position);

    public virtual void Dispose() => GC.SuppressFinalize(this);
}

/// <summary>A stream of limited length, held or made in memory.</summary>
public abstract class QuarlAudioClip : QuarlStream
{
    public override float SamplingRate => IQuarlStream.StandardRate;

    /// <summary>Seconds.</summary>
    public float Duration => ChannelSamples / SamplingRate;
}

/// <summary>The base of instruments.</summary>
public abstract class SynthStream : QuarlStream
{
    public sealed override float SamplingRate => IQuarlStream.StandardRate;
}
