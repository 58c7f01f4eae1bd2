/*
 * Decides which frequencies a composed sound consists of: one, many spread between two edges, or
 * the harmonics of a fundamental. The spread kinds share one base class, which asks the derived
 * class for the edges and lets Tones place the components between them. The harmonic kind combines
 * a fundamental, a count and a pair of limits. Before a sound is made, FindFault runs the same
 * GetFrequencies on the settings, but only if they are all known.
 */
using Quarl.Parameters;

namespace Brisel.Stimuli.Synthesized;

[PropertyGroupTitle("Spectral Composition")]
[PropertyGroupInfo("Stipulates how frequencies are selected")]
public interface ISpectralComposition : IPropertyGroup
{
    /// <summary>Hertz.</summary>
    IEnumerable<double> GetFrequencies();
}

[PropertyChoiceTitle("Single Waveform")]
[PropertyChoiceInfo("A single frequency")]
public sealed class SingleFrequencyComposition : StimulusPropertyGroup, ISpectralComposition, IVerifiedGroup
{
    [AppendSelection(typeof(FixedFrequency), typeof(Roving123Frequency), typeof(ControlledFrequency))]
    public IFrequency Frequency { get; set; } = null!;

    /// <summary>
    /// A list of one, so that callers can treat a single tone like the other compositions.
    /// </summary>
    public IEnumerable<double> GetFrequencies() => [Frequency.GetFrequency()];

    /// <summary>
    /// The fault is tied to the Frequency group, as it is the only setting that can cause it; the
    /// other compositions pass themselves.
    /// </summary>
    public SettingsFault? FindFault() => Frequency.IsKnown() ? SoundCheck.FindSilence([Frequency.GetFrequency()], Frequency) : null;
}

/// <summary>Many components between two frequencies.</summary>
public abstract class SpreadComposition : StimulusPropertyGroup, ISpectralComposition, IVerifiedGroup
{
    /// <summary>
    /// A count of 0 can be entered. The number is passed to Tones.Spread as it is.
    /// </summary>
    [IntFieldDisplay("Component Count", 1000, 0, 100000, "components")]
    [OverrideDefaultOrdering(1)]
    [FieldInfo("Of how many tones the sound is made. Usually 1000.")]
    public int ComponentCount { get; set; }
    [DisplayInputFieldKey] public string ComponentCountKey { get; set; } = "";

    [EnumDropdownDisplay("Frequency Distribution", FrequencyDistribution.Exponential, nameof(SetupMethods.FrequencyDistributionChoices))]
    [OverrideDefaultOrdering(1)]
    [FieldInfo(Explained.FrequencyDistribution)]
    public FrequencyDistribution FrequencyDistribution { get; set; }

    /// <summary>
    /// The steps are the same for each spread composition; only the edges differ, and they come
    /// from GetRange.
    /// </summary>
    public IEnumerable<double> GetFrequencies()
    {
        // Asked for once per call, so both edges come from the same reading of the settings, also
        // when these are drawn or controlled.
        var (lower, upper) = GetRange();
        return Tones.Spread(lower, upper, ComponentCount, FrequencyDistribution);
    }

    /// <summary>
    /// The edges in hertz, lower first, in the order in which Tones.Spread receives them.
    /// </summary>
    protected abstract (double Lower, double Upper) GetRange();

    /// <summary>
    /// GetFrequencies reads the nested groups, so one that is not known is enough to skip the
    /// check. Null then means only that nothing can be said yet.
    /// </summary>
    public SettingsFault? FindFault() => this.GetAllPropertyGroups().All(SoundCheck.IsKnown)
        ? SoundCheck.FindSilence(GetFrequencies(), this)
        : null;
}

[PropertyChoiceTitle("Spectral Band")]
[PropertyChoiceInfo("Frequencies distributed over a band defined by a central value and a range")]
public sealed class SpectralBandComposition : SpreadComposition
{
    [PropertyGroupTitle("Center Frequency")]
    [PropertyGroupInfo("The middle of the band.")]
    [AppendSelection(typeof(FixedFrequency), typeof(Roving123Frequency), typeof(ControlledFrequency))]
    public IFrequency CenterFrequency { get; set; } = null!;

    [AppendSelection(
        typeof(FixedExponentialBandwidth), typeof(FixedLinearBandwidth), typeof(RovingExponentialBandwidth), typeof(RovingLinearBandwidth),
        typeof(ControlledExponentialBandwidth), typeof(ControlledLinearBandwidth))]
    public IBandwidth Bandwidth { get; set; } = null!;

    /// <summary>
    /// The centre is read first, because the bandwidth needs it to find its edges: 1000 Hz with a
    /// fixed width of 200 Hz gives 900 to 1100 Hz.
    /// </summary>
    protected override (double Lower, double Upper) GetRange() => Bandwidth.GetRange(CenterFrequency.GetFrequency());
}

[PropertyChoiceTitle("Spectral Range")]
[PropertyChoiceInfo("Frequencies distributed over a band defined by the lower and upper bound")]
public sealed class SpectralRangeComposition : SpreadComposition
{
    /// <summary>
    /// The choices are the low variants, which begin at 200 Hz, so that the default band reaches
    /// from 200 to 1000 Hz. FixedFrequency_Low looks for this class as its parent to refuse a 0
    /// under an exponential distribution, where no octave begins.
    /// </summary>
    [PropertyGroupTitle("Lower Bound Frequency")]
    [PropertyGroupInfo("Where the band begins.")]
    [AppendSelection(typeof(FixedFrequency_Low), typeof(Roving123Frequency_Low), typeof(ControlledFrequency_Low))]
    public IFrequency LowerBoundFrequency { get; set; } = null!;

    [PropertyGroupTitle("Upper Bound Frequency")]
    [PropertyGroupInfo("Where the band ends.")]
    [AppendSelection(typeof(FixedFrequency), typeof(Roving123Frequency), typeof(ControlledFrequency))]
    public IFrequency UpperBoundFrequency { get; set; } = null!;

    /// <summary>
    /// The two bounds are settings of their own and are handed on unchanged, without a centre or a
    /// width.
    /// </summary>
    protected override (double Lower, double Upper) GetRange() => (LowerBoundFrequency.GetFrequency(), UpperBoundFrequency.GetFrequency());
}

[PropertyChoiceTitle("Harmonic Complex")]
[PropertyChoiceInfo("Frequencies selected as harmonics of a base frequency.")]
public sealed class HarmonicComplexComposition : StimulusPropertyGroup, ISpectralComposition, IVerifiedGroup
{
    /// <summary>
    /// A fundamental of 0 has no harmonics. FixedFrequency_Low recognises this class as its parent
    /// and reports a 0 that a variable brings in.
    /// </summary>
    [PropertyGroupTitle("Base Frequency")]
    [PropertyGroupInfo("The frequency of which the others are multiples.")]
    [AppendSelection(typeof(FixedFrequency_Low), typeof(Roving123Frequency_Low), typeof(ControlledFrequency_Low))]
    public IFrequency BaseFrequency { get; set; } = null!;

    [AppendSelection(typeof(FixedHarmonicCount), typeof(RovingHarmonicCount), typeof(ControlledHarmonicCount))]
    public IHarmonicCount HarmonicCount { get; set; } = null!;

    [AppendSelection(
        typeof(NoSpectralConstraints), typeof(SpectralConstraintLowerBound), typeof(SpectralConstraintUpperBound),
        typeof(SpectralConstraintRange))]
    public ISpectralConstraints SpectralConstraints { get; set; } = null!;

    /// <summary>
    /// Gathers the three settings, each read once, and leaves the choice of the multiples to
    /// Tones.Harmonics. The limits go along with the count, because they affect which harmonics are
    /// counted and not only which are kept.
    /// </summary>
    public IEnumerable<double> GetFrequencies()
    {
        var fundamental = BaseFrequency.GetFrequency();
        var count = HarmonicCount.GetCount();
        var (lower, upper) = SpectralConstraints.GetLimits();
        return Tones.Harmonics(fundamental, count, lower, upper);
    }

    /// <summary>
    /// Covers the base frequency, the count and the constraints, since GetFrequencies needs them
    /// all. If one is not known, the check is left out.
    /// </summary>
    public SettingsFault? FindFault() => this.GetAllPropertyGroups().All(SoundCheck.IsKnown)
        ? SoundCheck.FindSilence(GetFrequencies(), this)
        : null;
}

[PropertyGroupTitle("Spectral Constraints")]
[PropertyGroupInfo(
    "Allows the constraining of the frequency range considered for rendering.  Setting a base frequency of 10Hz, a component count of 3, "
    + "and a Minimum frequency of 100Hz would return 100Hz, 110Hz, and 120Hz")]
public interface ISpectralConstraints : IPropertyGroup
{
    /// <summary>Hertz.</summary>
    (double Lower, double Upper) GetLimits();
}

[PropertyChoiceTitle("None")]
[PropertyChoiceInfo("No spectral constraints are applied")]
public sealed class NoSpectralConstraints : StimulusPropertyGroup, ISpectralConstraints
{
    /// <summary>
    /// No limits are expressed as the widest ones, from 0 to the largest double, so the caller
    /// needs no special case.
    /// </summary>
    public (double Lower, double Upper) GetLimits() => (0, double.MaxValue);
}

/// <summary>
/// Counting begins at the bound: with a fundamental of 200 Hz, a bound of 500 Hz and a count of 3,
/// the harmonics are 600, 800 and 1000 Hz.
/// </summary>
[PropertyChoiceTitle("Lower Bound")]
[PropertyChoiceInfo("Harmonics are only created (and counted) above the lower bound.")]
[DoubleFieldDisplay("Value", "Frequency Lower Bound", 500, 0, 100000, "Hz")]
public sealed class SpectralConstraintLowerBound : SimpleValueStore<double>, ISpectralConstraints
{
    /// <summary>
    /// The upper side stays open, so here the count alone ends the series.
    /// </summary>
    public (double Lower, double Upper) GetLimits() => (Value, double.MaxValue);
}

/// <summary>
/// The field takes 0, but below the lowest frequency the bound would leave no harmonic to hear, so
/// RunsWith asks for more.
/// </summary>
[PropertyChoiceTitle("Upper Bound")]
[PropertyChoiceInfo("The harmonic series will be truncated at the upper bound.")]
[RunsWith(atLeast: SoundCheck.LowestFrequency)]
[DoubleFieldDisplay("Value", "Frequency Upper Bound", 2000, 0, 100000, "Hz")]
public sealed class SpectralConstraintUpperBound : SimpleValueStore<double>, ISpectralConstraints
{
    /// <summary>
    /// The lower side is 0, so the series begins at the fundamental and ends at the count or at the
    /// bound, whichever comes first.
    /// </summary>
    public (double Lower, double Upper) GetLimits() => (0, Value);
}

[PropertyChoiceTitle("Range")]
[PropertyChoiceInfo("The harmonic series will begin at the lower bound and be truncated at the upper bound.")]
public sealed class SpectralConstraintRange : StimulusPropertyGroup, ISpectralConstraints
{
    /// <summary>
    /// May be 0, which is the same as no lower limit in the classes above; only the upper bound has
    /// a RunsWith limit.
    /// </summary>
    [DoubleFieldDisplay("Frequency Lower Bound", 500, 0, 100000, "Hz")]
    [FieldInfo("The lowest harmonic. Usually 500 Hz.")]
    public double LowerBound { get; set; }
    [DisplayInputFieldKey] public string LowerBoundKey { get; set; } = "";

    [RunsWith(atLeast: SoundCheck.LowestFrequency)]
    [DoubleFieldDisplay("Frequency Upper Bound", 2000, 0, 100000, "Hz")]
    [FieldInfo("Harmonics above this are left out. Usually 2000 Hz.")]
    public double UpperBound { get; set; }
    [DisplayInputFieldKey] public string UpperBoundKey { get; set; } = "";

    /// <summary>
    /// Both limits apply together with the count. With the defaults and a fundamental of 200 Hz
    /// there is room for the eight harmonics from 600 to 2000 Hz, so a count of 15 is not reached.
    /// </summary>
    public (double Lower, double Upper) GetLimits() => (LowerBound, UpperBound);
}
