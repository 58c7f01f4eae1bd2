using Quarl.Mathematics;

namespace Quarl.Audio;

/// <summary>The vocabulary in which sounds are put together and measured.</summary>
public static partial class QuarlStreamExtensions
{
    private const int BlockSize = 512;

    /// <summary>Seconds.</summary>
    public static double Duration(this IQuarlStream stream) => stream.ChannelSamples / (double)stream.SamplingRate;

    /// <summary>Measures the RMS of each channel by reading the whole stream; NaN when it never ends.</summary>
    public static IReadOnlyList<double> CalculateRMS(this IQuarlStream stream)
    {
        var rms = new double[stream.Channels];
        if (stream.ChannelSamples == 0) return rms;
        if (stream.ChannelSamples == IQuarlStream.Endless)
        {
            Array.Fill(rms, double.NaN);
            return rms;
        }

        stream.Reset();
        var block = new float[BlockSize];
        var heard = 0L;
        while (stream.Read(block, 0, BlockSize) is > 0 and var read)
        {
            heard += read;
            for (var channel = 0; channel < rms.Length; channel++)
            {
                var sum = 0.0;
                for (var i = channel; i < read; i += rms.Length) sum += (double)block[i] * block[i];
                rms[channel] += sum;
            }
        }

        stream.Reset();
        if (heard == 0) return rms;

        // Some streams end earlier than they say. Counting what wasn't heard would make them too loud.
        for (var channel = 0; channel < rms.Length; channel++) rms[channel] = Math.Sqrt(rms[channel] * rms.Length / heard);
        return rms;
    }

    /// <summary>The greatest magnitude of any sample, by reading the whole stream.</summary>
    public static float FindPeak(this IQuarlStream stream)
    {
        if (stream.ChannelSamples == IQuarlStream.Endless)
        {
            throw new StreamCompositionException("An endless stream has no loudest sample. Try truncating.");
        }

        var peak = 0f;
        var block = new float[BlockSize];
        stream.Reset();
        while (stream.Read(block, 0, BlockSize) is > 0 and var read)
        {
            foreach (var sample in block.AsSpan(0, read)) peak = Math.Max(peak, Math.Abs(sample));
        }

        stream.Reset();
        return peak;
    }

    /// <summary>The samples of a mono stream as real parts: all of them, or the first <paramref name="sampleCount"/>.</summary>
    public static Complex64[] ComplexSamples(this IQuarlStream stream, int sampleCount = -1) => ReadComplex(stream, 0, 1, sampleCount);

    /// <summary>The samples of one channel as real parts: all of them, or the first <paramref name="sampleCount"/>.</summary>
    public static Complex64[] ComplexSamples(this IQuarlStream stream, int channelIndex, int sampleCount) =>
        ReadComplex(stream, channelIndex, stream.Channels, sampleCount);

    private static Complex64[] ReadComplex(IQuarlStream stream, int first, int step, int sampleCount)
    {
        var samples = new Complex64[sampleCount == -1 ? stream.ChannelSamples : sampleCount];
        var block = new float[BlockSize];
        var filled = 0;
        stream.Reset();
        while (filled < samples.Length && stream.Read(block, 0, Math.Min(BlockSize, step * (samples.Length - filled))) is > 0 and var read)
        {
            for (var i = first; i < read; i += step) samples[filled++] = block[i];
        }

        stream.Reset();
        return samples;
    }
}
