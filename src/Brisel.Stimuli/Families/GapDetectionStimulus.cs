/*
 * Plays a carrier sound whose amplitude is multiplied by a smaller factor, or by 0, for a stretch
 * around its middle. PlaceGap turns the durations and the offset into samples, and
 * FindMisplacement tells whether the gap fits. The settings check and the renderer use both, so
 * they judge a gap in the same way. The depth groups turn a linear depth or a drop in decibels
 * into the factor. Times are entered in milliseconds and handed on in seconds.
 */
using Quarl.Audio;
using Quarl.Audio.Envelopes;
using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>A sound, mostly noise, that becomes softer for a moment.</summary>
[PropertyChoiceTitle("Gap In Noise Detection", "GapInNoise")]
[PropertyChoiceInfo("Noise that becomes softer for a moment.")]
public sealed class GapDetectionStimulus : StimulusBase, IVerifiedGroup
{
    [AppendSelection(typeof(FixedStimulusDuration), typeof(RovingStimulusDuration), typeof(ControlledStimulusDuration))]
    public IStimulusDuration StimulusDuration { get; set; } = null!;

    [AppendSelection(
        typeof(FixedLinearGapDepth), typeof(FixedExponentialGapDepth), typeof(RovingLinearGapDepth), typeof(RovingExponentialGapDepth),
        typeof(ControlledLinearGapDepth), typeof(ControlledExponentialGapDepth))]
    public IGapDepth GapDepth { get; set; } = null!;

    [AppendSelection(typeof(FixedGapDuration), typeof(RovingGapDuration), typeof(ControlledGapDuration))]
    public IGapDuration GapDuration { get; set; } = null!;

    [AppendSelection(typeof(FixedGapPosition), typeof(RovingGapPosition))]
    public IGapPosition GapPosition { get; set; } = null!;

    [AppendSelection(
        typeof(NoiseCarrierComposition), typeof(WhiteNoiseCarrierComposition), typeof(FixedSingleToneCarrierComposition),
        typeof(RovingSingleToneCarrierComposition), typeof(FixedHarmonicComplexCarrierComposition),
        typeof(RovingHarmonicComplexCarrierComposition))]
    public ICarrierComposition CarrierComposition { get; set; } = null!;

    public override SoundBase ConstructSound() => new GapDetectionRenderer(this);

    public SettingsFault? FindFault()
    {
        // The place can be judged beforehand only if the duration, the gap and the offset are all
        // known. Otherwise this reports nothing, and BuildBuffer refuses a misplaced gap when it
        // comes up.
        if (!AppliesTo(true) || !StimulusDuration.IsKnown() || !GapDuration.IsKnown() || !GapPosition.IsKnown()) return null;
        var (frames, before, gap) = PlaceGap(target: true);
        return FindMisplacement(frames, before, gap) is { } misplacement ? $"{misplacement} Look at \"Gap Duration\" and \"Gap Offset\"." : null;
    }

    /// <summary>The length of the sound, and of what comes before the gap and of the gap itself, in samples.</summary>
    internal (int Frames, int Before, int Gap) PlaceGap(bool target)
    {
        // The added 1 leaves at least one sample even for a duration of 0.
        var frames = (int)(StimulusDuration.GetStimulusDuration(target) * SamplingRate + 1);
        // The fraction is cut off, so a gap shorter than one sample becomes 0 and counts as no
        // gap.
        var gap = (int)(GapDuration.GetDuration(target) * SamplingRate);
        // Puts the middle of the gap at the middle of the sound, moved by the offset. At 44100
        // samples a second, a sound of 500 ms has 22051 samples and a gap of 4 ms has 176. With no
        // offset, 11025 - 88 = 10937 samples come before the gap and 10938 after it.
        return (frames, frames / 2 + (int)(GapPosition.GetOffset(target) * SamplingRate) - gap / 2, gap);
    }

    /// <summary>
    /// A gap may touch either end of the sound, and one of less than a sample can't be misplaced.
    /// The long 1000L keeps the product from overflowing, which an int would do beyond about 2.1
    /// million samples. The milliseconds in the message lose their fractions.
    /// </summary>
    internal static string? FindMisplacement(int frames, int before, int gap) => gap >= 1 && (before < 0 || before + gap > frames)
        ? $"The gap lies outside the sound: it would be from {before * 1000L / SamplingRate} to {(before + gap) * 1000L / SamplingRate} ms, "
            + $"and the sound has {frames * 1000L / SamplingRate} ms."
        : null;
}

internal sealed class GapDetectionRenderer(GapDetectionStimulus stimulus) : SoundBase(stimulus)
{
    protected override IQuarlStream BuildBuffer(bool target, int index)
    {
        var (frames, before, gap) = stimulus.PlaceGap(target);
        // Uses the number of samples instead of the duration setting, so that the carrier covers
        // the added sample too. Without the cast, whole-number division would make any sound under
        // a second 0 s long.
        var carrier = stimulus.CarrierComposition.GetCarrierStream(target, frames / (double)SamplingRate);
        // Without a gap the factor is 1 throughout, and neither depth nor position matters. This
        // also catches a negative gap from a wide rove, before it could become the length of an
        // envelope.
        if (gap < 1) return carrier.ApplyEnvelope(new ConstantEnvelope(1, frames));
        if (GapDetectionStimulus.FindMisplacement(frames, before, gap) is { } misplacement) throw stimulus.GapPosition.Refuse(misplacement);

        // A wide rove reaches beyond silence, and beyond no gap at all.
        var factor = Math.Clamp(stimulus.GapDepth.GetDepth(target), 0, 1);
        // The three lengths add up to the number of samples. The check above keeps the first and
        // last from being negative, though either is 0 when the gap touches an end.
        return carrier.ApplyEnvelope(new EnvelopeConcatenator(
            new ConstantEnvelope(1, before), new ConstantEnvelope(factor, gap), new ConstantEnvelope(1, frames - gap - before)));
    }
}

[PropertyGroupTitle("Gap Depth", "GapDepth")]
[PropertyGroupInfo("The depth of the gap. A larger value depth corresponds to lower amplitude signals in the gap region.")]
public interface IGapDepth : IPropertyGroup
{
    /// <summary>What the amplitude is multiplied by.</summary>
    double GetDepth(bool target);

    internal const string LinearInfo =
        "A value between 0 and 1 specifying the amplitude change during the gap region. A depth of 1 is maximum (total elimination of the "
        + "signal within the gap region).";

    internal const string ExponentialInfo =
        "A value between 0 and 140 specifying the level drop during the gap region. A depth of 20dB means the amplitude in the gap region is "
        + "reduced by a factor of 10.";

    /// <summary>
    /// A drop of 0 dB gives 1, 20 dB gives 0.1 and 140 dB gives 0.0000001, so no drop reaches
    /// complete silence. A negative drop gives more than 1, which the renderer cuts to 1.
    /// </summary>
    internal static double FromDecibels(double drop) => Math.Pow(10, -drop / 20);
}

[PropertyChoiceTitle("Fixed (Linear)")]
[PropertyChoiceInfo(IGapDepth.LinearInfo)]
[DoubleFieldDisplay("Value", "Gap Depth", 1, 0, 1)]
[DoubleFieldDisplay("StandardValue", "Standard Gap Depth", 1, 0, 1)]
public sealed class FixedLinearGapDepth : SimpleDoubleValueStore, IGapDepth
{
    /// <summary>
    /// Turns the depth around, because callers multiply by the result: a depth of 0.25 leaves 0.75
    /// of the amplitude, and a depth of 1 leaves nothing.
    /// </summary>
    public double GetDepth(bool target) => 1 - GetValue(target);
}

[PropertyChoiceTitle("Fixed (Exponential)")]
[PropertyChoiceInfo(IGapDepth.ExponentialInfo)]
[DoubleFieldDisplay("Value", "Gap Depth", 30, 0, 140, "dB")]
[DoubleFieldDisplay("StandardValue", "Standard Gap Depth", 30, 0, 140, "dB")]
public sealed class FixedExponentialGapDepth : SimpleDoubleValueStore, IGapDepth
{
    /// <summary>
    /// The default of 30 dB leaves about 0.032 of the amplitude.
    /// </summary>
    public double GetDepth(bool target) => IGapDepth.FromDecibels(GetValue(target));
}

[PropertyChoiceTitle("Roving (Linear)")]
[PropertyChoiceInfo(IGapDepth.LinearInfo)]
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq123))]
[RovingDisplay("Gap Depth", 0.5, radius: 0.125, lower: 0.125, upper: 0.875, minimum: 0, maximum: 1)]
public sealed class RovingLinearGapDepth : RandomizingDoubleProperty, IGapDepth
{
    /// <summary>
    /// A rove to a depth of 1.1 gives -0.1. The renderer raises that to 0, since a negative factor
    /// would turn the wave over and make it audible again.
    /// </summary>
    public double GetDepth(bool target) => 1 - DoubleValue;
}

[PropertyChoiceTitle("Roving (Exponential)")]
[PropertyChoiceInfo(IGapDepth.ExponentialInfo)]
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq123))]
[RovingDisplay("Gap Depth", 20, radius: 10, lower: 10, upper: 30, minimum: 0, maximum: 140, "dB")]
[DoubleFieldDisplay("RovingRadialFactor", "Gap Depth Roving Radial Factor", 2, 1, 100000, "dB")]
public sealed class RovingExponentialGapDepth : RandomizingDoubleProperty, IGapDepth
{
    /// <summary>
    /// The rove is in decibels and is converted afterwards, so 10 to 30 dB becomes a factor from
    /// about 0.32 down to 0.032.
    /// </summary>
    public double GetDepth(bool target) => IGapDepth.FromDecibels(DoubleValue);
}

[PropertyChoiceTitle("Controlled (Linear)", "", ChoiceRenderingModifier.Controlled)]
[PropertyChoiceInfo(IGapDepth.LinearInfo)]
[ControlledDisplay("Gap Depth", 0.5, lowest: 0, highest: 1, step: 0.125, towards: 1, minimum: 0, maximum: 1, Standard = 1)]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 100000)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 10, 1, 100000)]
public sealed class ControlledLinearGapDepth : ControlledDoubleProperty, IGapDepth
{
    /// <summary>
    /// A standard depth of 1 gives a factor of 0, so the standard is silent in its gap, while a
    /// target of 0.5 keeps half the amplitude.
    /// </summary>
    public double GetDepth(bool target) => 1 - GetValue(target);
}

[PropertyChoiceTitle("Controlled (Exponential)", "", ChoiceRenderingModifier.Controlled)]
[PropertyChoiceInfo(IGapDepth.ExponentialInfo)]
[ControlledDisplay("Gap Depth", 30, lowest: 0, highest: 140, step: 2, towards: 0, minimum: 0, maximum: 140, "dB", Standard = 30)]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 100000)]
public sealed class ControlledExponentialGapDepth : ControlledDoubleProperty, IGapDepth
{
    public double GetDepth(bool target) => IGapDepth.FromDecibels(GetValue(target));
}

/// <summary>People enter milliseconds.</summary>
[PropertyGroupTitle("Gap Duration", "GapDuration")]
[PropertyGroupInfo("How long the sound is softer.")]
public interface IGapDuration : IPropertyGroup
{
    /// <summary>Seconds.</summary>
    double GetDuration(bool target);
}

[DoubleFieldDisplay("Value", "Gap Duration", 4, 0, 10000, "ms")]
[DoubleFieldDisplay("StandardValue", "Standard Gap Duration", 4, 0, 10000, "ms")]
public sealed class FixedGapDuration : SimpleDoubleValueStore, IGapDuration
{
    /// <summary>
    /// Target and standard have separate durations. A standard of 0 plays without a gap, so only
    /// the target has one.
    /// </summary>
    public double GetDuration(bool target) => GetValue(target) * 0.001;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq123))]
[RovingDisplay("Gap Duration", 4, radius: 2, lower: 2, upper: 6, minimum: 0, maximum: 10000, "ms")]
public sealed class RovingGapDuration : RandomizingDoubleProperty, IGapDuration
{
    /// <summary>
    /// Target and standard share the drawn duration. A value below zero stays negative here, and
    /// the renderer plays it as a sound without a gap.
    /// </summary>
    public double GetDuration(bool target) => DoubleValue * 0.001;
}

[ControlledDisplay("Gap Duration", 4, lowest: 0, highest: 20, step: 2, towards: 0, minimum: 0, maximum: 10000, "ms", Standard = 4)]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 100000)]
public sealed class ControlledGapDuration : ControlledDoubleProperty, IGapDuration
{
    /// <summary>
    /// Very small values end as no gap: at 44100 samples a second, 0.02 ms is less than one sample.
    /// </summary>
    public double GetDuration(bool target) => GetValue(target) * 0.001;
}

/// <summary>People enter milliseconds.</summary>
[PropertyGroupTitle("Gap Position", "GapPosition")]
[PropertyGroupInfo(
    "The temporal offset of the middle of the gap relative to the middle of the stimulus. Positive values delay the onset of the gap, moving "
    + "it later in the stimulus.")]
public interface IGapPosition : IPropertyGroup
{
    /// <summary>Seconds.</summary>
    double GetOffset(bool target);
}

[DoubleFieldDisplay("Value", "Gap Offset", 0, -10000, 10000, "ms")]
[DoubleFieldDisplay("StandardValue", "Standard Gap Offset", 0, -10000, 10000, "ms")]
public sealed class FixedGapPosition : SimpleDoubleValueStore, IGapPosition
{
    public double GetOffset(bool target) => GetValue(target) * 0.001;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq123))]
[RovingDisplay("Gap Offset", 0, radius: 100, lower: -100, upper: 100, minimum: -10000, maximum: 10000, "ms")]
public sealed class RovingGapPosition : RandomizingLinearDoubleProperty, IGapPosition
{
    /// <summary>
    /// The offset may be negative, which moves the gap towards the beginning. It isn't limited to
    /// the length of the sound here, so a wide rove can lead to a refusal in the renderer.
    /// </summary>
    public double GetOffset(bool target) => DoubleValue * 0.001;
}
