/*
 * Gives GainFilter a gain of 1 or 0 for each ear, and it spreads the mono source over both
 * channels accordingly.
 */
using Quarl.Host;

namespace Quarl.Audio.Filters;

/// <summary>Makes a mono sound stereo, for one ear or for both.</summary>
public class StreamSelectiveUpChanneler(IQuarlStream source, AudioChannel channels)
    : GainFilter(Require(1, source, "StreamSelectiveUpChanneler inner stream must have only one channel."), 2)
{
    private readonly AudioChannel side = Known(channels);

    public override IReadOnlyList<PresentationConstraints?> GetPresentationConstraints()
    {
        var constraint = stream.GetPresentationConstraints()[0];
        // The silent ear gets null, as it presents nothing to constrain.
        return [side == AudioChannel.Right ? null : constraint, side == AudioChannel.Left ? null : constraint];
    }

    /// <summary>
    /// Left is [1, 0], Right [0, 1] and Both [1, 1].
    /// </summary>
    protected override float[] FindGains() => [side == AudioChannel.Right ? 0 : 1, side == AudioChannel.Left ? 0 : 1];

    private static AudioChannel Known(AudioChannel channel)
    {
        // A number cast to the enum without a name there is logged and heard on both sides,
        // instead of failing.
        if (Enum.IsDefined(channel)) return channel;
        Log.Error($"Unexpected AudioChannel: {channel}");
        return AudioChannel.Both;
    }
}
