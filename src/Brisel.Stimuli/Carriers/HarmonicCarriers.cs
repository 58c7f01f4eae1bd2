/*
 * Supplies carriers made of a base tone and its harmonics, with a base frequency that is either
 * fixed or drawn. In both families Tones.Harmonics lists the frequencies from the base, the count
 * and the filter bounds, and Tones.Draw turns each into a tone. FindFault gives such a list to
 * SoundCheck.FindSilence without drawing a tone. The sealed classes only fit each family to its
 * use: a distribution yields bare tones, while a composition adds the waveform from which
 * ICarrierComposition makes a stream.
 */
using Brisel.Stimuli.Synthesized;
using Quarl.Audio;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Stimuli;

[PropertyChoiceTitle("Harmonic Complex (Fixed)")]
[PropertyChoiceInfo("A tone with its harmonics, always the same.")]
[DoubleFieldDisplay("Value", "Base Frequency", 250, 0, 100000, "Hz")]
public abstract class FixedHarmonicComplexCarrier : SimpleValueStore<double>, ICarrier, IRandomizer, IVerifiedGroup
{
    /// <summary>
    /// Holds a function and not a Random, so that each tone asks for the generator in force when it
    /// is drawn. Until AssignRandomizer is called, the draws come from Chance.Shared.
    /// </summary>
    private Func<Random> randomizer = () => Chance.Shared;

    [DoubleFieldDisplay("Filter Lower Bound", 200, 0, 100000, "Hz")]
    [FieldInfo("Harmonics below this are left out. Usually 200 Hz.")]
    public double FilterLowerBound { get; set; }
    [DisplayInputFieldKey] public string FilterLowerBoundKey { get; set; } = "";

    [DoubleFieldDisplay("Filter Upper Bound", 20000, 0, 100000, "Hz")]
    [FieldInfo("Harmonics above this are left out. Usually 20000 Hz.")]
    public double FilterUpperBound { get; set; }
    [DisplayInputFieldKey] public string FilterUpperBoundKey { get; set; } = "";

    [IntFieldDisplay("Harmonic Count", 10, 0, 100000, "tones")]
    [FieldInfo("How many harmonics there are at most. Usually 10.")]
    public int HarmonicCount { get; set; }
    [DisplayInputFieldKey] public string HarmonicCountKey { get; set; } = "";

    [EnumDropdownDisplay("Amplitude Distribution", AmplitudeDistribution.Unitary, nameof(SetupMethods.AmplitudeDistributionChoices))]
    [FieldInfo(Explained.AmplitudeDistribution)]
    public AmplitudeDistribution AmplitudeDistribution { get; set; }

    [EnumDropdownDisplay("Amplitude Factor", AmplitudeFactor.White, nameof(SetupMethods.AmplitudeFactorChoices))]
    [FieldInfo(Explained.SpectralWeight)]
    public AmplitudeFactor AmplitudeFactor { get; set; }

    /// <summary>
    /// Sends GetCarrierStream to GetCarrierTones. GetCarrierTone keeps its default here, which
    /// throws NotSupportedException.
    /// </summary>
    public CarrierScheme CarrierScheme => CarrierScheme.ToneCollection;

    public void AssignRandomizer(Func<Random> randomizerGetter) => randomizer = randomizerGetter;

    /// <summary>
    /// Nothing is drawn until the result is enumerated, and a second pass draws again. Whoever
    /// needs the same tones twice has to keep them in a list. Targets and standards are built
    /// alike, as the flag is not used.
    /// </summary>
    public IEnumerable<ComplexCarrierTone> GetCarrierTones(bool target) =>
        Tones.Harmonics(Value, HarmonicCount, FilterLowerBound, FilterUpperBound)
            .Select(frequency => Tones.Draw(frequency, AmplitudeFactor, AmplitudeDistribution, randomizer()));

    /// <summary>
    /// Checks the same frequencies that GetCarrierTones would use, so a change to the arguments of
    /// one belongs in the other too.
    /// </summary>
    public SettingsFault? FindFault() => SoundCheck.FindSilence(Tones.Harmonics(Value, HarmonicCount, FilterLowerBound, FilterUpperBound), this);
}

/// <summary>
/// These attributes name two inherited fields again with other numbers: the upper bound starts at
/// 100000 Hz and not 20000, and the count ends at 10000 and not 100000.
/// </summary>
[DoubleFieldDisplay("FilterUpperBound", "Filter Upper Bound", 100000, 0, 100000, "Hz")]
[IntFieldDisplay("HarmonicCount", "Harmonic Count", 10, 0, 10000, "tones")]
public sealed class FixedHarmonicComplexCarrierDistribution : FixedHarmonicComplexCarrier, ICarrierDistribution;

public sealed class FixedHarmonicComplexCarrierComposition : FixedHarmonicComplexCarrier, ICarrierComposition
{
    /// <summary>
    /// Has to be set before a stream is asked for, since GetCarrierStream renders the tones through
    /// it.
    /// </summary>
    [AppendSelection(typeof(SineWaveform), typeof(SquareWaveform), typeof(TriangleWaveform))]
    public IWaveform Waveform { get; set; } = null!;

    public IWaveform GetWaveform() => Waveform;
}

/// <summary>
/// The check uses UpperBound as the base, because a high base loses its harmonics to the upper
/// filter first. With a filter bound of 350 Hz, a base of 300 Hz still keeps its first tone, but
/// one of 400 Hz keeps none. If RovingBehavior is not known, nothing is reported.
/// </summary>
[PropertyChoiceTitle("Harmonic Complex (Roving)")]
[PropertyChoiceInfo("A tone with its harmonics, drawn anew.")]
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq123))]
[RovingDisplay("Base Frequency", 300, radius: 100, lower: 200, upper: 400, minimum: 0, maximum: 100000, "Hz")]
public abstract class RovingHarmonicComplexCarrier : RandomizingDoubleProperty, ICarrier, IVerifiedGroup
{
    [DoubleFieldDisplay("Filter Lower Bound", 200, 0, 100000, "Hz")]
    [FieldInfo("Harmonics below this are left out. Usually 200 Hz.")]
    public double FilterLowerBound { get; set; }
    [DisplayInputFieldKey] public string FilterLowerBoundKey { get; set; } = "";

    [DoubleFieldDisplay("Filter Upper Bound", 20000, 0, 100000, "Hz")]
    [FieldInfo("Harmonics above this are left out. Usually 20000 Hz.")]
    public double FilterUpperBound { get; set; }
    [DisplayInputFieldKey] public string FilterUpperBoundKey { get; set; } = "";

    [IntFieldDisplay("Harmonic Count", 10, 0, 10000, "tones")]
    [FieldInfo("How many harmonics there are at most. Usually 10.")]
    public int HarmonicCount { get; set; }
    [DisplayInputFieldKey] public string HarmonicCountKey { get; set; } = "";

    [EnumDropdownDisplay("Amplitude Distribution", AmplitudeDistribution.Unitary, nameof(SetupMethods.AmplitudeDistributionChoices))]
    [FieldInfo(Explained.AmplitudeDistribution)]
    public AmplitudeDistribution AmplitudeDistribution { get; set; }

    [EnumDropdownDisplay("Amplitude Factor", AmplitudeFactor.White, nameof(SetupMethods.AmplitudeFactorChoices))]
    [FieldInfo(Explained.SpectralWeight)]
    public AmplitudeFactor AmplitudeFactor { get; set; }

    public CarrierScheme CarrierScheme => CarrierScheme.ToneCollection;

    /// <summary>
    /// The base is the drawn DoubleValue, and the tones take their chance from the inherited
    /// Randomizer. Each enumeration draws the tones again.
    /// </summary>
    public IEnumerable<ComplexCarrierTone> GetCarrierTones(bool target) =>
        Tones.Harmonics(DoubleValue, HarmonicCount, FilterLowerBound, FilterUpperBound)
            .Select(frequency => Tones.Draw(frequency, AmplitudeFactor, AmplitudeDistribution, Randomizer));

    /// <summary>The highest tone that can be drawn has to be heard, too.</summary>
    public SettingsFault? FindFault() => RovingBehavior.IsKnown()
        ? SoundCheck.FindSilence(Tones.Harmonics(UpperBound, HarmonicCount, FilterLowerBound, FilterUpperBound), this)
        : null;
}

public sealed class RovingHarmonicComplexCarrierDistribution : RovingHarmonicComplexCarrier, ICarrierDistribution;

public sealed class RovingHarmonicComplexCarrierComposition : RovingHarmonicComplexCarrier, ICarrierComposition
{
    [AppendSelection(typeof(SineWaveform), typeof(SquareWaveform), typeof(TriangleWaveform))]
    public IWaveform Waveform { get; set; } = null!;

    public IWaveform GetWaveform() => Waveform;
}
