namespace Quarl.Audio.Envelopes;

/// <summary>Half a raised cosine that opens (rises to 1) or closes (falls from 1); alpha is the middle between its ends.</summary>
public sealed class CosineEnvelope(int samples, bool open, double alpha) : QuarlEnvelopeStream(samples)
{
    private const double Hann = 0.5;
    private const double Hamming = 0.54;

    public CosineEnvelope(double duration, bool open, double alpha) : this(SamplesOf(duration), open, alpha)
    {
    }

    public static CosineEnvelope HannWindow(double duration, bool open) => new(duration, open, Hann);

    public static CosineEnvelope HannWindow(int samples, bool open) => new(samples, open, Hann);

    public static CosineEnvelope HammingWindow(double duration, bool open) => new(duration, open, Hamming);

    public static CosineEnvelope HammingWindow(int samples, bool open) => new(samples, open, Hamming);

    protected override double ValueAt(int position)
    {
        // A ramp of one value has no slope: it is the top.
        if (Samples == 1) return 1;
        var angle = Math.PI * position / (Samples - 1);
        return alpha - (1 - alpha) * Math.Cos(open ? angle : angle + Math.PI);
    }
}
