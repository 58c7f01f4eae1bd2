/*
 * Plays tones that slide from a first to a last frequency within one sound. GlideStimulus holds
 * the chosen settings, and its ConstructSound hands them to a GlideRenderer, which reads them
 * whenever it builds a buffer. There the carrier's tones are grouped by ratio, last frequency by
 * first, which comes from the frequency change and the direction. Each ratio goes to the glide
 * function, whose clock bends time for the tones that share it. FindFault works out the same ratio
 * before a run, for a single fixed tone.
 */
using Quarl.Audio;
using Quarl.Audio.Synthesis;
using Quarl.Parameters;

namespace Brisel.Stimuli;

[PropertyChoiceTitle("Frequency Glide")]
[PropertyChoiceInfo("A tone that goes up or down.")]
public sealed class GlideStimulus : StimulusBase, IVerifiedGroup
{
    [AppendSelection(typeof(FixedStimulusDuration), typeof(RovingStimulusDuration), typeof(ControlledStimulusDuration))]
    public IStimulusDuration StimulusDuration { get; set; } = null!;

    [PropertyGroupTitle("Glide Direction")]
    [PropertyGroupInfo("Whether the sound goes up or down.")]
    [AppendSelection(typeof(FixedFrequencyDirection), typeof(RandomFrequencyDirection))]
    public IFrequencyDirection GlideDirection { get; set; } = null!;

    [AppendSelection(typeof(ProportionalFrequencyChange), typeof(DeltaFrequencyChange))]
    public IFrequencyChange FrequencyChange { get; set; } = null!;

    [AppendSelection(typeof(ExponentialGlide), typeof(LinearGlide))]
    public IGlideFunction GlideFunction { get; set; } = null!;

    [AppendSelection(
        typeof(FixedSingleToneCarrierComposition), typeof(RovingSingleToneCarrierComposition), typeof(NoiseCarrierComposition),
        typeof(WhiteNoiseCarrierComposition), typeof(FixedHarmonicComplexCarrierComposition), typeof(RovingHarmonicComplexCarrierComposition))]
    public ICarrierComposition CarrierComposition { get; set; } = null!;

    public override SoundBase ConstructSound() => new GlideRenderer(this);

    /// <summary>
    /// Apart from white noise, only a single fixed tone with a known change and direction is judged
    /// here. Null means that no fault was found, not that the sound can be built: a harmonic
    /// complex whose lowest tone would fall below 0 Hz comes to light only in BuildBuffer.
    /// </summary>
    public SettingsFault? FindFault()
    {
        if (CarrierComposition is WhiteNoiseCarrierComposition noise)
        {
            return $"\"{noise.GetSelectionTitle()}\" has no tones that could glide. "
                + $"Choose \"{typeof(NoiseCarrierComposition).GetSelectionTitle()}\" instead.";
        }
        if (CarrierComposition is not FixedSingleToneCarrierComposition tone || !tone.IsKnown() || !FrequencyChange.IsKnown() || !GlideDirection.IsKnown()) return null;
        // A falling delta can exceed the tone, and Math.Max stops the result at 0: 250 Hz less 300
        // Hz gives a ratio of -0.2 and an end of -50 Hz, which is checked as 0 Hz.
        var end = tone.Value * FrequencyChange.GetRatio(tone.Value, true, GlideDirection.GetDirection(true));
        return SoundCheck.FindSilence([Math.Max(0, end)], tone, FrequencyChange);
    }
}

internal sealed class GlideRenderer(GlideStimulus stimulus) : SoundBase(stimulus)
{
    protected override IQuarlStream BuildBuffer(bool target, int index)
    {
        // Rounded up to whole samples. The clock below gets the length of these frames, not the
        // duration that was set, so that the glide reaches its last frequency just as the buffer
        // ends.
        var frames = (int)Math.Ceiling(stimulus.StimulusDuration.GetStimulusDuration(target) * SamplingRate);
        // Tones of 0 Hz or less are dropped first, since a delta's ratio divides by the frequency.
        // A proportional change puts the tones into one group as long as factor and direction stay
        // the same through the build; a delta gives different frequencies different ratios.
        // Math.Max(1, ratio) picks the higher end of the glide: with a limit of 22050 Hz, a tone
        // of 20000 Hz is dropped at ratio 1.25, where it would reach 25000 Hz, yet stays at 0.8,
        // where its start is the highest point.
        TonesInStep[] groups =
        [
            .. stimulus.CarrierComposition.GetCarrierTones(target).Where(tone => tone.Frequency > 0).GroupBy(GetRatio)
                // Tones that would end above half the sampling rate are left out, as in all stimuli.
                .Select(glide => new TonesInStep(
                    stimulus.GlideFunction.GetClock(glide.Key, frames / (double)SamplingRate),
                    [.. glide.Where(tone => tone.Frequency * Math.Max(1, glide.Key) <= SamplingRate / 2)])),
        ];
        return new SimpleAudioClip(BentTones.Play(groups, frames), 1).UpChannel();

        // Runs once for each tone while the groups are formed, so an impossible glide stops the
        // build before BentTones is called. The test is ratio > 0, which NaN fails too. 100 Hz
        // falling by 150 Hz has a ratio of -0.5 and is refused, with -50 Hz in the message.
        double GetRatio(ComplexCarrierTone tone)
        {
            var ratio = stimulus.FrequencyChange.GetRatio(tone.Frequency, target, stimulus.GlideDirection.GetDirection(target));
            return ratio > 0
                ? ratio
                : throw stimulus.FrequencyChange.Refuse($"A tone of {tone.Frequency:G5} Hz can't glide to {tone.Frequency * ratio:G5} Hz.");
        }
    }
}

/// <summary>The way from the first frequency to the last.</summary>
[PropertyGroupTitle("Glide Function")]
[PropertyGroupInfo("The way from the first frequency to the last.")]
public interface IGlideFunction : IPropertyGroup
{
    /// <summary>For each moment of the glide, which moment of a steady tone sounds the same.</summary>
    /// <param name="ratio">The last frequency by the first.</param>
    /// <param name="duration">Seconds.</param>
    Func<double, double> GetClock(double ratio, double duration);
}

[PropertyChoiceTitle("Exponential")]
[PropertyChoiceInfo("Equal times for equal musical distances.")]
public sealed class ExponentialGlide : StimulusPropertyGroup, IGlideFunction
{
    public Func<double, double> GetClock(double ratio, double duration)
    {
        // A ratio of 1 makes the rate 0, and the formula below would divide 0 by 0 and give NaN.
        if (ratio == 1) return time => time;
        var rate = Math.Log(ratio) / duration;
        // The integral of ratio^(t / duration) from 0 to time. Its slope, by which the frequency
        // is multiplied, starts at 1 and ends at the ratio. For ratio 2 over 1 s the rate is
        // 0.693, and the clock reads 1.443 at the end.
        return time => (Math.Exp(rate * time) - 1) / rate;
    }
}

[PropertyChoiceTitle("Linear")]
[PropertyChoiceInfo("Equal times for equally many hertz.")]
public sealed class LinearGlide : StimulusPropertyGroup, IGlideFunction
{
    /// <summary>
    /// The slope is 1 + (ratio - 1) · time / duration, a straight line from 1 to the ratio; ratio 2
    /// over 1 s ends at 1.5. A ratio of 1 needs no case of its own, since the second term falls
    /// away.
    /// </summary>
    public Func<double, double> GetClock(double ratio, double duration) => time => time + (ratio - 1) * time * time / (2 * duration);
}

[PropertyGroupTitle("Frequency Change")]
[PropertyGroupInfo("How far the frequency moves.")]
public interface IFrequencyChange : IPropertyGroup
{
    /// <summary>The last frequency of a tone by its first.</summary>
    double GetRatio(double frequency, bool target, FrequencyDirection direction);
}

[PropertyChoiceTitle("Proportional")]
[PropertyChoiceInfo("The change is a part of the first frequency.")]
public sealed class ProportionalFrequencyChange : StimulusPropertyGroup, IFrequencyChange
{
    [AppendSelection(typeof(FixedFrequencyChangeFactor), typeof(RovingFrequencyChangeFactor), typeof(ControlledFrequencyChangeFactor))]
    public IFrequencyChangeFactor FrequencyChangeFactor { get; set; } = null!;

    /// <summary>
    /// The frequency plays no part, so one factor moves the tones of a complex together and keeps
    /// their musical intervals.
    /// </summary>
    public double GetRatio(double frequency, bool target, FrequencyDirection direction)
    {
        // Math.Max takes a negative change as none. Down is the inverse of up, not a subtraction:
        // a change of 0.25 gives 1.25 or 1 / 1.25 = 0.8, so 1000 Hz goes to 1250 or to 800 Hz.
        var factor = Math.Max(1, FrequencyChangeFactor.GetFrequencyChangeFactor(target) + 1);
        return direction == FrequencyDirection.Down ? 1 / factor : factor;
    }
}

[PropertyChoiceTitle("Delta")]
[PropertyChoiceInfo("The change is a number of hertz.")]
public sealed class DeltaFrequencyChange : StimulusPropertyGroup, IFrequencyChange
{
    [AppendSelection(typeof(FixedFrequencyChangeDelta), typeof(RovingFrequencyChangeDelta), typeof(ControlledFrequencyChangeDelta))]
    public IFrequencyChangeDelta FrequencyChangeDelta { get; set; } = null!;

    public double GetRatio(double frequency, bool target, FrequencyDirection direction)
    {
        var change = FrequencyChangeDelta.GetFrequencyChangeDelta(target);
        // Depends on the frequency, which must not be 0: 20 Hz up is a ratio of 1.2 for a tone of
        // 100 Hz and 1.1 for one of 200 Hz. Going down, a change as large as the frequency or
        // larger gives 0 or less, which is left to the callers to handle.
        return (frequency + (direction == FrequencyDirection.Down ? -change : change)) / frequency;
    }
}

/// <summary>By which part of itself a frequency grows.</summary>
[PropertyGroupTitle("Frequency Change Factor", "FrequencyChangeFactor")]
[PropertyGroupInfo("By which part of itself the frequency grows.")]
public interface IFrequencyChangeFactor : IPropertyGroup
{
    /// <summary>
    /// 0 means no change and 0.25 a quarter more; ProportionalFrequencyChange adds the 1.
    /// </summary>
    double GetFrequencyChangeFactor(bool target);
}

[DoubleFieldDisplay("Value", "Change Factor", 0.25, 0, 10000)]
[DoubleFieldDisplay("StandardValue", "Standard Change Factor", 0.25, 0, 10000)]
public sealed class FixedFrequencyChangeFactor : SimpleDoubleValueStore, IFrequencyChangeFactor
{
    public double GetFrequencyChangeFactor(bool target) => GetValue(target);
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq0123))]
[RovingDisplay("Change Factor", 0.25, radius: 0.1, lower: 0.1, upper: 0.5, minimum: 0, maximum: 10000)]
[DoubleFieldDisplay("RovingRadialFactor", "Change Factor Roving Radial Factor", 1.1, 1, 100000)]
public sealed class RovingFrequencyChangeFactor : RandomizingDoubleProperty, IFrequencyChangeFactor
{
    /// <summary>
    /// The argument is ignored, so target and standard read the same property.
    /// </summary>
    public double GetFrequencyChangeFactor(bool target) => DoubleValue;
}

[ControlledDisplay("Change Factor", 0.1, lowest: 0, highest: 2, step: 0.1, towards: 0, minimum: 0, maximum: 10000, Standard = 0)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100)]
public sealed class ControlledFrequencyChangeFactor : ControlledDoubleProperty, IFrequencyChangeFactor
{
    /// <summary>
    /// At 0, the attribute's Standard, the ratio becomes 1 and the tone stays steady.
    /// </summary>
    public double GetFrequencyChangeFactor(bool target) => GetValue(target);
}

[PropertyGroupTitle("Frequency Change (Delta)", "FrequencyChangeDelta")]
[PropertyGroupInfo("By how many hertz the frequency changes.")]
public interface IFrequencyChangeDelta : IPropertyGroup
{
    /// <summary>Hertz.</summary>
    double GetFrequencyChangeDelta(bool target);
}

[DoubleFieldDisplay("Value", "Frequency Change", 20, 0, 100000, "Hz")]
[DoubleFieldDisplay("StandardValue", "Standard Frequency Change", 20, 0, 100000, "Hz")]
public sealed class FixedFrequencyChangeDelta : SimpleDoubleValueStore, IFrequencyChangeDelta
{
    public double GetFrequencyChangeDelta(bool target) => GetValue(target);
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq0123))]
[RovingDisplay("Frequency Change", 20, radius: 10, lower: 10, upper: 40, minimum: 0, maximum: 100000, "Hz")]
public sealed class RovingFrequencyChangeDelta : RandomizingDoubleProperty, IFrequencyChangeDelta
{
    /// <summary>
    /// Like the roving factor, makes no difference between target and standard.
    /// </summary>
    public double GetFrequencyChangeDelta(bool target) => DoubleValue;
}

[ControlledDisplay("Frequency Change", 20, lowest: 0, highest: 10000, step: 2, towards: 0, minimum: 0, maximum: 100000, "Hz", Standard = 0)]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 100000)]
public sealed class ControlledFrequencyChangeDelta : ControlledDoubleProperty, IFrequencyChangeDelta
{
    /// <summary>
    /// A change of 0 Hz gives a ratio of exactly 1, which ExponentialGlide treats as a case of its
    /// own.
    /// </summary>
    public double GetFrequencyChangeDelta(bool target) => GetValue(target);
}
