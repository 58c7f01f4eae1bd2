/*
 * Filters a mono stream with one of four second-order filters. ApplyTransform refuses other
 * streams, reads the critical frequency from its group and picks the filter method by type; the
 * quality factor and the RMS behavior are passed along unchanged. The frequency may be fixed,
 * random or controlled, and the transform treats these alike through ICriticalFrequency.
 */
using Quarl.Audio;
using Quarl.Audio.Filters;
using Quarl.Parameters;

namespace Brisel.Stimuli.Transforms;

/// <summary>
/// FilterTypes lists these members by itself, so a new one turns up in the dropdown at once.
/// ApplyTransform needs a case for it too, or choosing it throws.
/// </summary>
public enum SimpleFilterType
{
    Bandpass = 0,
    Highpass = 1,
    Lowpass = 2,
    Notch = 3,
}

[PropertyChoiceTitle("BiQuad Filter", "Q Filter")]
[PropertyChoiceInfo(
    "Apply a spectral filter to the underlying stimulus, characterized by the Quality Factor.  For Bandpass filters, Q is the Critical "
    + "Frequency divided by the -3db bandwidth.  A Lowpass filter with a Q of 2^(-0.5), or ~0.7071, is a 2nd order Butterworth Filter.  "
    + "Lower Q filters have a slower rolloff.")]
public sealed class BiQuadFilterTransform : TransformBase
{
    [EnumDropdownDisplay("Filter Type", SimpleFilterType.Bandpass, nameof(FilterTypes))]
    [FieldInfo("Which frequencies pass: a band, low ones, high ones, or all but a band.")]
    public SimpleFilterType FilterType { get; set; }

    [AppendSelection(typeof(FixedCriticalFrequency), typeof(RovingCriticalFrequency), typeof(ControlledCriticalFrequency))]
    public ICriticalFrequency CriticalFrequency { get; set; } = null!;

    /// <summary>
    /// For a band at 1000 Hz, a factor of 2 gives a width of 500 Hz, and the default of about 0.71
    /// gives about 1414 Hz. Higher numbers make the band narrower.
    /// </summary>
    [DoubleFieldDisplay("Quality Factor", 0.70710678118, 0, 100000, "Hz")]
    [FieldInfo("How sharply the filter cuts: its frequency divided by the width of the band. Has no unit. Usually 0.71.")]
    public double QualityFactor { get; set; }
    [DisplayInputFieldKey] public string QualityFactorKey { get; set; } = "";

    /// <summary>
    /// Not used in this class itself: the filter method gets it and decides by it what becomes of
    /// the stream's RMS level.
    /// </summary>
    [EnumDropdownDisplay("RMS Behavior", TransformRMSBehavior.Recalculate, nameof(SetupMethods.GetRMSBehaviorChoices))]
    [FieldInfo(Explained.RmsBehavior)]
    public TransformRMSBehavior RMSBehavior { get; set; }

    public override IQuarlStream ApplyTransform(IQuarlStream inputStream)
    {
        // A stereo stream is refused and not mixed down, so this transform has to come before one
        // that makes the sound stereo.
        if (inputStream.Channels != 1)
        {
            throw this.Refuse($"QFilters can only be applied to Mono streams.  Input stream has {inputStream.Channels} channels");
        }
        // Read once, ahead of the choice, so that the four cases work with the same number even if
        // the group is random or controlled.
        var frequency = CriticalFrequency.GetCriticalFrequency();
        return FilterType switch
        {
            SimpleFilterType.Bandpass => inputStream.BiQuadBandpassFilter(frequency, QualityFactor, RMSBehavior),
            SimpleFilterType.Highpass => inputStream.BiQuadHighpassFilter(frequency, QualityFactor, RMSBehavior),
            SimpleFilterType.Lowpass => inputStream.BiQuadLowpassFilter(frequency, QualityFactor, RMSBehavior),
            SimpleFilterType.Notch => inputStream.BiQuadNotchFilter(frequency, QualityFactor, RMSBehavior),
            _ => throw new NotSupportedException($"Unsupported FilterType: {FilterType}"),
        };
    }

    /// <summary>
    /// The label is the member's own name, such as "Lowpass", so renaming a member changes what the
    /// user reads.
    /// </summary>
    private static IEnumerable<ValueNamePair> FilterTypes() =>
        Enum.GetValues<SimpleFilterType>().Select(type => new ValueNamePair(type, $"{type}"));
}

[PropertyGroupTitle("Critical Frequency")]
[PropertyGroupInfo("The frequency at which the filter works.")]
public interface ICriticalFrequency : IPropertyGroup
{
    /// <summary>Hertz.</summary>
    double GetCriticalFrequency();
}

[DoubleFieldDisplay("Value", "Frequency", 1000, 0, 100000, "Hz")]
public sealed class FixedCriticalFrequency : SimpleValueStore<double>, ICriticalFrequency
{
    public double GetCriticalFrequency() => Value;
}

/// <summary>
/// The default bounds lie 100 Hz below and 111 Hz above the centre, which makes them equal as
/// ratios: 1000 / 900 and 1111 / 1000 are both about 1.11.
/// </summary>
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[RovingDisplay("Critical Frequency", 1000, radius: 100, lower: 900, upper: 1111, minimum: 0, maximum: 100000, "Hz")]
public sealed class RovingCriticalFrequency : RandomizingDoubleProperty, ICriticalFrequency
{
    public double GetCriticalFrequency() => DoubleValue;
}

/// <summary>
/// By default the frequency starts at 1000 Hz and is held between 200 and 8000 Hz; 0 and 100000 Hz
/// bound what can be entered.
/// </summary>
[ControlledDisplay("Critical Frequency", 1000, lowest: 200, highest: 8000, step: 10, towards: 0, minimum: 0, maximum: 100000, "Hz")]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 13, 1, 100000)]
public sealed class ControlledCriticalFrequency : ControlledSimpleDoubleProperty, ICriticalFrequency
{
    public double GetCriticalFrequency() => GetValue();
}
