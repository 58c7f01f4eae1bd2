/*
 * Makes two kinds of noise: a band densely filled with tones, and plain random samples. In both,
 * the stimulus holds the settings and ConstructSound hands it to a renderer, whose BuildBuffer
 * reads the settings and returns the stream. The band has a duration of its own, while the white
 * noise goes on until something else ends it. Both take their chance from the renderer's
 * Randomizer.
 */
using Quarl.Audio;
using Quarl.Audio.Synthesis;
using Quarl.Parameters;

namespace Brisel.Stimuli.Synthesized;

[PropertyChoiceTitle("Nyquest-packed Tones", "Nyquest")]
[PropertyChoiceInfo("A spectral band of frequencies packed maximally, at the Nyquest Frequency.")]
public sealed class NyquistPackedTonesStimulus : StimulusBase
{
    [PropertyGroupTitle("Center Frequency")]
    [PropertyGroupInfo("The middle of the band.")]
    [AppendSelection(typeof(FixedFrequency), typeof(Roving123Frequency), typeof(ControlledFrequency))]
    public IFrequency CenterFrequency { get; set; } = null!;

    [AppendSelection(
        typeof(FixedExponentialBandwidth), typeof(FixedLinearBandwidth), typeof(RovingExponentialBandwidth), typeof(RovingLinearBandwidth),
        typeof(ControlledExponentialBandwidth), typeof(ControlledLinearBandwidth))]
    public IBandwidth Bandwidth { get; set; } = null!;

    [AppendSelection(typeof(FixedStimulusDuration), typeof(RovingStimulusDuration), typeof(ControlledStimulusDuration))]
    public IStimulusDuration StimulusDuration { get; set; } = null!;

    [EnumDropdownDisplay("Amplitude Distribution", AmplitudeDistribution.Unitary, nameof(SetupMethods.AmplitudeDistributionChoices))]
    [FieldInfo(Explained.AmplitudeDistribution)]
    public AmplitudeDistribution AmplitudeDistribution { get; set; }

    [EnumDropdownDisplay("Spectral Weight", AmplitudeFactor.White, nameof(SetupMethods.AmplitudeFactorChoices))]
    [FieldInfo(Explained.SpectralWeight)]
    public AmplitudeFactor SpectralWeight { get; set; }

    /// <summary>
    /// The renderer keeps a reference to this stimulus and reads the settings in BuildBuffer, not
    /// here.
    /// </summary>
    public override SoundBase ConstructSound() => new NyquistPackedTonesRenderer(this);
}

internal sealed class NyquistPackedTonesRenderer(NyquistPackedTonesStimulus stimulus) : SoundBase(stimulus)
{
    protected override IQuarlStream BuildBuffer(bool target, int index)
    {
        // In seconds, as the multiplication by the sampling rate below needs. The target is passed
        // on, so the target may have another length than the other sounds.
        var duration = stimulus.StimulusDuration.GetStimulusDuration(target);
        var (lower, upper) = stimulus.Bandwidth.GetRange(stimulus.CenterFrequency.GetFrequency());
        // The length in samples is rounded up, so a part of a sample counts as a whole one:
        // 0.10001 seconds at 44100 Hz are 4410.441 samples and become 4411. Select is lazy, so the
        // tones are drawn when the composer goes through them, and going through them again would
        // draw anew.
        var tones = Tones.Pack(lower, upper, (int)Math.Ceiling(duration * SamplingRate))
            .Select(frequency => Tones.Draw(frequency, stimulus.SpectralWeight, stimulus.AmplitudeDistribution, Randomizer));
        // The composer gets the same duration from which the sample count for Pack was taken. The
        // two must stay in step, since both describe the same buffer.
        return new SingleFrequencyDomainToneComposer(tones, duration);
    }
}

[PropertyChoiceTitle("White Noise")]
[PropertyChoiceInfo(
    "White noise generated as a sequence of random numbers with no filtering.  Note: This is technically of infinite duration.  "
    + "Use a truncator.")]
public sealed class WhiteNoiseStimulus : StimulusBase
{
    public override SoundBase ConstructSound() => new WhiteNoiseRenderer(this);
}

internal sealed class WhiteNoiseRenderer(WhiteNoiseStimulus stimulus) : SoundBase(stimulus)
{
    /// <summary>
    /// Neither target nor index plays a part, as this noise has no settings that could differ
    /// between sounds.
    /// </summary>
    protected override IQuarlStream BuildBuffer(bool target, int index) => new ContinuousWhiteNoiseStream(Randomizer);
}
