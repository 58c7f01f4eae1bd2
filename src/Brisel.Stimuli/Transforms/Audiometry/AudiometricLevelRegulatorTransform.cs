/*
 * Scales a stream to a level in dB HL with the help of the headphones' calibration. The transform
 * takes the level from one group and the calibration set and frequency from another, and hands
 * them to AudiometricRegulate together with the safety limit. Tone and narrowband sources need a
 * frequency, because the calibration depends on it; the broadband source has none. Apart from
 * playing, the groups can be asked for faults and reservations: whether a level is too high,
 * whether a calibration profile exists, and whether the calibration's frequency fits the sounds it
 * is applied to.
 */
using Brisel.Stimuli.Synthesized;
using Quarl.Audio;
using Quarl.Audio.Audiometry;
using Quarl.Data;
using Quarl.Parameters;

namespace Brisel.Stimuli.Transforms.Audiometry;

/// <summary>Sets a level in dB HL: relative to what people with normal hearing just hear of such a sound.</summary>
[PropertyChoiceTitle("Audiometric Level Regulator")]
[PropertyChoiceInfo(
    "Sets the loudness in dB HL, as audiograms show it: 0 is what healthy ears just hear. "
    + "The level is that of the whole sound, pauses included: digits with pauses are 2 to 3 dB louder.  "
    + "Level Regulator Transforms scale the stream's RMS to match the requested level (dB HL).  If the underlying stimulus provides the "
    + "RMS Level, it is not recalculated.  For example, by default a Sine wave with a Ramp will not be scaled considering the ramp since "
    + "windowing does not force a recalculation of the RMS level.  Level Regulation after Spatialization will scale the stimulus based on "
    + "the Pre-Spatialization RMS Level")]
public sealed class AudiometricLevelRegulatorTransform : TransformBase, ILevelSetter, IQualifiedGroup
{
    [AppendSelection(typeof(ToneCalibrationSource), typeof(NarrowbandCalibrationSource), typeof(BroadbandCalibrationSource))]
    public ICalibrationSource CalibrationSource { get; set; } = null!;

    [AppendSelection(
        typeof(FixedAudiometricStimulusLevel), typeof(RovingAudiometricStimulusLevel), typeof(ControlledAudiometricStimulusLevel))]
    public IAudiometricStimulusLevel StimulusLevel { get; set; } = null!;

    public override bool RegulatesLevel => true;

    /// <summary>
    /// Level, set and frequency are read on each call, so a random or controlled value can differ
    /// from one stream to the next.
    /// </summary>
    public override IQuarlStream ApplyTransform(IQuarlStream inputStream) => inputStream.AudiometricRegulate(
        StimulusLevel.GetStimulusLevel(), CalibrationSource.GetCalibrationSet(), CalibrationSource.GetFrequency(),
        OutputSettings.Cached.SafetyLimit);

    /// <summary>
    /// Uses the same calibration set and frequency as ApplyTransform, so that the check judges the
    /// level as it will be played. If one of the two changes its source, the other has to follow.
    /// </summary>
    public double FindExcess(double level) =>
        LevelRegulation.FindExcess(level, CalibrationSource.GetCalibrationSet(), CalibrationSource.GetFrequency(), StandardSettings.LimitsLevel);

    /// <summary>
    /// Null means there is nothing to warn of, which is so once a calibration profile exists.
    /// Without one the sound is still played, and the text is only advice.
    /// </summary>
    public string? FindReservation() => AudiometricCalibration.HasCalibrationProfile() ? null
        : "dB HL aren't calibrated on this device: the sounds may be 20 dB softer or louder than their numbers. Do a \"Meter calibration\" in the "
            + "settings, or take the \"Level Regulator\", which sets dB SPL.";
}

/// <summary>Which of the headphones' calibrations a sound is levelled with.</summary>
[PropertyGroupTitle("Calibration Source")]
[PropertyGroupInfo("Which of the headphones' calibrations sets the level.")]
public interface ICalibrationSource : IPropertyGroup
{
    AudiometricCalibration.CalibrationSet GetCalibrationSet();

    /// <summary>Hertz; not a number for broadband sounds.</summary>
    double GetFrequency();
}

/// <summary>
/// The derived classes differ in nothing but the calibration set they pass in; the frequency and
/// its check are shared.
/// </summary>
public abstract class FrequencyCalibrationSource(AudiometricCalibration.CalibrationSet calibrationSet)
    : StimulusPropertyGroup, ICalibrationSource, IQualifiedGroup
{
    [AppendSelection(typeof(FixedFrequency), typeof(ControlledFrequency))]
    public IFrequency Frequency { get; set; } = null!;

    public AudiometricCalibration.CalibrationSet GetCalibrationSet() => calibrationSet;

    public double GetFrequency() => Frequency.GetFrequency();

    /// <summary>
    /// Ears need 12.5 dB more at 250 Hz than at 1000 Hz. So a level in dB HL holds for one frequency. Where that and the sound's own both
    /// change, they may well be the same.
    /// </summary>
    public string? FindReservation()
    {
        // Known means that the frequency can be read as a number now. GetFrequency is compared and
        // shown below only where this holds.
        var isKnown = Frequency.IsKnown();
        // The search needs a transform above this group, because ShouldApply is asked of it;
        // without one the query would fail on null.
        var regulator = this.GetAbove<TransformBase>()!;
        // A regulator inside a single stimulus is compared with that stimulus alone. Otherwise the
        // sounds of the collection above count, and with no collection the list is empty and the
        // result is null.
        var sounds = this.GetAbove<StimulusBase>() is { } only ? [only] : this.GetAbove<StimulusCollection>()?.Stimuli ?? [];
        // Looks for sounds that meet the regulator in at least one case, target or not, and whose
        // own frequency doesn't fit. Frequencies that belong to a calibration source or to the two
        // named compositions are left out. Two known frequencies clash if they differ at all: 1000
        // Hz here and 250 Hz there is reported, 1000 and 1000 is not. One known and one unknown
        // clash too. Two unknown ones are passed over, as they may move together.
        var others =
            from sound in sounds
            where ((bool[])[true, false]).Any(target => regulator.ShouldApply(target) && sound.AppliesTo(target))
            from frequency in sound.GetAll<IFrequency>()
            where frequency.GetParent() is not (ICalibrationSource or HarmonicComplexComposition or SpectralRangeComposition)
            where frequency.IsKnown() ? !isKnown || frequency.GetFrequency() != GetFrequency() : isKnown
            select frequency.IsKnown()
                ? $"\"{sound.ItemTitle}\" has {frequency.GetFrequency()} Hz"
                : $"that of \"{sound.ItemTitle}\" {DescribeChange(frequency)}";
        // The query is lazy, so the search ends at the first clash; one example is enough for the
        // warning.
        if (others.FirstOrDefault() is not { } other) return null;
        var own = isKnown ? $"of {GetFrequency()} Hz" : $"whose frequency {DescribeChange(Frequency)}";
        return $"The level is that of a sound {own}, but {other}. It will be too soft or too loud, unless both frequencies are the same.";
    }

    /// <summary>
    /// Serves frequencies that aren't known. Those that are neither random nor controlled are taken
    /// to get their value from a variable.
    /// </summary>
    private static string DescribeChange(IFrequency frequency) =>
        frequency is IRandomizer or IControlled ? "changes" : "comes from a variable";
}

[PropertyChoiceTitle("Tone")]
[PropertyChoiceInfo("For pure tones: the calibration at their frequency.")]
public sealed class ToneCalibrationSource() : FrequencyCalibrationSource(AudiometricCalibration.CalibrationSet.PureTone);

[PropertyChoiceTitle("Narrowband")]
[PropertyChoiceInfo("For narrow bands of noise: the calibration at their centre.")]
public sealed class NarrowbandCalibrationSource() : FrequencyCalibrationSource(AudiometricCalibration.CalibrationSet.Narrowband);

[PropertyChoiceTitle("Broadband")]
[PropertyChoiceInfo("For speech and wide noise.")]
public sealed class BroadbandCalibrationSource : StimulusPropertyGroup, ICalibrationSource
{
    public AudiometricCalibration.CalibrationSet GetCalibrationSet() => AudiometricCalibration.CalibrationSet.Broadband;

    /// <summary>
    /// Not a number is unequal even to itself, so code that looks for this case has to use
    /// double.IsNaN and not a comparison.
    /// </summary>
    public double GetFrequency() => double.NaN;
}

/// <summary>How loud a stimulus is, in dB HL.</summary>
[PropertyGroupTitle("Stimulus Level")]
[PropertyGroupInfo("How loud the sound is in dB HL: 0 is what young healthy ears just hear.")]
public interface IAudiometricStimulusLevel : IPropertyGroup
{
    double GetStimulusLevel();
}

/// <summary>
/// The field admits up to 200 dB HL, so its range is not what keeps the level down: FindFault hands
/// the value to SoundCheck as well.
/// </summary>
[DoubleFieldDisplay("Value", "Presentation Level", 50, -100, 200, "dB HL")]
public sealed class FixedAudiometricStimulusLevel : SimpleValueStore<double>, IAudiometricStimulusLevel, IVerifiedGroup
{
    public double GetStimulusLevel() => Value;

    public SettingsFault? FindFault() => SoundCheck.FindExcess("Presentation Level", Value, "dB HL");
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[RovingDisplay("Presentation Level", 50, radius: 3, lower: 47, upper: 53, minimum: -100, maximum: 200, "dB HL")]
[DoubleFieldDisplay("RovingRadius", "Presentation Level Roving Radius", 3, 0, 200, "dB")]
public sealed class RovingAudiometricStimulusLevel : RandomizingDoubleProperty, IAudiometricStimulusLevel, IVerifiedGroup
{
    public double GetStimulusLevel() => DoubleValue;

    /// <summary>
    /// The check gets the whole group and not a number from GetStimulusLevel, since a random level
    /// has no single value to judge.
    /// </summary>
    public SettingsFault? FindFault() => this.FindExcess("dB HL");
}

[ControlledDisplay("Presentation Level", 50, lowest: -20, highest: 90, step: 2, towards: 0, minimum: -100, maximum: 200, "dB HL")]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 2, 0, 200, "dB")]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 200)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 200)]
public sealed class ControlledAudiometricStimulusLevel : ControlledLevel, IAudiometricStimulusLevel
{
    public override string Unit => "dB HL";

    public double GetStimulusLevel() => GetValue();
}
