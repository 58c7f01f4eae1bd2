/*
 * Settings for a train of chords: how many there are, how long each lasts, the time between them,
 * and how many tones each has. Each of the four has an interface that MultiBurstRenderer reads,
 * with a fixed version and a roving one. Fixed counts and durations are looked up by whether the
 * interval is the target; the roving versions ignore that and give their current value. Times are
 * entered in milliseconds and handed on in seconds.
 */
using Quarl.Parameters;

namespace Brisel.Stimuli.MultiBurst;

[PropertyGroupTitle("Chord Count")]
[PropertyGroupInfo("The number of bursts in each interval.")]
public interface IChordCount : IPropertyGroup
{
    /// <summary>
    /// Read once per interval, before anything is planned. The answer sizes the renderer's list of
    /// chord lengths.
    /// </summary>
    int GetChordCount(bool target);
}

[RunsWith(atLeast: 1)]
[IntFieldDisplay("Value", "Chord Count", 40, 1, 10000, "chords")]
[IntFieldDisplay("StandardValue", "Standard Chord Count", 40, 1, 10000, "chords")]
public sealed class FixedChordCount : SimpleIntValueStore, IChordCount
{
    public int GetChordCount(bool target) => GetValue(target);
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[RovingIntDisplay("Chord Count", 40, radius: 10, lower: 30, upper: 50, minimum: 1, maximum: 10000, "chords")]
public sealed class RovingChordCount : RandomizingIntProperty, IChordCount
{
    /// <summary>
    /// A value of 0 or less becomes 1, because the renderer makes an array of this length.
    /// </summary>
    public int GetChordCount(bool target) => Math.Max(1, IntValue);
}

/// <summary>People enter milliseconds.</summary>
[PropertyGroupTitle("InterChord Interval")]
[PropertyGroupInfo(
    "The duration between each successive burst (This can be negative to overlap the ramps, but use cautiously).")]
public interface IInterChordInterval : IPropertyGroup
{
    /// <summary>Seconds.</summary>
    double GetInterChordInterval();
}

/// <summary>
/// The field takes negative numbers, but RunsWith names 0 as the least, in line with the renderer,
/// which refuses a gap of less than zero frames.
/// </summary>
[DoubleFieldDisplay("Value", "InterChord Interval", 0, -10000, 10000, "ms")]
[RunsWith(atLeast: 0)]
public sealed class FixedInterChordInterval : SimpleValueStore<double>, IInterChordInterval
{
    public double GetInterChordInterval() => Value * 0.001;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Instance, nameof(SetupMethods.GenFreq0123))]
[RovingDisplay("Interval", 5, radius: 5, lower: 0, upper: 10, minimum: -10000, maximum: 10000, "ms")]
[DoubleFieldDisplay("RovingRadius", "Interval Roving Radius", 5, -10000, 10000, "ms")]
public sealed class RovingInterChordInterval : RandomizingDoubleProperty, IInterChordInterval
{
    /// <summary>
    /// Read again for each gap, so the gaps within one interval can differ if the value is drawn
    /// anew in between.
    /// </summary>
    public double GetInterChordInterval() => DoubleValue * 0.001;
}

/// <summary>People enter milliseconds.</summary>
[PropertyGroupTitle("Chord Duration")]
[PropertyGroupInfo("The duration of each burst.")]
public interface IChordDuration : IPropertyGroup
{
    /// <summary>Seconds.</summary>
    double GetChordDuration(bool target);
}

[DoubleFieldDisplay("Value", "Chord Duration", 50, 0, 10000, "ms")]
[DoubleFieldDisplay("StandardValue", "Standard Chord Duration", 50, 0, 10000, "ms")]
public sealed class FixedChordDuration : SimpleDoubleValueStore, IChordDuration, IVerifiedGroup
{
    public double GetChordDuration(bool target) => GetValue(target) * 0.001;

    /// <summary>
    /// The field's range starts at 0, so the range alone would let a chord without any length
    /// through.
    /// </summary>
    public SettingsFault? FindFault() => this.FindEmptiness("Chord Duration", Value);
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Instance, nameof(SetupMethods.GenFreq0123))]
[RovingDisplay("Chord Duration", 50, radius: 10, lower: 40, upper: 60, minimum: 0, maximum: 10000, "ms")]
public sealed class RovingChordDuration : RandomizingDoubleProperty, IChordDuration
{
    /// <summary>
    /// Targets and other intervals get the same drawn duration; 40 ms becomes 0.04 s.
    /// </summary>
    public double GetChordDuration(bool target) => this.GetDrawnDuration() * 0.001;
}

/// <summary>How many tones a chord has, targets included.</summary>
[PropertyGroupTitle("Chord Tone Count")]
[PropertyGroupInfo("How many tones a burst has, targets included.")]
public interface IChordToneCount : IPropertyGroup
{
    /// <summary>
    /// With 15 tones and 3 targets the renderer aims at 12 maskers. A count below the number of
    /// targets adds no maskers and takes no targets away.
    /// </summary>
    int GetChordToneCount(bool target);
}

[RunsWith(atLeast: 1)]
[IntFieldDisplay("Value", "Tone Count", 15, 1, 10000, "tones")]
[IntFieldDisplay("StandardValue", "Standard Tone Count", 15, 1, 10000, "tones")]
public sealed class FixedChordToneCount : SimpleIntValueStore, IChordToneCount
{
    public int GetChordToneCount(bool target) => GetValue(target);
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Instance, nameof(SetupMethods.GenFreq0123))]
[RovingIntDisplay("Tone Count", 18, radius: 2, lower: 15, upper: 20, minimum: 1, maximum: 10000, "tones")]
public sealed class RovingChordToneCount : RandomizingIntProperty, IChordToneCount
{
    public int GetChordToneCount(bool target) => IntValue;
}
