using Quarl.Host;

namespace Quarl.Audio;

public static partial class QuarlStreamExtensions
{
    /// <summary>The whole stream in memory; the first ten seconds of an endless one.</summary>
    public static SimpleAudioClip Cache(this IQuarlStream stream)
    {
        if (stream.ChannelSamples == IQuarlStream.Endless)
        {
            Log.Error("Tried to cache infinite stream. Truncating to 10 seconds");
            stream = stream.Truncate(10.0);
        }

        var samples = new float[stream.TotalSamples];
        stream.Reset();
        stream.Read(samples, 0, samples.Length);
        stream.Reset();
        return new(samples, stream.Channels);
    }

    /// <summary>The whole stream in memory, for one that may not be as long as it says. It has to end.</summary>
    public static SimpleAudioClip SafeCache(this IQuarlStream stream)
    {
        var samples = new List<float>();
        var block = new float[BlockSize];
        stream.Reset();
        while (stream.Read(block, 0, BlockSize) is > 0 and var read) samples.AddRange(block.AsSpan(0, read));
        stream.Reset();
        return new([.. samples], stream.Channels);
    }

    /// <summary>Centres all streams in the length of the longest, or in a longer time in seconds.</summary>
    public static IEnumerable<IQuarlStream> EqualizeAndCenter(this IEnumerable<IQuarlStream> streams, double minimumDuration = 0)
    {
        IQuarlStream[] all = [.. streams];
        var duration = Math.Max(all.Max(stream => stream.Duration()), minimumDuration);
        foreach (var stream in all) yield return stream.Center(duration);
    }
}
