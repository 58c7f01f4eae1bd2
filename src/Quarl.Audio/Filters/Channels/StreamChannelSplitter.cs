namespace Quarl.Audio.Filters;

/// <summary>Splits a stereo stream. The splitter itself is the left channel, <see cref="SplitStream"/> the right one.</summary>
public class StreamChannelSplitter : ChannelIsolatorFilter
{
    public StreamChannelSplitter(IQuarlStream stream) : this(new StreamFork(Require(
        2, stream, $"StreamChannelSplitter expects to receive stereo streams. Input stream had {stream.Channels} channels.")))
    { }

    public StreamChannelSplitter(IQuarlStream stream, out IQuarlStream splitStream) : this(stream) => splitStream = SplitStream;

    private StreamChannelSplitter(StreamFork fork) : base(fork, 0) => SplitStream = new ChannelIsolatorFilter(fork.ForkedStream, 1);

    public IQuarlStream SplitStream { get; }
}
