/*
 * Turns complex samples into a mono stream of floats. The base class does the reading and passes
 * everything else on to the analytic stream, which it also disposes; a derived class only decides,
 * in Hear, which number a sample becomes.
 */
using Quarl.Mathematics;

namespace Quarl.Audio.AnalyticStreams;

/// <summary>Makes an analytic stream audible, sample by sample.</summary>
public abstract class AnalyticStreamReader(IAnalyticStream stream) : IQuarlStream
{
    private readonly Complex64[] block = new Complex64[512];

    public int Channels => 1;

    public int TotalSamples => stream.Samples;

    /// <summary>
    /// Equal to TotalSamples, as there is only one channel.
    /// </summary>
    public int ChannelSamples => stream.Samples;

    public float SamplingRate => (float)stream.SamplingRate;

    /// <summary>What is heard of a sample.</summary>
    protected abstract double Hear(Complex64 sample);

    public void Initialize() => stream.Initialize();

    public int Read(float[] data, int offset, int count)
    {
        var delivered = 0;
        while (delivered < count)
        {
            // Asks for no more than is still missing, so nothing is read and then lost: a count of
            // 1200 takes blocks of 512, 512 and 176.
            var read = stream.Read(block, 0, Math.Min(block.Length, count - delivered));
            // Only an empty read means the end; after a short one the loop asks again.
            if (read == 0) break;
            for (var i = 0; i < read; i++) data[offset + delivered++] = (float)Hear(block[i]);
        }

        return delivered;
    }

    public void Reset() => stream.Reset();

    public void Seek(int position) => stream.Seek(position);

    public IReadOnlyList<double> GetChannelRMS() => [stream.GetRMS()];

    public IReadOnlyList<PresentationConstraints?> GetPresentationConstraints() => [stream.GetPresentationConstraints()];

    public void Dispose()
    {
        stream.Dispose();
        GC.SuppressFinalize(this);
    }
}

/// <summary>The sound of an analytic stream: its real part.</summary>
public sealed class QuarlStreamConverter(IAnalyticStream stream) : AnalyticStreamReader(stream)
{
    protected override double Hear(Complex64 sample) => sample.Real;
}

/// <summary>The envelope of an analytic stream: its magnitude.</summary>
public sealed class AnalyticStreamEnvelopeConverter(IAnalyticStream stream) : AnalyticStreamReader(stream)
{
    /// <summary>
    /// Never negative, and unchanged when the phase is turned.
    /// </summary>
    protected override double Hear(Complex64 sample) => sample.Magnitude;
}
