/*
 * Mixes any number of streams into one by handing them all to Mixing.Read. Its length is that of
 * the longest stream, and its sampling rate that of the first, which the others must match. Reset
 * and Seek pass the same position to every stream, so that they stay in step.
 */
using Quarl.Audio.Filters;
using Quarl.Mathematics;

namespace Quarl.Audio.AnalyticStreams;

/// <summary>Plays its streams at the same time.</summary>
public sealed class AnalyticStreamAdder : AnalyticFilter
{
    private readonly List<IAnalyticStream> streams = [];
    /// <summary>
    /// Working space for Mixing.Read, kept here so that reading doesn't allocate.
    /// </summary>
    private readonly Complex64[] block = new Complex64[512];

    public AnalyticStreamAdder() { }

    public AnalyticStreamAdder(params IAnalyticStream[] streams) => AddStreams(streams);

    public AnalyticStreamAdder(IEnumerable<IAnalyticStream> streams) => AddStreams(streams);

    public override IEnumerable<IAnalyticStream> InternalStreams => streams;

    public override int Samples => streams.Count == 0 ? 0 : streams.Max(stream => stream.Samples);

    public override double SamplingRate => streams.Count == 0 ? IQuarlStream.StandardRate : streams[0].SamplingRate;

    public void AddStream(IAnalyticStream stream) => AddStreams([stream]);

    public void AddStreams(IEnumerable<IAnalyticStream> streams)
    {
        this.streams.AddRange(streams);
        // Checked after adding, because SamplingRate then comes from the first stream in the list.
        // Before that, an empty adder would answer with the standard rate and wrongly refuse
        // streams of another.
        if (this.streams.Exists(stream => stream.SamplingRate != SamplingRate))
        {
            throw new StreamCompositionException("AnalyticStreamAdder requires all streams have the same samplingRate.");
        }
    }

    /// <summary>
    /// A removed stream is no longer among InternalStreams, so disposing the adder doesn't dispose
    /// it; that is left to the caller.
    /// </summary>
    public bool RemoveStream(IAnalyticStream stream) => streams.Remove(stream);

    public override int Read(Complex64[] data, int offset, int count) => Mixing.Read(streams, block, data, offset, count);

    public override void Reset()
    {
        foreach (var stream in streams) stream.Reset();
    }

    public override void Seek(int position)
    {
        foreach (var stream in streams) stream.Seek(position);
    }

    /// <summary>Sounds that have nothing to do with each other add by power.</summary>
    public override double GetRMS() => Math.Sqrt(streams.Sum(stream => Math.Pow(stream.GetRMS(), 2)));

    public override PresentationConstraints? GetPresentationConstraints() => PresentationConstraints.ExtractSetConstraints(streams);
}
