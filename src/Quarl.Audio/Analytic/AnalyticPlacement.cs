using Quarl.Audio.Filters;
using Quarl.Host;
using Quarl.Mathematics;

namespace Quarl.Audio.AnalyticStreams;

/// <summary>Puts a stream in the middle of a longer silence.</summary>
public sealed class AnalyticStreamCenterer : SimpleAnalyticFilter
{
    private readonly PlacedSource<Complex64> source;

    /// <summary>The result lasts <paramref name="totalDuration"/> seconds, rounded up; an odd sample goes before the sound.</summary>
    public AnalyticStreamCenterer(IAnalyticStream stream, double totalDuration)
        : this(stream, Math.Max(0, (int)Math.Ceiling(stream.SamplingRate * totalDuration) - stream.Samples)) { }

    public AnalyticStreamCenterer(IAnalyticStream stream, int preDelaySamples, int postDelaySamples) : base(stream)
    {
        source = new(stream, 1, new(preDelaySamples, 0, stream.Samples, postDelaySamples));
        Reset();
    }

    private AnalyticStreamCenterer(IAnalyticStream stream, int silence) : this(stream, silence - silence / 2, silence / 2) { }

    public override int Samples => source.Placement.Length;

    public override int Read(Complex64[] data, int offset, int count)
    {
        var read = source.Read(data, offset, count);
        if (read == count || source.Position >= Samples) return read;
        Log.Warning("Didn't finish reading expected samples and hit the end.");
        source.Position = source.Placement.SourceEnd;
        return read + source.Read(data, offset + read, count - read);
    }

    public override void Reset() => source.Reset();

    public override void Seek(int position) => source.Seek(position);
}

/// <summary>Fades a stream in and out, so that it starts and stops without a click.</summary>
public sealed class AnalyticStreamWindower : SimpleAnalyticFilter
{
    private readonly PlacedSource<Complex64> source;
    private readonly Ramps ramps;
    private readonly TransformRMSBehavior rmsBehavior;
    private double channelRMS = double.NaN;

    /// <param name="stream">The source.</param>
    /// <param name="function">The shape of the ramps.</param>
    /// <param name="totalDuration">How many seconds to keep; not a number keeps all.</param>
    /// <param name="smoothingSamples">The length of a ramp.</param>
    /// <param name="sampleOffset">How many samples to leave out at the start.</param>
    /// <param name="rmsBehavior">What to answer when asked for the RMS.</param>
    public AnalyticStreamWindower(
        IAnalyticStream stream, Windowing.Function function, double totalDuration, int smoothingSamples, int sampleOffset,
        TransformRMSBehavior rmsBehavior) : base(stream)
    {
        var limit = double.IsNaN(totalDuration) ? IQuarlStream.Endless : (int)(stream.SamplingRate * totalDuration);
        source = new(stream, 1, Placement.Cut(stream.Samples, sampleOffset, limit));
        ramps = Ramps.Symmetric(function, smoothingSamples, Samples);
        this.rmsBehavior = rmsBehavior;
        Reset();
    }

    public override int Samples => source.Placement.Length;

    /// <summary>The next sample to be read.</summary>
    public int Position
    {
        get => source.Position;
        set => source.Position = value;
    }

    public override int Read(Complex64[] data, int offset, int count)
    {
        var position = Position;
        var read = source.Read(data, offset, count);
        ramps.Apply(position, data.AsSpan(offset, read));
        return read;
    }

    public override void Reset() => source.Reset();

    public override void Seek(int position) => source.Seek(position);

    public override double GetRMS()
    {
        if (!double.IsNaN(channelRMS)) return channelRMS;
        channelRMS = rmsBehavior switch
        {
            TransformRMSBehavior.Recalculate => this.CalculateRMS(),
            TransformRMSBehavior.Passthrough => stream.GetRMS(),
            _ => throw new InvalidOperationException($"Unexpected rmsBehavior: {rmsBehavior}"),
        };
        if (double.IsNaN(channelRMS)) channelRMS = this.CalculateRMS();
        Seek(Position);
        return channelRMS;
    }
}
