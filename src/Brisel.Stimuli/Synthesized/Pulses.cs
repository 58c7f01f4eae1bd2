/*
 * Holds the two settings that shape a row of pulses: how many there are and how long each one
 * sounds. Whoever reads the count must ask GetCyclesBounded first, because an unbounded row has no
 * usable count. Durations are entered, drawn and controlled in milliseconds and leave as seconds.
 */
using Quarl.Parameters;

namespace Brisel.Stimuli.Synthesized;

/// <summary>How many pulses a sound has.</summary>
[PropertyGroupTitle("Cycle Count")]
[PropertyGroupInfo("How many pulses the sound has.")]
public interface ICycleCount : IPropertyGroup
{
    /// <summary>
    /// At least 1 when the pulses are bounded, since the renderer makes 2 * count - 1 parts of it.
    /// </summary>
    int GetCycleCount();

    /// <summary>False when the pulses go on for ever.</summary>
    bool GetCyclesBounded() => true;
}

[RunsWith(atLeast: 1)]
[IntFieldDisplay("Value", "Cycle Count", 5, 1, 100000, "cycles")]
public sealed class FixedCycleCount : SimpleValueStore<int>, ICycleCount
{
    public int GetCycleCount() => Value;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[RovingIntDisplay("Cycle Count", 5, radius: 2, lower: 3, upper: 7, minimum: 1, maximum: 100000, "cycles")]
public sealed class RovingCycleCount : RandomizingIntProperty, ICycleCount
{
    /// <summary>
    /// A draw below 1 is raised to 1: with 0 the renderer would ask for -1 parts, and
    /// Enumerable.Range throws on a negative count.
    /// </summary>
    public int GetCycleCount() => Math.Max(1, IntValue);
}

[IntFieldDisplay("BaseValue", "Base Cycle Count", 5, 1, 100000, "cycles")]
[IntFieldDisplay("BaseStepSize", "Base Step Size", 1, 1, 100000, "cycles")]
[IntFieldDisplay("Min", "Minimum Cycle Count", 1, 1, 100000, "cycles")]
[IntFieldDisplay("Max", "Maximum Cycle Count", 20, 1, 100000, "cycles")]
public sealed class ControlledCycleCount : ControlledSimpleIntProperty, ICycleCount
{
    public int GetCycleCount() => GetValue();
}

[PropertyChoiceTitle("Unbounded")]
[PropertyChoiceInfo("As many as fit the duration.")]
public sealed class UnboundedCycleCount : StimulusPropertyGroup, ICycleCount
{
    /// <summary>
    /// Not a count, only a mark that there is none. Callers have to ask GetCyclesBounded before
    /// they use it.
    /// </summary>
    public int GetCycleCount() => -1;

    /// <summary>
    /// Replaces the interface's default of true, which the other counts keep.
    /// </summary>
    public bool GetCyclesBounded() => false;
}

/// <summary>How long each pulse sounds. People enter milliseconds.</summary>
[PropertyGroupTitle("Pulse Duration")]
[PropertyGroupInfo("How long each pulse sounds.")]
public interface IPulseDuration : IPropertyGroup
{
    /// <summary>Seconds.</summary>
    double GetPulseDuration();
}

[DoubleFieldDisplay("Value", "Duration", 250, 0, 10000, "ms")]
public sealed class FixedPulseStimulusDuration : SimpleValueStore<double>, IPulseDuration, IVerifiedGroup
{
    /// <summary>
    /// Milliseconds to seconds: 250 becomes 0.25.
    /// </summary>
    public double GetPulseDuration() => Value * 0.001;

    public SettingsFault? FindFault() => this.FindEmptiness("Duration", Value);
}

/// <summary>
/// The generation frequency is Trial by default, while the drawn frequency, cycle count and duty
/// cycle of the pulsed tone have Interval.
/// </summary>
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq123))]
[RovingDisplay("Duration", 250, radius: 50, lower: 200, upper: 300, minimum: 0, maximum: 10000, "ms")]
public sealed class RovingPulseDuration : RandomizingDoubleProperty, IPulseDuration
{
    /// <summary>
    /// Takes the length from GetDrawnDuration and not from DoubleValue as other drawn settings do.
    /// It is still milliseconds, hence the factor.
    /// </summary>
    public double GetPulseDuration() => this.GetDrawnDuration() * 0.001;
}

[ControlledDisplay("Duration", 250, lowest: 0, highest: 1000, step: 2, towards: 0, minimum: 0, maximum: 10000, "ms")]
public sealed class ControlledPulseDuration : ControlledSimpleDoubleProperty, IPulseDuration
{
    public double GetPulseDuration() => GetValue() * 0.001;

    /// <summary>
    /// The default range goes down to 0, and a pulse of no length can't be heard, so lower values
    /// are raised to the shortest duration. This happens in milliseconds, before GetPulseDuration
    /// converts.
    /// </summary>
    protected override double FindPresentable(double value) => Math.Max(value, SoundCheck.ShortestDuration);
}
