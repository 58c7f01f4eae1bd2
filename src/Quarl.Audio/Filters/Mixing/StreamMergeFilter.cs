/*
 * Interleaves mono streams, so that the sample of stream c in frame f lands at index f * channels
 * + c. Read takes a block from each stream in turn and spreads it over the output. Combine demands
 * mono streams of equal rate and length; SafeMerge evens out the lengths first, so that streams of
 * different length can pass that check.
 */
namespace Quarl.Audio.Filters;

/// <summary>Makes each of its mono streams a channel of its own.</summary>
public class StreamMergeFilter : CombiningFilter
{
    private readonly float[] block = new float[512];

    public StreamMergeFilter() { }

    public StreamMergeFilter(params IQuarlStream[] streams) : base(streams) { }

    public StreamMergeFilter(IEnumerable<IQuarlStream> streams) : base(streams) { }

    /// <summary>
    /// Follows the list directly, so it is 0 when there are no streams, where the base class would
    /// say 1.
    /// </summary>
    public override int Channels => streams.Count;

    /// <summary>Merges streams of any length: silence follows the shorter ones.</summary>
    public static StreamMergeFilter SafeMerge(params IQuarlStream[] streams)
    {
        // With lengths of 300 and 500 frames, the first stream gets 200 frames of silence after it
        // and the second gets none. Equal lengths need no wrapping.
        var longest = streams.Max(stream => stream.ChannelSamples);
        return streams.All(stream => stream.ChannelSamples == longest)
            ? new(streams)
            : new(streams.Select(stream => new StreamCenterer(stream, 0, longest - stream.ChannelSamples)));
    }

    /// <inheritdoc cref="SafeMerge(IQuarlStream[])"/>
    public static StreamMergeFilter SafeMerge(IEnumerable<IQuarlStream> streams) => SafeMerge(streams.ToArray());

    public override int Read(float[] data, int offset, int count)
    {
        Initialize();
        var channels = streams.Count;
        // Only whole frames are delivered: a count of 1000 with three channels gives 333 frames,
        // or 999 samples. The test for zero avoids a division by zero.
        var frames = channels == 0 ? 0 : count / channels;
        // Streams write only the samples they have, so the gaps of one that delivers less must
        // already be silent.
        Array.Clear(data, offset, frames * channels);
        var delivered = 0;
        while (delivered < frames)
        {
            var longest = 0;
            for (var channel = 0; channel < channels; channel++)
            {
                var read = streams[channel].Read(block, 0, Math.Min(block.Length, frames - delivered));
                // For example, with two channels and 512 frames delivered, the first sample of
                // channel 1 goes to offset + 1025.
                for (var i = 0; i < read; i++) data[offset + (delivered + i) * channels + channel] = block[i];
                longest = Math.Max(longest, read);
            }

            // One stream running dry doesn't end the loop; it stops early only when none delivers
            // anything.
            if (longest == 0) break;
            delivered += longest;
        }

        return delivered * channels;
    }

    public override IReadOnlyList<PresentationConstraints?> GetPresentationConstraints() =>
        [.. streams.Select(stream => stream.GetPresentationConstraints()[0])];

    protected override IReadOnlyList<double> FindChannelRMS() => [.. streams.Select(stream => stream.GetChannelRMS()[0])];

    protected override (int Channels, float SamplingRate, int ChannelSamples) Combine()
    {
        if (streams.Exists(stream => stream.Channels != 1))
        {
            throw new StreamCompositionException("StreamMergeFilter requires all streams have one channel each.");
        }

        return (
            streams.Count,
            Common(stream => stream.SamplingRate, "StreamMergeFilter requires all streams have the same samplingRate."),
            Common(stream => stream.ChannelSamples, "StreamMergeFilter requires all streams have the same number of samples."));
    }
}
