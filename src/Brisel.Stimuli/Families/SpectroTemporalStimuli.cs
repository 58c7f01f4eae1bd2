/*
 * Builds sounds whose spectrum carries a ripple that moves in time, in two ways. STMStimulus lays
 * the ripple over the tones of a chosen carrier, with the side bands of the chosen envelope;
 * ChiSTMStimulus derives its tones from a lowest frequency, a bandwidth and a spacing. In both,
 * ConstructSound passes the stimulus to a renderer, whose BuildBuffer reads the settings for
 * target or standard and makes an audio clip from them. The Chi variant can also check its grid of
 * tones beforehand, through FindFault. The interfaces and classes further down supply the numbers,
 * fixed, roving or controlled.
 */
using Quarl.Audio;
using Quarl.Audio.Synthesis;
using Quarl.Parameters;

namespace Brisel.Stimuli;

[PropertyChoiceTitle("SpectroTemporal Modulation", "STM")]
[PropertyChoiceInfo(
    "Broadly, a uniformly modulated stimulus, built from a composition of carrier tones, with a periodic spectral offset.")]
public sealed class STMStimulus : StimulusBase
{
    [PropertyGroupTitle("Ripple Direction")]
    [PropertyGroupInfo("Whether the ripples move up or down.")]
    [AppendSelection(typeof(FixedFrequencyDirection), typeof(ReducedRandomFrequencyDirection))]
    public IFrequencyDirection RippleDirection { get; set; } = null!;

    [AppendSelection(typeof(FixedStimulusDuration), typeof(RovingStimulusDuration), typeof(ControlledStimulusDuration))]
    public IStimulusDuration StimulusDuration { get; set; } = null!;

    /// <summary>
    /// Decides both the depth and the way it is applied, since the renderer takes the number and
    /// the SideBands from this one object.
    /// </summary>
    [AppendSelection(typeof(FixedModulation), typeof(RovingModulation), typeof(ControlledModulation))]
    public IModulationDepth ModulationDepth { get; set; } = null!;

    [AppendSelection(typeof(FixedTemporalModulationRate), typeof(RovingTemporalModulationRate), typeof(ControlledTemporalModulationRate))]
    public ITemporalModulationRate TemporalModulationRate { get; set; } = null!;

    [AppendSelection(typeof(FixedSpectralModulationRate), typeof(RovingSpectralModulationRate), typeof(ControlledSpectralModulationRate))]
    public ISpectralModulationRate SpectralModulationRate { get; set; } = null!;

    [AppendSelection(
        typeof(NoiseCarrierDistribution), typeof(BandCarrierDistribution), typeof(FixedHarmonicComplexCarrierDistribution),
        typeof(RovingHarmonicComplexCarrierDistribution))]
    public ICarrierDistribution CarrierDistribution { get; set; } = null!;

    /// <summary>
    /// The renderer keeps a reference to this stimulus and reads the settings only when a buffer is
    /// built, so changes made in between take effect.
    /// </summary>
    public override SoundBase ConstructSound() => new STMRenderer(this);
}

internal sealed class STMRenderer(STMStimulus stimulus) : SoundBase(stimulus)
{
    protected override IQuarlStream BuildBuffer(bool target, int index)
    {
        var temporalRate = stimulus.TemporalModulationRate.GetTemporalModulationRate(target);
        var spectralRate = stimulus.SpectralModulationRate.GetSpectralModulationRate(target);
        // The clip takes no direction, only a signed spectral rate, so a falling ripple of 2
        // cycles an octave is passed as -2. At a spectral rate of 0 the direction makes no
        // difference.
        if (stimulus.RippleDirection.GetDirection(target) == FrequencyDirection.Down) spectralRate = -spectralRate;
        // The spectral rate comes before the temporal one. Both are doubles, so swapping them
        // would still compile and give another ripple.
        return new STMAudioClip(
            stimulus.StimulusDuration.GetStimulusDuration(target), stimulus.CarrierDistribution.GetCarrierTones(target),
            stimulus.ModulationDepth.GetModulationDepth(target), spectralRate, temporalRate, stimulus.ModulationDepth.SideBands, Randomizer);
    }
}

/// <summary>A ripple on a grid of tones of its own.</summary>
[PropertyChoiceTitle("STM (Chi)", "ChiSTM")]
[PropertyChoiceInfo(
    "Spectrotemporal modulation implemented following the strategy of Chi et al.  Their toolbox: http://nsl.isr.umd.edu")]
public sealed class ChiSTMStimulus : StimulusBase, IVerifiedGroup
{
    [PropertyGroupTitle("Ripple Direction")]
    [PropertyGroupInfo("Whether the ripples move up or down.")]
    [AppendSelection(typeof(FixedFrequencyDirection), typeof(ReducedRandomFrequencyDirection))]
    public IFrequencyDirection RippleDirection { get; set; } = null!;

    [AppendSelection(typeof(FixedStimulusDuration), typeof(RovingStimulusDuration), typeof(ControlledStimulusDuration))]
    public IStimulusDuration StimulusDuration { get; set; } = null!;

    /// <summary>Decibels, whatever the envelope says.</summary>
    [AppendSelection(typeof(FixedModulation), typeof(RovingModulation), typeof(ControlledModulation))]
    public IModulationDepth ModulationDepth { get; set; } = null!;

    [AppendSelection(typeof(FixedTemporalModulationRate), typeof(RovingTemporalModulationRate), typeof(ControlledTemporalModulationRate))]
    public ITemporalModulationRate TemporalModulationRate { get; set; } = null!;

    [AppendSelection(typeof(FixedSpectralModulationRate), typeof(RovingSpectralModulationRate), typeof(ControlledSpectralModulationRate))]
    public ISpectralModulationRate SpectralModulationRate { get; set; } = null!;

    [AppendSelection(typeof(FixedLowestFrequency), typeof(RovingLowestFrequency))]
    public ILowestFrequency LowestFrequency { get; set; } = null!;

    /// <summary>
    /// Supplies the spacing, its unit and the bandwidth. With the lowest frequency they fix the
    /// whole grid of tones.
    /// </summary>
    [AppendSelection(typeof(LogComponentDistribution), typeof(HarmonicComponentDistribution))]
    public IComponentDistribution ComponentDistribution { get; set; } = null!;

    public override SoundBase ConstructSound() => new ChiSTMRenderer(this);

    /// <summary>More take minutes for each trial.</summary>
    private const int MostTones = 100_000;

    /// <summary>
    /// Judges the target's lowest frequency only. Null means that there is nothing to object to or
    /// that too little is known yet, in which case BuildBuffer makes its own checks.
    /// </summary>
    public SettingsFault? FindFault()
    {
        // IsKnown is asked first because the numbers are read straight after. A bandwidth above
        // MostOctaves returns before any tones are counted; both Bandwidth fields carry that same
        // limit in RunsWith.
        if (!LowestFrequency.IsKnown() || !ComponentDistribution.IsKnown() || ComponentDistribution.GetBandwidth() > SoundCheck.MostOctaves) return null;
        var frequencies = ChiSTMAudioClip.GetFrequencies(
            LowestFrequency.GetLowestFrequency(true), ComponentDistribution.GetBandwidth(), ComponentDistribution.GetFrequencySpacing(),
            ComponentDistribution.ComponentSpacing);
        // Counts the tones first, so that FindSilence gets only a list of bearable length. 250 Hz
        // and 5 octaves reach 8000 Hz: harmonics 1 Hz apart are about 7750 tones and pass, 0.01 Hz
        // apart they are about 775000 and are reported. Exactly 100000 still pass.
        return frequencies.Count() is > MostTones and var count
            ? $"The sound would be made of {count} tones. {MostTones} are possible. {SoundCheck.Advise(ComponentDistribution)}"
            : SoundCheck.FindSilence(frequencies, LowestFrequency, ComponentDistribution);
    }
}

internal sealed class ChiSTMRenderer(ChiSTMStimulus stimulus) : SoundBase(stimulus)
{
    /// <summary>Hertz.</summary>
    private const double MaxTemporalVelocity = 120;

    protected override IQuarlStream BuildBuffer(bool target, int index)
    {
        var components = stimulus.ComponentDistribution;
        // The lowest frequency is asked for target or standard; spacing and bandwidth take no such
        // argument, so both share them.
        var (lowest, spacing) = (stimulus.LowestFrequency.GetLowestFrequency(target), components.GetFrequencySpacing());
        // Catches numbers that FindFault could not know, such as a roving one, before the clip is
        // made. Both tests are written as !(x > 0) rather than x <= 0, so that NaN is refused too.
        if (!(lowest > 0)) throw stimulus.LowestFrequency.Refuse("The lowest frequency must lie above 0 Hz.");
        if (!(spacing > 0)) throw components.Refuse("The spacing must be greater than 0.");
        // SideBands isn't passed, so a linear envelope's 0.1 arrives as the bare number 0.1. The
        // direction is cast by its numeric value: the two enums must keep matching numbers, or the
        // ripples could turn round without any error. Here too the spectral rate comes before the
        // temporal one.
        return new ChiSTMAudioClip(
            stimulus.StimulusDuration.GetStimulusDuration(target), lowest, components.GetBandwidth(), spacing,
            stimulus.ModulationDepth.GetModulationDepth(target),
            stimulus.SpectralModulationRate.GetSpectralModulationRate(target),
            stimulus.TemporalModulationRate.GetTemporalModulationRate(target), MaxTemporalVelocity,
            (RippleClip.RippleDirection)stimulus.RippleDirection.GetDirection(target), components.ComponentSpacing, Randomizer);
    }
}

/// <summary>
/// A rate of 4 Hz lets a crest pass a given tone every 250 ms. The fields start at 0 and carry no
/// direction, which is a setting of the stimulus.
/// </summary>
[PropertyGroupTitle("Temporal Modulation Rate")]
[PropertyGroupInfo("How many ripples pass in a second.")]
public interface ITemporalModulationRate : IPropertyGroup
{
    /// <summary>Hertz.</summary>
    double GetTemporalModulationRate(bool target);
}

[DoubleFieldDisplay("Value", "Modulation Rate", 4, 0, 100000, "Hz")]
[DoubleFieldDisplay("StandardValue", "Standard Modulation Rate", 4, 0, 100000, "Hz")]
public sealed class FixedTemporalModulationRate : SimpleDoubleValueStore, ITemporalModulationRate
{
    public double GetTemporalModulationRate(bool target) => GetValue(target);
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[RovingDisplay("Temporal Rate", 5, radius: 3, lower: 2, upper: 8, minimum: 0, maximum: 100000, "Hz")]
public sealed class RovingTemporalModulationRate : RandomizingDoubleProperty, ITemporalModulationRate
{
    /// <summary>
    /// The argument is ignored, so target and standard read the same property.
    /// </summary>
    public double GetTemporalModulationRate(bool target) => DoubleValue;
}

[ControlledDisplay("Rate", 60, lowest: 0, highest: 10000, step: 0.1, towards: 0, minimum: 0, maximum: 100000, "Hz", Standard = 0)]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 100000)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 1000)]
public sealed class ControlledTemporalModulationRate : ControlledDoubleProperty, ITemporalModulationRate
{
    /// <summary>
    /// At 0, the attribute's Standard, the ripple stands still: its pattern across the spectrum
    /// remains but doesn't move.
    /// </summary>
    public double GetTemporalModulationRate(bool target) => GetValue(target);
}

/// <summary>
/// At 2 cycles an octave the crests lie half an octave apart, as at 250, 354 and 500 Hz.
/// STMRenderer turns the sign of this number for falling ripples, while ChiSTMRenderer passes the
/// direction on its own.
/// </summary>
[PropertyGroupTitle("Spectral Modulation Rate")]
[PropertyGroupInfo("How many ripples an octave holds.")]
public interface ISpectralModulationRate : IPropertyGroup
{
    /// <summary>Cycles an octave.</summary>
    double GetSpectralModulationRate(bool target);
}

[DoubleFieldDisplay("Value", "Modulation Rate", 2, 0, 10000, "cycles per octave")]
[DoubleFieldDisplay("StandardValue", "Standard Modulation Rate", 2, 0, 10000, "cycles per octave")]
public sealed class FixedSpectralModulationRate : SimpleDoubleValueStore, ISpectralModulationRate
{
    public double GetSpectralModulationRate(bool target) => GetValue(target);
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[RovingDisplay("Spectral Rate", 2, radius: 0.4, lower: 1.6, upper: 2.4, minimum: 0, maximum: 10000, "cycles per octave")]
public sealed class RovingSpectralModulationRate : RandomizingDoubleProperty, ISpectralModulationRate
{
    /// <summary>
    /// One property serves target and standard alike, whatever the argument.
    /// </summary>
    public double GetSpectralModulationRate(bool target) => DoubleValue;
}

[ControlledDisplay(
    "Rate", 2, lowest: 0, highest: 10000, step: 0.1, towards: 0, minimum: 0, maximum: 10000, "cycles per octave", Standard = 0)]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 0.1, 0, 100, "cycles per octave")]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 100)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100)]
public sealed class ControlledSpectralModulationRate : ControlledDoubleProperty, ISpectralModulationRate
{
    /// <summary>
    /// At 0, the attribute's Standard, there is no offset between the tones, so they swing
    /// together.
    /// </summary>
    public double GetSpectralModulationRate(bool target) => GetValue(target);
}

/// <summary>
/// The bandwidth counts upwards from here: 250 Hz and 5 octaves end at 250 · 2^5 = 8000 Hz. It must
/// lie above 0, since doubling 0 leads nowhere, and ChiSTMRenderer refuses anything else.
/// </summary>
[PropertyGroupTitle("Lowest Frequency")]
[PropertyGroupInfo("Where the band begins.")]
public interface ILowestFrequency : IPropertyGroup
{
    /// <summary>Hertz.</summary>
    double GetLowestFrequency(bool target);
}

/// <summary>
/// The field itself admits 0, while RunsWith names SoundCheck.LowestFrequency as the least for a
/// run.
/// </summary>
[RunsWith(atLeast: SoundCheck.LowestFrequency)]
[DoubleFieldDisplay("Value", "Lowest Frequency", 250, 0, 100000, "Hz")]
[DoubleFieldDisplay("StandardValue", "Standard Lowest Frequency", 250, 0, 100000, "Hz")]
public sealed class FixedLowestFrequency : SimpleDoubleValueStore, ILowestFrequency
{
    public double GetLowestFrequency(bool target) => GetValue(target);
}

/// <summary>
/// The range starts at 1 Hz, unlike that of the roving rates, which starts at 0; a lowest frequency
/// of 0 would be refused by the renderer.
/// </summary>
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[RovingDisplay("Lowest Frequency", 200, radius: 50, lower: 200, upper: 300, minimum: 1, maximum: 100000, "Hz")]
public sealed class RovingLowestFrequency : RandomizingDoubleProperty, ILowestFrequency
{
    public double GetLowestFrequency(bool target) => DoubleValue;
}

/// <summary>The tones between the lowest frequency and the end of the band.</summary>
[PropertyGroupTitle("Component Distribution")]
[PropertyGroupInfo("How the tones lie between the lowest and the highest frequency.")]
public interface IComponentDistribution : IPropertyGroup
{
    /// <summary>
    /// Tells how GetFrequencySpacing is to be read, so the two must be passed on together: a
    /// spacing of 1 is an octave with Log and 1 Hz with Harmonic.
    /// </summary>
    ChiSTMAudioClip.ComponentSpacing ComponentSpacing { get; }

    /// <summary>Octaves, or hertz for harmonics.</summary>
    double GetFrequencySpacing();

    /// <summary>Octaves.</summary>
    double GetBandwidth();
}

[PropertyChoiceTitle("Log")]
[PropertyChoiceInfo("Equally many tones in each octave.")]
public sealed class LogComponentDistribution : StimulusPropertyGroup, IComponentDistribution
{
    /// <summary>
    /// With a spacing of 0 there would be no way from one tone to the next, and the renderer
    /// refuses it. At the least value, 0.0001, 5 octaves hold about 50000 tones, which is still
    /// within the limit that FindFault sets.
    /// </summary>
    [RunsWith(atLeast: 0.0001)]
    [DoubleFieldDisplay("Carrier Spacing", 0.0625, 0, 100000, "octaves")]
    [FieldInfo("How far the tones lie apart. Usually 0.0625: 16 tones in an octave.")]
    public double CarrierSpacing { get; set; }
    [DisplayInputFieldKey] public string CarrierSpacingKey { get; set; } = "";

    [RunsWith(atLeast: 0.0001, atMost: SoundCheck.MostOctaves)]
    [DoubleFieldDisplay("Carrier Bandwidth", 5, 0, 100000, "octaves")]
    [FieldInfo("How many octaves the tones fill. Usually 5.")]
    public double Bandwidth { get; set; }
    [DisplayInputFieldKey] public string BandwidthKey { get; set; } = "";

    /// <summary>
    /// Makes the spacing a ratio: at 0.0625 each tone lies 2^0.0625 = 1.044 times above the last,
    /// so 250 Hz is followed by about 261 Hz.
    /// </summary>
    public ChiSTMAudioClip.ComponentSpacing ComponentSpacing => ChiSTMAudioClip.ComponentSpacing.Log;

    public double GetFrequencySpacing() => CarrierSpacing;

    public double GetBandwidth() => Bandwidth;
}

[PropertyChoiceTitle("Harmonic")]
[PropertyChoiceInfo("Multiples of one frequency.")]
public sealed class HarmonicComponentDistribution : StimulusPropertyGroup, IComponentDistribution
{
    /// <summary>
    /// The number of tones also depends on where the band begins: 5 octaves span 7750 Hz from 250
    /// Hz, but 15500 Hz from 500 Hz. This lower limit alone therefore can't keep the number in
    /// bounds, and FindFault counts the tones.
    /// </summary>
    [RunsWith(atLeast: 0.01)]
    [DoubleFieldDisplay("Carrier Spacing", 1, 0, 100000, "Hz")]
    [FieldInfo("How far the tones lie apart. Usually 1 Hz.")]
    public double CarrierSpacing { get; set; }
    [DisplayInputFieldKey] public string CarrierSpacingKey { get; set; } = "";

    /// <summary>
    /// Has only an upper limit, whereas the log distribution also asks for at least 0.0001 octaves.
    /// </summary>
    [RunsWith(atMost: SoundCheck.MostOctaves)]
    [DoubleFieldDisplay("Carrier Bandwidth", 5, 0, 100000, "octaves")]
    [FieldInfo("How many octaves the tones fill. Usually 5.")]
    public double Bandwidth { get; set; }
    [DisplayInputFieldKey] public string BandwidthKey { get; set; } = "";

    /// <summary>
    /// Makes the spacing a distance in hertz that is the same all over the band, so each octave
    /// holds about twice as many tones as the one below it.
    /// </summary>
    public ChiSTMAudioClip.ComponentSpacing ComponentSpacing => ChiSTMAudioClip.ComponentSpacing.Harmonic;

    public double GetFrequencySpacing() => CarrierSpacing;

    public double GetBandwidth() => Bandwidth;
}
