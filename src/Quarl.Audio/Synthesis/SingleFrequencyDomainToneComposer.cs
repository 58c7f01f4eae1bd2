namespace Quarl.Audio.Synthesis;

/// <summary>A sum of many tones, made in one transform.</summary>
public sealed class SingleFrequencyDomainToneComposer(
    IEnumerable<ComplexCarrierTone> carrierTones, int sampleCount, TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Passthrough)
    : RenderedClip(sampleCount)
{
    private readonly ComplexCarrierTone[] carrierTones = [.. carrierTones];
    private IReadOnlyList<double>? channelRMS;

    public SingleFrequencyDomainToneComposer(
        IEnumerable<ComplexCarrierTone> carrierTones, double duration, TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Passthrough)
        : this(carrierTones, FramesOf(duration), rmsBehavior)
    {
    }

    protected override float[] Render()
    {
        var samples = new float[ChannelSamples];
        new ToneSum(ChannelSamples).Render(carrierTones, samples);
        return samples;
    }

    public override IReadOnlyList<double> GetChannelRMS() => channelRMS ??= rmsBehavior switch
    {
        TransformRMSBehavior.Passthrough => [carrierTones.RootMeanSquare()],
        TransformRMSBehavior.Recalculate => this.CalculateRMS(),
        _ => throw new InvalidOperationException($"Unexpected rmsBehavior: {rmsBehavior}"),
    };
}
