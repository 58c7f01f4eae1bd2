/*
 * Builds carriers out of many tones that together fill a range of frequencies. A derived class
 * supplies the range through GetRange; the base class spreads CarrierCount frequencies over it and
 * has a strength and phase drawn for each. The band takes its range from a centre and a width in
 * octaves, the noise from two bounds. FindFault repeats the spreading without the drawing, so
 * settings that leave nothing to hear can be reported before a sound is built.
 */
using Brisel.Stimuli.Synthesized;
using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>Many tones of random strength and phase between two frequencies: a noise.</summary>
public abstract class SpreadCarrier : RandomizingStimulusPropertyGroup, ICarrier, IVerifiedGroup
{
    [EnumDropdownDisplay("Frequency Distribution", FrequencyDistribution.Exponential, nameof(SetupMethods.FrequencyDistributionChoices))]
    [FieldInfo(Explained.FrequencyDistribution)]
    public FrequencyDistribution FrequencyDistribution { get; set; }

    [IntFieldDisplay("Carrier Tone Count", 10000, 0, 100000, "tones")]
    [FieldInfo("Of how many tones the noise is made. Usually 10000.")]
    public int CarrierCount { get; set; }
    [DisplayInputFieldKey] public string CarrierCountKey { get; set; } = "";

    [EnumDropdownDisplay("Amplitude Distribution", AmplitudeDistribution.Rayleigh, nameof(SetupMethods.AmplitudeDistributionChoices))]
    [FieldInfo(Explained.AmplitudeDistribution)]
    public AmplitudeDistribution AmplitudeDistribution { get; set; }

    [EnumDropdownDisplay("Amplitude Factor", AmplitudeFactor.White, nameof(SetupMethods.AmplitudeFactorChoices))]
    [FieldInfo(Explained.SpectralWeight)]
    public AmplitudeFactor AmplitudeFactor { get; set; }

    public CarrierScheme CarrierScheme => CarrierScheme.ToneCollection;

    public IEnumerable<ComplexCarrierTone> GetCarrierTones(bool target)
    {
        var (lowest, highest) = GetRange(target);
        // Select is lazy: the draws happen while the result is enumerated, and a second
        // enumeration draws again from the Randomizer. Whoever needs the same noise twice must
        // copy the tones first, as Clicks does for its two clicks.
        return Tones.Spread(lowest, highest, CarrierCount, FrequencyDistribution)
            .Select(frequency => Tones.Draw(frequency, AmplitudeFactor, AmplitudeDistribution, Randomizer));
    }

    /// <summary>
    /// Hertz. FindFault calls this before any sound is built, so an override must be able to answer
    /// from the settings alone.
    /// </summary>
    protected abstract (double Lowest, double Highest) GetRange(bool target);

    public SettingsFault? FindFault()
    {
        // A nested group that roves or is controlled has no settled value yet, so the check is
        // left out. The carrier itself isn't asked: its randomizer goes to Draw and not to Spread,
        // so it doesn't move the frequencies.
        if (!this.GetAllPropertyGroups().All(SoundCheck.IsKnown)) return null;
        var (lowest, highest) = GetRange(target: true);
        return SoundCheck.FindSilence(Tones.Spread(lowest, highest, CarrierCount, FrequencyDistribution), this);
    }
}

[PropertyChoiceTitle("Band")]
[PropertyChoiceInfo("Many tones around a centre.")]
public abstract class BandCarrier : SpreadCarrier
{
    [AppendSelection(typeof(FixedCenterFrequency), typeof(RovingCenterFrequency))]
    public ICenterFrequency CenterFrequency { get; set; } = null!;

    [DoubleFieldDisplay("Carrier Bandwidth", 1, 0, 100000, "octaves")]
    [FieldInfo("How broad the band is. Usually 1 octave.")]
    public double Bandwidth { get; set; }
    [DisplayInputFieldKey] public string BandwidthKey { get; set; } = "";

    protected override (double Lowest, double Highest) GetRange(bool target) =>
        IBandwidth.InOctaves(CenterFrequency.GetCenterFrequency(target), Bandwidth);
}

public sealed class BandCarrierDistribution : BandCarrier, ICarrierDistribution;

[PropertyChoiceTitle("Noise")]
[PropertyChoiceInfo("Many tones between two frequencies, which sound like noise.")]
public abstract class NoiseCarrier : SpreadCarrier
{
    [DoubleFieldDisplay("Carrier Frequency Lower Bound", 20, 0, 100000, "Hz")]
    [FieldInfo("Where the noise begins. Usually 20 Hz.")]
    public double LowerBound { get; set; }
    [DisplayInputFieldKey] public string LowerBoundKey { get; set; } = "";

    [DoubleFieldDisplay("Carrier Frequency Upper Bound", 16000, 0, 100000, "Hz")]
    [FieldInfo("Where the noise ends. Usually 16000 Hz.")]
    public double UpperBound { get; set; }
    [DisplayInputFieldKey] public string UpperBoundKey { get; set; } = "";

    protected override (double Lowest, double Highest) GetRange(bool target) => (LowerBound, UpperBound);
}

public sealed class NoiseCarrierDistribution : NoiseCarrier, ICarrierDistribution;

public sealed class NoiseCarrierComposition : NoiseCarrier, ICarrierComposition
{
    /// <summary>
    /// Clicks hands all tones to the waveform in one GetStream call, so the types offered here must
    /// accept a sequence.
    /// </summary>
    [AppendSelection(typeof(SineWaveform), typeof(SquareWaveform), typeof(TriangleWaveform))]
    public IWaveform Waveform { get; set; } = null!;

    public IWaveform GetWaveform() => Waveform;
}
