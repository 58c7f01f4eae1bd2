namespace Quarl.Audio.Tests;

internal static class Reading
{
    /// <summary>All that a stream has left, read in blocks that fit nothing.</summary>
    public static float[] ReadAll(this IQuarlStream stream)
    {
        var samples = new List<float>();
        var block = new float[300 * stream.Channels];
        while (stream.Read(block, 0, block.Length) is > 0 and var read) samples.AddRange(block.AsSpan(0, read));
        return [.. samples];
    }

    public static float[] ReadNext(this ISampleSource<float> stream, int count)
    {
        var samples = new float[count];
        return samples[..stream.Read(samples, 0, count)];
    }
}
