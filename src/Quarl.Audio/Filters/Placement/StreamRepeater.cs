/*
 * Fills each request by resetting the source whenever it runs out, and keeps no position of its
 * own: the place in the source is the only state, and Seek finds it by wrapping.
 */
using Quarl.Mathematics;

namespace Quarl.Audio.Filters;

/// <summary>Plays a finite stream over and over.</summary>
public class StreamRepeater : ReshapingFilter
{
    public StreamRepeater(IQuarlStream stream) : base(stream, TransformRMSBehavior.Passthrough)
    {
        if (stream.ChannelSamples == IQuarlStream.Endless)
        {
            throw new StreamCompositionException("Cannot apply a StreamRepeater to an infinite stream.");
        }
    }

    public override int ChannelSamples => IQuarlStream.Endless;

    public override int Read(float[] data, int offset, int count)
    {
        var delivered = 0;
        var rewound = false;
        while (delivered < count)
        {
            // With 3 samples in the source, a request for 7 takes 3, resets, takes 3, resets and
            // takes 1.
            var read = stream.Read(data, offset + delivered, count - delivered);
            if (read == 0)
            {
                // Nothing right after the beginning either: the stream is empty.
                if (rewound) break;
                stream.Reset();
            }

            rewound = read == 0;
            delivered += read;
        }

        return delivered;
    }

    public override void Seek(int position)
    {
        // Frame 10 of a repeated sound of 4 frames is its frame 2; an empty source has no length
        // to wrap by.
        if (stream.ChannelSamples > 0) stream.Seek(GeneralMath.Mod(position, stream.ChannelSamples));
    }
}
