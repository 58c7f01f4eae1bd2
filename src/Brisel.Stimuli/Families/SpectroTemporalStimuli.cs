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

    public override SoundBase ConstructSound() => new STMRenderer(this);
}

internal sealed class STMRenderer(STMStimulus stimulus) : SoundBase(stimulus)
{
    protected override IQuarlStream BuildBuffer(bool target, int index)
    {
        var temporalRate = stimulus.TemporalModulationRate.GetTemporalModulationRate(target);
        var spectralRate = stimulus.SpectralModulationRate.GetSpectralModulationRate(target);
        if (stimulus.RippleDirection.GetDirection(target) == FrequencyDirection.Down) spectralRate = -spectralRate;
        return new STMAudioClip(
            stimulus.StimulusDuration.GetStimulusDuration(target), stimulus.CarrierDistribution.GetCarrierTones(target),
            stimulus.ModulationDepth.GetModulationDepth(target), spectralRate, temporalRate, stimulus.ModulationDepth.SideBands, Randomizer);
    }
}

/// <summary>A ripple on a grid of tones of its own.</summary>
[PropertyChoiceTitle("STM (Chi)", "ChiSTM")]
[PropertyChoiceInfo(
    "Spectrotemporal modulation implemented following the strategy of Chi et al.  Their toolbox: http://nsl.isr.umd.edu")]
public sealed class ChiSTMStimulus : StimulusBase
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

    [AppendSelection(typeof(LogComponentDistribution), typeof(HarmonicComponentDistribution))]
    public IComponentDistribution ComponentDistribution { get; set; } = null!;

    public override SoundBase ConstructSound() => new ChiSTMRenderer(this);
}

internal sealed class ChiSTMRenderer(ChiSTMStimulus stimulus) : SoundBase(stimulus)
{
    /// <summary>Hertz.</summary>
    private const double MaxTemporalVelocity = 120;

    protected override IQuarlStream BuildBuffer(bool target, int index)
    {
        var components = stimulus.ComponentDistribution;
        var (lowest, spacing) = (stimulus.LowestFrequency.GetLowestFrequency(target), components.GetFrequencySpacing());
        if (!(lowest > 0)) throw stimulus.LowestFrequency.Refuse("The lowest frequency must lie above 0 Hz.");
        if (!(spacing > 0)) throw components.Refuse("The spacing must be greater than 0.");
        return new ChiSTMAudioClip(
            stimulus.StimulusDuration.GetStimulusDuration(target), lowest, components.GetBandwidth(), spacing,
            stimulus.ModulationDepth.GetModulationDepth(target),
            stimulus.SpectralModulationRate.GetSpectralModulationRate(target),
            stimulus.TemporalModulationRate.GetTemporalModulationRate(target), MaxTemporalVelocity,
            (RippleClip.RippleDirection)stimulus.RippleDirection.GetDirection(target), components.ComponentSpacing, Randomizer);
    }
}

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
[DoubleFieldDisplay("LowerBound", "Temporal Rate Lower Bound", 2, 0, 100000, "Hz")]
[DoubleFieldDisplay("UpperBound", "Temporal Rate Upper Bound", 8, 0, 100000, "Hz")]
[DoubleFieldDisplay("CentralValue", "Temporal Rate Central Value", 5, 0, 100000, "Hz")]
[DoubleFieldDisplay("RovingRadius", "Temporal Rate Roving Radius", 3, 0, 100000, "Hz")]
[DoubleFieldDisplay("RovingRadialFactor", "Temporal Rate Roving Radial Factor", 2, 1, 100000)]
public sealed class RovingTemporalModulationRate : RandomizingDoubleProperty, ITemporalModulationRate
{
    public double GetTemporalModulationRate(bool target) => DoubleValue;
}

[DoubleFieldDisplay("BaseValue", "Base Rate", 60, 0, 100000, "Hz")]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 0.1, 0, 100000, "Hz")]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 100000)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 1000)]
[DoubleFieldDisplay("StandardValue", "Standard Rate", 0, 0, 100000, "Hz")]
[DoubleFieldDisplay("Max", "Maximum Rate", 10000, 0, 100000, "Hz")]
[DoubleFieldDisplay("Min", "Minimum Rate", 0, 0, 100000, "Hz")]
[DoubleFieldDisplay("ConvergenceValue", "Convergence Rate", 0, 0, 100000, "Hz")]
public sealed class ControlledTemporalModulationRate : ControlledDoubleProperty, ITemporalModulationRate
{
    public double GetTemporalModulationRate(bool target) => GetValue(target);
}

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
[DoubleFieldDisplay("LowerBound", "Spectral Rate Lower Bound", 1.6, 0, 10000, "cycles per octave")]
[DoubleFieldDisplay("UpperBound", "Spectral Rate Upper Bound", 2.4, 0, 10000, "cycles per octave")]
[DoubleFieldDisplay("CentralValue", "Spectral Rate Central Value", 2, 0, 10000, "cycles per octave")]
[DoubleFieldDisplay("RovingRadius", "Spectral Rate Roving Radius", 0.4, 0, 10000, "cycles per octave")]
[DoubleFieldDisplay("RovingRadialFactor", "Spectral Rate Roving Radial Factor", 2, 1, 100000)]
public sealed class RovingSpectralModulationRate : RandomizingDoubleProperty, ISpectralModulationRate
{
    public double GetSpectralModulationRate(bool target) => DoubleValue;
}

[DoubleFieldDisplay("BaseValue", "Base Rate", 2, 0, 10000, "cycles per octave")]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 0.1, 0, 100, "cycles per octave")]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 100)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100)]
[DoubleFieldDisplay("StandardValue", "Standard Rate", 0, 0, 10000, "cycles per octave")]
[DoubleFieldDisplay("Max", "Maximum Rate", 10000, 0, 10000, "cycles per octave")]
[DoubleFieldDisplay("Min", "Minimum Rate", 0, 0, 10000, "cycles per octave")]
[DoubleFieldDisplay("ConvergenceValue", "Convergence Rate", 0, 0, 10000, "cycles per octave")]
public sealed class ControlledSpectralModulationRate : ControlledDoubleProperty, ISpectralModulationRate
{
    public double GetSpectralModulationRate(bool target) => GetValue(target);
}

[PropertyGroupTitle("Lowest Frequency")]
[PropertyGroupInfo("Where the band begins.")]
public interface ILowestFrequency : IPropertyGroup
{
    /// <summary>Hertz.</summary>
    double GetLowestFrequency(bool target);
}

[DoubleFieldDisplay("Value", "Lowest Frequency", 250, 0, 100000, "Hz")]
[DoubleFieldDisplay("StandardValue", "Standard Lowest Frequency", 250, 0, 100000, "Hz")]
public sealed class FixedLowestFrequency : SimpleDoubleValueStore, ILowestFrequency
{
    public double GetLowestFrequency(bool target) => GetValue(target);
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[DoubleFieldDisplay("LowerBound", "Lowest Frequency Lower Bound", 200, 1, 100000, "Hz")]
[DoubleFieldDisplay("UpperBound", "Lowest Frequency Upper Bound", 300, 1, 100000, "Hz")]
[DoubleFieldDisplay("CentralValue", "Lowest Frequency Central Value", 200, 1, 100000, "Hz")]
[DoubleFieldDisplay("RovingRadius", "Lowest Frequency Roving Radius", 50, 0, 100000, "Hz")]
[DoubleFieldDisplay("RovingRadialFactor", "Lowest Frequency Roving Radial Factor", 2, 1, 100000)]
public sealed class RovingLowestFrequency : RandomizingDoubleProperty, ILowestFrequency
{
    public double GetLowestFrequency(bool target) => DoubleValue;
}

/// <summary>The tones between the lowest frequency and the end of the band.</summary>
[PropertyGroupTitle("Component Distribution")]
[PropertyGroupInfo("How the tones lie between the lowest and the highest frequency.")]
public interface IComponentDistribution : IPropertyGroup
{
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
    [DoubleFieldDisplay("Carrier Spacing", 0.0625, 0, 100000, "octaves")]
    public double CarrierSpacing { get; set; }
    [DisplayInputFieldKey] public string CarrierSpacingKey { get; set; } = "";

    [DoubleFieldDisplay("Carrier Bandwidth", 5, 0, 100000, "octaves")]
    public double Bandwidth { get; set; }
    [DisplayInputFieldKey] public string BandwidthKey { get; set; } = "";

    public ChiSTMAudioClip.ComponentSpacing ComponentSpacing => ChiSTMAudioClip.ComponentSpacing.Log;

    public double GetFrequencySpacing() => CarrierSpacing;

    public double GetBandwidth() => Bandwidth;
}

[PropertyChoiceTitle("Harmonic")]
[PropertyChoiceInfo("Multiples of one frequency.")]
public sealed class HarmonicComponentDistribution : StimulusPropertyGroup, IComponentDistribution
{
    [DoubleFieldDisplay("Carrier Spacing", 1, 0, 100000, "Hz")]
    public double CarrierSpacing { get; set; }
    [DisplayInputFieldKey] public string CarrierSpacingKey { get; set; } = "";

    [DoubleFieldDisplay("Carrier Bandwidth", 5, 0, 100000, "octaves")]
    public double Bandwidth { get; set; }
    [DisplayInputFieldKey] public string BandwidthKey { get; set; } = "";

    public ChiSTMAudioClip.ComponentSpacing ComponentSpacing => ChiSTMAudioClip.ComponentSpacing.Harmonic;

    public double GetFrequencySpacing() => CarrierSpacing;

    public double GetBandwidth() => Bandwidth;
}
