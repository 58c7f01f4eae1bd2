/*
 * Builds a sound as a sum of components, each with its own frequency, strength and phase. The
 * stimulus holds the settings, and ConstructSound hands it to a renderer that reads them when it
 * builds a buffer. There the frequencies come first, the phases are worked out from them, and the
 * waveform turns the paired tones into a stream.
 */
using Quarl.Audio;
using Quarl.Mathematics;
using Quarl.Parameters;

namespace Brisel.Stimuli.Synthesized;

[PropertyChoiceTitle("Waveform Composition")]
[PropertyChoiceInfo(
    "A broad selection of simple, additively-synthesized waveforms.  Note: This is technically of infinite duration.  Use a truncator.")]
[FoundBy("tone, sine wave, square wave, sawtooth")]
public sealed class WaveformCompositionStimulus : StimulusBase
{
    [AppendSelection(
        typeof(SingleFrequencyComposition), typeof(SpectralBandComposition), typeof(SpectralRangeComposition),
        typeof(HarmonicComplexComposition))]
    public ISpectralComposition SpectralComposition { get; set; } = null!;

    [AppendSelection(typeof(IndependentPhaseComponent))]
    public IPhaseComponents PhaseComponents { get; set; } = null!;

    [EnumDropdownDisplay("Amplitude Distribution", AmplitudeDistribution.Unitary, nameof(SetupMethods.AmplitudeDistributionChoices))]
    [FieldInfo(Explained.AmplitudeDistribution)]
    public AmplitudeDistribution AmplitudeDistribution { get; set; }

    [EnumDropdownDisplay("Spectral Weight", AmplitudeFactor.White, nameof(SetupMethods.AmplitudeFactorChoices))]
    [FieldInfo(Explained.SpectralWeight)]
    public AmplitudeFactor SpectralWeight { get; set; }

    [AppendSelection(typeof(SineWaveform), typeof(SquareWaveform), typeof(TriangleWaveform))]
    public IWaveform Waveform { get; set; } = null!;

    public override SoundBase ConstructSound() => new WaveformCompositionRenderer(this);
}

internal sealed class WaveformCompositionRenderer(WaveformCompositionStimulus stimulus) : SoundBase(stimulus)
{
    protected override IQuarlStream BuildBuffer(bool target, int index)
    {
        // The frequencies go into an array because they are gone through twice, for the phases and
        // for the tones. A lazy sequence would be worked out again the second time, and one that
        // draws at random could then differ.
        double[] frequencies = [.. stimulus.SpectralComposition.GetFrequencies()];
        double[] phases = [.. stimulus.PhaseComponents.GetPhases(frequencies)];
        // Zip stops at the shorter list, so a frequency without a phase is dropped. The tones are
        // made as the waveform goes through them, and that is when the Randomizer is drawn from.
        return stimulus.Waveform.GetStream(frequencies.Zip(phases, (frequency, phase) => new ComplexCarrierTone(
            frequency,
            Complex64.FromPolarCoordinates(
                stimulus.SpectralWeight.GetFactor(frequency) * stimulus.AmplitudeDistribution.GetFactor(Randomizer), phase))));
    }
}
