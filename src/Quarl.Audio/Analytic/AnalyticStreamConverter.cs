using Quarl.Audio.Filters;
using Quarl.Mathematics;

namespace Quarl.Audio.AnalyticStreams;

/// <summary>
/// Finds the quadrature companion of a mono sound. Two filters turn its phases by an eighth of a period, one forward and one
/// back, and delay it by 64 samples: so the real part has the source's envelope and frequencies, but not its samples.
/// </summary>
public sealed class AnalyticStreamConverter : IAnalyticStream
{
    private const int FilterLength = 129;

    private readonly IQuarlStream stream;
    private readonly IQuarlStream convStream;
    private readonly float[] pairs = new float[512];

    public AnalyticStreamConverter(IQuarlStream stream)
    {
        this.stream = stream;
        var filter = QuadratureFilter();
        convStream = new MultiConvolutionFilter(stream, filter, [.. filter.Reverse()]);
    }

    public int Samples => stream.ChannelSamples;

    public double SamplingRate => stream.SamplingRate;

    public void Initialize() => convStream.Initialize();

    /// <summary>The filters ring on for 128 samples after the end of the source.</summary>
    public int Read(Complex64[] data, int offset, int count)
    {
        var delivered = 0;
        while (delivered < count)
        {
            var read = convStream.Read(pairs, 0, Math.Min(pairs.Length, 2 * (count - delivered)));
            if (read == 0) break;
            for (var i = 0; i < read; i += 2) data[offset + delivered++] = new(pairs[i], pairs[i + 1]);
        }

        return delivered;
    }

    public void Reset() => convStream.Reset();

    public void Seek(int position) => convStream.Seek(Math.Clamp(position, 0, Samples));

    public double GetRMS() => stream.GetChannelRMS()[0];

    public PresentationConstraints? GetPresentationConstraints() => stream.GetPresentationConstraints()[0];

    public void Dispose() => convStream.Dispose();

    /// <summary>
    /// Passes all but the lowest and highest frequencies an eighth of a period late. The edges of the band are half a cosine
    /// wide, which lets the filter die away soon.
    /// </summary>
    private static double[] QuadratureFilter()
    {
        // As parts of the sampling rate.
        const double low = 0.00125;
        const double high = 0.49875;
        const double halfEdge = 0.00125;

        var filter = new double[FilterLength];
        for (var i = 0; i < filter.Length; i++)
        {
            var angle = 2 * Math.PI * (i - FilterLength / 2);
            var taper = Math.Cos(halfEdge * angle) / (1 - Math.Pow(2 * halfEdge * angle / Math.PI, 2));
            filter[i] = angle == 0
                ? -2 * Math.Sin(Math.PI / 4) * (high - low)
                : -2 * taper / angle * (Math.Sin(high * angle + Math.PI / 4) - Math.Sin(low * angle + Math.PI / 4));
        }

        // Lower than the formula has them, the outermost taps end the filter more softly.
        filter[0] = filter[^1] = Math.Sqrt(2) / 800;
        return filter;
    }
}
