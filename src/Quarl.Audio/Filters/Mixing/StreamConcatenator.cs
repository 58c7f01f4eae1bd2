/*
 * Leaves the choice of the stream to read to a SourceSequence over the inherited list. Position
 * counts frames across the whole chain and is kept here, so Read and Seek update it alongside the
 * sequence.
 */
namespace Quarl.Audio.Filters;

/// <summary>Plays its streams one after the other. The same stream may come again.</summary>
public class StreamConcatenator : CombiningFilter
{
    private readonly SourceSequence<IQuarlStream, float> sequence;

    public StreamConcatenator(params IQuarlStream[] streams) : this(streams.AsEnumerable()) { }

    /// <summary>
    /// The sequence gets the inherited list, which the base constructor has already filled, and not
    /// the parameter of the same name, which may not allow a second enumeration.
    /// </summary>
    public StreamConcatenator(IEnumerable<IQuarlStream> streams) : base(streams) =>
        sequence = new(this.streams, stream => stream.ChannelSamples);

    /// <summary>The stream that is being read.</summary>
    public int CurrentClipIndex
    {
        get => sequence.Current;
        set => sequence.Current = value;
    }

    /// <summary>The next frame to be read.</summary>
    public int Position { get; set; }

    public override int Read(float[] data, int offset, int count)
    {
        Initialize();
        var read = sequence.Read(data, offset, count);
        // Read counts samples and Position counts frames: 1024 stereo samples advance it by 512.
        Position += read / Channels;
        return read;
    }

    public override void Reset() => Seek(0);

    public override void Seek(int position)
    {
        Position = Math.Max(0, position);
        sequence.Seek(position);
    }

    protected override IReadOnlyList<double> FindChannelRMS() => this.CalculateRMS();

    /// <summary>
    /// Lengths are summed as long because two streams of 1,500,000,000 frames already exceed an
    /// int; IQuarlStream.Length brings the sum back to one.
    /// </summary>
    protected override (int Channels, float SamplingRate, int ChannelSamples) Combine() => (
        Common(stream => stream.Channels, "StreamConcatenator requires all streams have the same channel count."),
        Common(stream => stream.SamplingRate, "StreamConcatenator requires all streams have the same samplingRate."),
        IQuarlStream.Length(streams.Sum(stream => (long)stream.ChannelSamples)));
}
