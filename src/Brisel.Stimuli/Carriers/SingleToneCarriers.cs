/*
 * Gives a stimulus a carrier of one tone, whose frequency in hertz is either a stored value or one
 * drawn by the randomizing base class. Both variants report the Tone scheme and ignore the target
 * flag, so the flag itself makes no difference to the frequency. GetCarrierTones wraps the same
 * single tone in a list, for callers that work with collections. The sealed types fit each variant
 * to two roles: the distribution adds nothing, while the composition also carries the waveform
 * that renders the tone.
 */
using Brisel.Stimuli.Synthesized;
using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Stimuli;

[PropertyChoiceTitle("Pure Tone (Fixed)")]
[PropertyChoiceInfo("A single tone, always the same.")]
[DoubleFieldDisplay("Value", "Frequency", 250, 0, 100000, "Hz")]
[RunsWith(SoundCheck.LowestFrequency, SoundCheck.HighestFrequency)]
public abstract class FixedSingleToneCarrier : SimpleValueStore<double>, ICarrier
{
    public CarrierScheme CarrierScheme => CarrierScheme.Tone;

    public ComplexCarrierTone GetCarrierTone(bool target) => new(Value);

    public IEnumerable<ComplexCarrierTone> GetCarrierTones(bool target) => [GetCarrierTone(target)];
}

public sealed class FixedSingleToneCarrierDistribution : FixedSingleToneCarrier, ICarrierDistribution;

public sealed class FixedSingleToneCarrierComposition : FixedSingleToneCarrier, ICarrierComposition
{
    /// <summary>
    /// Starts as null, so it must be set before GetWaveform is called, which returns it as it is.
    /// </summary>
    [AppendSelection(typeof(SingleSineWaveform), typeof(SquareWaveform), typeof(TriangleWaveform))]
    public IWaveform Waveform { get; set; } = null!;

    public IWaveform GetWaveform() => Waveform;
}

[PropertyChoiceTitle("Pure Tone (Roving)")]
[PropertyChoiceInfo("A single tone, drawn anew.")]
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq123))]
[RovingDisplay("Frequency", 300, radius: 100, lower: 200, upper: 400, minimum: 0, maximum: 100000, "Hz")]
public abstract class RovingSingleToneCarrier : RandomizingDoubleProperty, ICarrier
{
    public CarrierScheme CarrierScheme => CarrierScheme.Tone;

    public ComplexCarrierTone GetCarrierTone(bool target) => new(DoubleValue);

    public IEnumerable<ComplexCarrierTone> GetCarrierTones(bool target) => [GetCarrierTone(target)];
}

public sealed class RovingSingleToneCarrierDistribution : RovingSingleToneCarrier, ICarrierDistribution;

public sealed class RovingSingleToneCarrierComposition : RovingSingleToneCarrier, ICarrierComposition
{
    [AppendSelection(typeof(SingleSineWaveform), typeof(SquareWaveform), typeof(TriangleWaveform))]
    public IWaveform Waveform { get; set; } = null!;

    public IWaveform GetWaveform() => Waveform;
}
