namespace Quarl.Audio.Filters;

/// <summary>A filter of one stream. Whatever it doesn't override is as the stream has it.</summary>
public abstract class SimpleQuarlFilter(IQuarlStream stream) : QuarlFilter
{
    protected IQuarlStream stream = stream;

    public override IEnumerable<IQuarlStream> InternalStreams => [stream];

    public override int Channels => stream.Channels;

    public override int ChannelSamples => stream.ChannelSamples;

    public override float SamplingRate => stream.SamplingRate;

    public override void Reset() => stream.Reset();

    public override void Seek(int position) => stream.Seek(position);

    public override IReadOnlyList<double> GetChannelRMS() => ForEachChannel(stream.GetChannelRMS());

    public override IReadOnlyList<PresentationConstraints?> GetPresentationConstraints() =>
        ForEachChannel(stream.GetPresentationConstraints());

    /// <summary>The stream itself, if it has the channels that the filter works on.</summary>
    protected static IQuarlStream Require(int channels, IQuarlStream stream, string complaint) =>
        stream.Channels == channels ? stream : throw new StreamCompositionException(complaint);

    /// <summary>What the only channel of the source says holds for every channel that is made of it.</summary>
    protected IReadOnlyList<T> ForEachChannel<T>(IReadOnlyList<T> values) =>
        values.Count == Channels ? values : [.. Enumerable.Repeat(values[0], Channels)];
}
