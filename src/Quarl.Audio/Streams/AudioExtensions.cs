/*
 * Swaps left and right and leaves Both as it is, so flipping a defined channel twice gives it
 * back.
 */
using Quarl.Host;

namespace Quarl.Audio.Extensions;

public static class AudioExtensions
{
    /// <summary>The channel of the other ear.</summary>
    public static AudioChannel Flip(this AudioChannel channel)
    {
        switch (channel)
        {
            case AudioChannel.Left: return AudioChannel.Right;
            case AudioChannel.Right: return AudioChannel.Left;
            case AudioChannel.Both: return AudioChannel.Both;
            // A number cast to the enum ends here, logged, not thrown.
            default:
                Log.Error($"Unrecognized AudioChannel: {channel}");
                return AudioChannel.Both;
        }
    }
}
