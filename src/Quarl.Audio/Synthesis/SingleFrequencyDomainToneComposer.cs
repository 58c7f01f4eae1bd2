namespace Quarl.Audio.Synthesis;

/// <summary>A sum of many tones, made in one transform.</summary>
public sealed class SingleFrequencyDomainToneComposer(
    IEnumerable<ComplexCarrierTone> carrierTones, int sampleCount, TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Passthrough)
    : MemoryClip(1, sampleCount)
{
    private readonly ComplexCarrierTone[] carrierTones = ToneSum.Audible(carrierTones);

    public SingleFrequencyDomainToneComposer(
        IEnumerable<ComplexCarrierTone> carrierTones, double duration, TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Passthrough)
        : this(carrierTones, FramesOf(duration), rmsBehavior)
    {
    }

    protected override float[] Render() => ToneSum.Render(carrierTones, ChannelSamples);

    public override IReadOnlyList<double> GetChannelRMS() => rmsBehavior switch
    {
        TransformRMSBehavior.Passthrough => [carrierTones.RootMeanSquare()],
        TransformRMSBehavior.Recalculate => base.GetChannelRMS(),
        _ => throw new InvalidOperationException($"Unexpected rmsBehavior: {rmsBehavior}"),
    };
}
