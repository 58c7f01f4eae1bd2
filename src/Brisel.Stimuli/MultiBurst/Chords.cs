using Quarl.Parameters;

namespace Brisel.Stimuli.MultiBurst;

[PropertyGroupTitle("Chord Count")]
[PropertyGroupInfo("The number of bursts in each interval.")]
public interface IChordCount : IPropertyGroup
{
    int GetChordCount(bool target);
}

[IntFieldDisplay("Value", "Chord Count", 40, 1, 10000, "chords")]
[IntFieldDisplay("StandardValue", "Standard Chord Count", 40, 1, 10000, "chords")]
public sealed class FixedChordCount : SimpleIntValueStore, IChordCount
{
    public int GetChordCount(bool target) => GetValue(target);
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[IntFieldDisplay("LowerBound", "Chord Count Lower Bound", 30, 1, 10000, "chords")]
[IntFieldDisplay("UpperBound", "Chord Count Upper Bound", 50, 1, 10000, "chords")]
[IntFieldDisplay("CentralValue", "Chord Count Central Value", 40, 1, 10000, "chords")]
[IntFieldDisplay("RovingRadius", "Chord Count Roving Radius", 10, 0, 10000, "chords")]
public sealed class RovingChordCount : RandomizingIntProperty, IChordCount
{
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

[DoubleFieldDisplay("Value", "InterChord Interval", 0, -10000, 10000, "ms")]
public sealed class FixedInterChordInterval : SimpleValueStore<double>, IInterChordInterval
{
    public double GetInterChordInterval() => Value * 0.001;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Instance, nameof(SetupMethods.GenFreq0123))]
[DoubleFieldDisplay("LowerBound", "Interval Lower Bound", 0, -10000, 10000, "ms")]
[DoubleFieldDisplay("UpperBound", "Interval Upper Bound", 10, -10000, 10000, "ms")]
[DoubleFieldDisplay("CentralValue", "Interval Central Value", 5, -10000, 10000, "ms")]
[DoubleFieldDisplay("RovingRadius", "Interval Roving Radius", 5, -10000, 10000, "ms")]
[DoubleFieldDisplay("RovingRadialFactor", "Interval Roving Radial Factor", 2, 1, 100000)]
public sealed class RovingInterChordInterval : RandomizingDoubleProperty, IInterChordInterval
{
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
public sealed class FixedChordDuration : SimpleDoubleValueStore, IChordDuration
{
    public double GetChordDuration(bool target) => GetValue(target) * 0.001;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Instance, nameof(SetupMethods.GenFreq0123))]
[DoubleFieldDisplay("LowerBound", "Chord Duration Lower Bound", 40, 0, 10000, "ms")]
[DoubleFieldDisplay("UpperBound", "Chord Duration Upper Bound", 60, 0, 10000, "ms")]
[DoubleFieldDisplay("CentralValue", "Chord Duration Central Value", 50, 0, 10000, "ms")]
[DoubleFieldDisplay("RovingRadius", "Chord Duration Roving Radius", 10, 0, 10000, "ms")]
[DoubleFieldDisplay("RovingRadialFactor", "Chord Duration Roving Radial Factor", 2, 1, 100000)]
public sealed class RovingChordDuration : RandomizingDoubleProperty, IChordDuration
{
    public double GetChordDuration(bool target) => this.GetDrawnDuration() * 0.001;
}

/// <summary>How many tones a chord has, targets included.</summary>
[PropertyGroupTitle("Chord Tone Count")]
[PropertyGroupInfo("How many tones a burst has, targets included.")]
public interface IChordToneCount : IPropertyGroup
{
    int GetChordToneCount(bool target);
}

[IntFieldDisplay("Value", "Tone Count", 15, 1, 10000, "tones")]
[IntFieldDisplay("StandardValue", "Standard Tone Count", 15, 1, 10000, "tones")]
public sealed class FixedChordToneCount : SimpleIntValueStore, IChordToneCount
{
    public int GetChordToneCount(bool target) => GetValue(target);
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Instance, nameof(SetupMethods.GenFreq0123))]
[IntFieldDisplay("LowerBound", "Tone Count Lower Bound", 15, 1, 10000, "tones")]
[IntFieldDisplay("UpperBound", "Tone Count Upper Bound", 20, 1, 10000, "tones")]
[IntFieldDisplay("CentralValue", "Tone Count Central Value", 18, 1, 10000, "tones")]
[IntFieldDisplay("RovingRadius", "Tone Count Roving Radius", 2, 0, 10000, "tones")]
public sealed class RovingChordToneCount : RandomizingIntProperty, IChordToneCount
{
    public int GetChordToneCount(bool target) => IntValue;
}
