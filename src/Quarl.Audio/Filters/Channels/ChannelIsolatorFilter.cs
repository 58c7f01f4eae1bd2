/*
 * Picks one channel out of an interleaved stream by reading whole frames into a block and keeping
 * one sample of each.
 */
namespace Quarl.Audio.Filters;

/// <summary>One channel of a stream.</summary>
public class ChannelIsolatorFilter : SimpleQuarlFilter
{
    private readonly float[] block = new float[512];
    private readonly int channelIndex;

    public ChannelIsolatorFilter(IQuarlStream stream, int channelIndex) : base(stream)
    {
        if (channelIndex >= stream.Channels) throw new StreamCompositionException("ChannelIsolatorFilter channel index out of range.");
        this.channelIndex = channelIndex;
    }

    public override int Channels => 1;

    public override int Read(float[] data, int offset, int count)
    {
        var channels = stream.Channels;
        // Rounded down to whole frames, so that each read starts at channel 0 and channelIndex
        // fits the block: 3 channels give 170 frames, or 510 samples.
        var framesPerBlock = block.Length / channels;
        var delivered = 0;
        while (delivered < count)
        {
            // The count is in samples of one channel, so the source is asked for that many frames.
            // A short read only leads to another; 0 ends the loop.
            var read = stream.Read(block, 0, channels * Math.Min(framesPerBlock, count - delivered));
            if (read == 0) break;
            for (var i = channelIndex; i < read; i += channels) data[offset + delivered++] = block[i];
        }

        return delivered;
    }

    public override IReadOnlyList<double> GetChannelRMS() => [stream.GetChannelRMS()[channelIndex]];

    public override IReadOnlyList<PresentationConstraints?> GetPresentationConstraints() =>
        [stream.GetPresentationConstraints()[channelIndex]];
}
