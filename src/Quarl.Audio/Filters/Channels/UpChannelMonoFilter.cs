namespace Quarl.Audio.Filters;

/// <summary>Copies a mono sound to any number of channels.</summary>
public class UpChannelMonoFilter(IQuarlStream source, int channelCount)
    : GainFilter(Require(1, source, "UpChannelMonoFilter inner stream must have only one channel."), channelCount)
{
    protected override float[] FindGains() => [.. Enumerable.Repeat(1f, Channels)];
}
