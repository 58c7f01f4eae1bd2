/*
 * Keeps a list of inner streams together with the format, length and RMS of their combination.
 * Every change to the list must be followed by UpdateStats, which drops the cached RMS and has the
 * subclass check and describe the streams in Combine. The RMS is only worked out by FindChannelRMS
 * when it is next asked for. Reset and Seek go to each stream in the list unless a subclass
 * overrides them.
 */
namespace Quarl.Audio.Filters;

/// <summary>A filter of any number of streams, which have to go together.</summary>
public abstract class CombiningFilter : QuarlFilter
{
    protected readonly List<IQuarlStream> streams = [];
    private IReadOnlyList<double>? channelRMS;
    private int channels = 1;
    private int channelSamples;
    private float samplingRate = IQuarlStream.StandardRate;

    private protected CombiningFilter() { }

    /// <summary>
    /// This calls the subclass's Combine before the subclass's constructor body has run, so Combine
    /// must not rely on anything assigned there.
    /// </summary>
    private protected CombiningFilter(IEnumerable<IQuarlStream> streams) => AddStreams(streams);

    public override IEnumerable<IQuarlStream> InternalStreams => streams;

    public override int Channels => channels;

    public override int ChannelSamples => channelSamples;

    public override float SamplingRate => samplingRate;

    public void AddStream(IQuarlStream stream) => AddStreams([stream]);

    public void AddStreams(IEnumerable<IQuarlStream> streams)
    {
        this.streams.AddRange(streams);
        UpdateStats();
    }

    public override void Reset()
    {
        foreach (var stream in streams) stream.Reset();
    }

    public override void Seek(int position)
    {
        foreach (var stream in streams) stream.Seek(position);
    }

    public override IReadOnlyList<double> GetChannelRMS() => channelRMS ??= FindChannelRMS();

    /// <summary>
    /// The single null for an empty list matches the one channel that UpdateStats sets in that
    /// case.
    /// </summary>
    public override IReadOnlyList<PresentationConstraints?> GetPresentationConstraints() =>
        streams.Count == 0 ? [null] : PresentationConstraints.ExtractSetConstraintsChannelwise(streams);

    protected abstract IReadOnlyList<double> FindChannelRMS();

    /// <summary>What becomes of the streams, or an exception if they don't go together.</summary>
    protected abstract (int Channels, float SamplingRate, int ChannelSamples) Combine();

    /// <summary>The value that all streams have, or an exception with the complaint.</summary>
    protected T Common<T>(Func<IQuarlStream, T> property, string complaint) where T : notnull
    {
        // Needs at least one stream. UpdateStats ensures this by calling Combine only when the
        // list isn't empty.
        var value = property(streams[0]);
        return streams.TrueForAll(stream => value.Equals(property(stream))) ? value : throw new StreamCompositionException(complaint);
    }

    protected void UpdateStats()
    {
        channelRMS = null;
        (channels, samplingRate, channelSamples) = streams.Count == 0 ? (1, IQuarlStream.StandardRate, 0) : Combine();
    }
}
