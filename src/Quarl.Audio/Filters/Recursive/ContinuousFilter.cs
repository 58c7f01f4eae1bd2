/*
 * Reads the sound and its envelope side by side in blocks, and for each pair sets the coefficients
 * with UpdateCoefficients before ProcessSample applies them. The section remembers the recent
 * sound, so Reset and Seek clear it while moving both sources. The coefficients outlive that, as
 * they depend only on the last envelope value, which is kept with them.
 */
using Quarl.Audio.Envelopes;

namespace Quarl.Audio.Filters;

/// <summary>
/// A second-order filter of a mono sound whose frequency follows an envelope: from <c>freqLB</c> at -1 to <c>freqUB</c>
/// at +1. The shorter of the two ends it.
/// </summary>
public class ContinuousFilter : ReshapingFilter
{
    /// <summary>
    /// MAX is only the upper bound for the check in the constructor. A new type goes before it and
    /// needs its own case in UpdateCoefficients, where whatever is left becomes a band-pass.
    /// </summary>
    public enum FilterType { HighPass, LowPass, BandPass, MAX }

    private readonly IQuarlEnvelopeStream filterEnvelope;
    private readonly FilterType filterType;
    private readonly double qFactor;
    private readonly double middle;
    private readonly double halfRange;
    private readonly float[] envelope = new float[512];
    private BiQuadCoefficients coefficients;
    private BiQuadSection section;
    /// <summary>
    /// Not a number equals nothing, so the first envelope value sets the coefficients; after that,
    /// a repeated value skips the work.
    /// </summary>
    private float lastFilterSample = float.NaN;

    public ContinuousFilter(
        IQuarlStream stream, IQuarlEnvelopeStream filterEnvelope, FilterType filterType, double freqLB, double freqUB,
        double qFactor = double.NaN, TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Recalculate)
        : base(
            Require(1, stream, $"ContinuousFilter expects a mono stream. Received a stream with {stream.Channels} channels,"),
            rmsBehavior)
    {
        if (filterType is < 0 or >= FilterType.MAX) throw new ArgumentException($"Unrecognized FilterType: {filterType}");
        this.filterEnvelope = filterEnvelope;
        this.filterType = filterType;
        this.qFactor = qFactor;
        // These are the centre and half the width of the range, as angles. From 200 to 1000 Hz, an
        // envelope at 0 gives 600 Hz and at 0.5 gives 800 Hz.
        middle = Math.PI * (freqLB + freqUB) / (2 * stream.SamplingRate);
        halfRange = Math.PI * (freqUB - freqLB) / (2 * stream.SamplingRate);
        ChannelSamples = Math.Min(stream.ChannelSamples, filterEnvelope.Samples);
    }

    public override int ChannelSamples { get; }

    protected override void OnInitialize() => filterEnvelope.Initialize();

    public override int Read(float[] data, int offset, int count)
    {
        // The envelope has to be initialized before it is read; once that is done, this returns at
        // once.
        Initialize();
        var delivered = 0;
        while (delivered < count)
        {
            var read = stream.Read(data, offset + delivered, Math.Min(envelope.Length, count - delivered));
            // The envelope's count replaces the sound's, so samples without an envelope value are
            // not delivered.
            if (read > 0) read = filterEnvelope.Read(envelope, 0, read);
            if (read == 0) break;
            for (var i = 0; i < read; i++)
            {
                UpdateCoefficients(envelope[i]);
                data[offset + delivered + i] = ProcessSample(data[offset + delivered + i]);
            }

            delivered += read;
        }

        return delivered;
    }

    public void UpdateCoefficients(float filterSample)
    {
        filterSample = Math.Clamp(filterSample, -1, 1);
        if (filterSample == lastFilterSample) return;
        lastFilterSample = filterSample;
        var angle = middle + halfRange * filterSample;
        coefficients = filterType switch
        {
            FilterType.HighPass => BiQuadCoefficients.HighPass(angle, qFactor),
            FilterType.LowPass => BiQuadCoefficients.LowPass(angle, qFactor),
            _ => BiQuadCoefficients.BandPass(angle, qFactor),
        };
    }

    /// <summary>
    /// Until UpdateCoefficients has run, the coefficients are all zero and the result is silence.
    /// </summary>
    public float ProcessSample(float sample) => section.Process(sample, coefficients);

    public override void Reset()
    {
        section = default;
        stream.Reset();
        filterEnvelope.Reset();
    }

    public override void Seek(int position)
    {
        section = default;
        stream.Seek(position);
        filterEnvelope.Seek(position);
    }
}
