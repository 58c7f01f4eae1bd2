/*
 * Plays a sum of tones from a buffer that starts at the first sample and is rendered in growing
 * lengths as reading gets further. Read enlarges the buffer if need be, copies from it and moves
 * the position; Reset and Seek move the position alone and keep what is rendered. The level comes
 * from the tones or from the samples, as the caller chose.
 */
using Quarl.Mathematics;

namespace Quarl.Audio.Synthesis;

/// <summary>A sum of many tones, of which no more is made than is heard.</summary>
public sealed class SingleFrequencyDomainToneComposer(
    IEnumerable<ComplexCarrierTone> carrierTones, int sampleCount, TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Passthrough)
    : QuarlAudioClip
{
    private const int FirstFrame = 1024;

    /// <summary>
    /// Enumerated once and kept, because each longer rendering needs the tones again.
    /// </summary>
    private readonly ComplexCarrierTone[] carrierTones = ToneSum.Audible(carrierTones);
    private float[] samples = [];
    private int position;

    public SingleFrequencyDomainToneComposer(
        IEnumerable<ComplexCarrierTone> carrierTones, double duration, TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Passthrough)
        : this(carrierTones, (int)Math.Ceiling(IQuarlStream.StandardRate * duration), rmsBehavior)
    {
    }

    public override int Channels => 1;

    public override int TotalSamples => sampleCount;

    public override int ChannelSamples => sampleCount;

    public override int Read(float[] data, int offset, int count)
    {
        var read = Math.Clamp(sampleCount - position, 0, count);
        // Reads of 480 from a long sound first render 1024 samples; the third needs 1440 and
        // renders 2880, again from the beginning, so position stays a valid index.
        if (samples.Length < position + read)
        {
            // Each time at least twice as long as before: a whole sound takes few transforms, and its first moments a small one.
            samples = ToneSum.Render(carrierTones, Math.Min(sampleCount, Math.Max(FirstFrame, 2 * (position + read))));
        }

        Array.Copy(samples, position, data, offset, read);
        position += read;
        return read;
    }

    public override void Reset() => position = 0;

    public override void Seek(int position) => this.position = GeneralMath.Clamp(position, 0, sampleCount);

    public override IReadOnlyList<double> GetChannelRMS() => rmsBehavior switch
    {
        TransformRMSBehavior.Passthrough => [carrierTones.RootMeanSquare()],
        TransformRMSBehavior.Recalculate => this.CalculateRMS(),
        _ => throw new InvalidOperationException($"Unexpected rmsBehavior: {rmsBehavior}"),
    };
}
