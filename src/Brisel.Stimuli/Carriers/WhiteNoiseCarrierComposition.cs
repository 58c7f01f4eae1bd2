/*
 * Offers white noise as a ready-made stream instead of tones that a waveform has to render.
 * Callers must look at CarrierScheme first, because the getters for tones and waveforms throw.
 */
using Brisel.Stimuli.Synthesized;
using Quarl.Audio;
using Quarl.Audio.Synthesis;
using Quarl.Parameters;
using Quarl.Parameters.Exceptions;

namespace Brisel.Stimuli;

[PropertyChoiceTitle("White Noise")]
[PropertyChoiceInfo("All frequencies equally strong.")]
public sealed class WhiteNoiseCarrierComposition : RandomizingStimulusPropertyGroup, ICarrierComposition
{
    public CarrierScheme CarrierScheme => CarrierScheme.Stream;

    /// <summary>
    /// The length in seconds isn't used, so the stream isn't cut to what the caller asked for.
    /// </summary>
    public IQuarlStream GetCarrierStream(bool target, double seconds) => new ContinuousWhiteNoiseStream(Randomizer);

    public ComplexCarrierTone GetCarrierTone(bool target) => throw Refusal("pure tones");

    public IEnumerable<ComplexCarrierTone> GetCarrierTones(bool target) => throw Refusal("carrier tone collections");

    public IWaveform GetWaveform() => throw Refusal("waveforms");

    private ParameterizedCompositionException Refusal(string what) =>
        new($"WhiteNoiseCarrierCompositions cannot return {what}", this.GetGroupPath(false));
}
