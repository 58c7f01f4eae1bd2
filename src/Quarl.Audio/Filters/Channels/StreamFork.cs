/*
 * Feeds two branches from one SharedSource, which keeps what one has heard until the other has
 * heard it too. The fork is reader 0 and InternalStreamFork reader 1, so reading or seeking on one
 * leaves the other's position alone.
 */
namespace Quarl.Audio.Filters;

/// <summary>Lets one stream feed two branches. The fork itself is the first, <see cref="ForkedStream"/> the second.</summary>
public class StreamFork : ReshapingFilter
{
    private readonly SharedSource<float> source;

    public StreamFork(IQuarlStream stream) : base(stream, TransformRMSBehavior.Passthrough)
    {
        // SharedSource starts counting at frame 0, so the stream has to stand there first.
        stream.Reset();
        source = new(stream, stream.Channels);
        ForkedStream = new InternalStreamFork(this);
    }

    public StreamFork(IQuarlStream stream, out IQuarlStream forkedStream) : this(stream) => forkedStream = ForkedStream;

    public IQuarlStream ForkedStream { get; }

    public override int Read(float[] data, int offset, int count) => source.Read(0, data, offset, count);

    public override void Reset() => Seek(0);

    public override void Seek(int position) => source.Seek(0, position);

    protected override void SeekAgain() => source.SeekAgain();

    private sealed class InternalStreamFork(StreamFork parent) : SimpleQuarlFilter(parent.stream)
    {
        public override int Read(float[] data, int offset, int count) => parent.source.Read(1, data, offset, count);

        public override void Reset() => Seek(0);

        public override void Seek(int position) => parent.source.Seek(1, position);

        /// <summary>
        /// Taken from the fork, so that both branches report the same level.
        /// </summary>
        public override IReadOnlyList<double> GetChannelRMS() => parent.GetChannelRMS();
    }
}
