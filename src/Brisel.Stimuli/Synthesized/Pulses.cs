using Quarl.Parameters;

namespace Brisel.Stimuli.Synthesized;

/// <summary>How many pulses a sound has.</summary>
[PropertyGroupTitle("Cycle Count")]
[PropertyGroupInfo("How many pulses the sound has.")]
public interface ICycleCount : IPropertyGroup
{
    int GetCycleCount();

    /// <summary>False when the pulses go on for ever.</summary>
    bool GetCyclesBounded() => true;
}

[IntFieldDisplay("Value", "Cycle Count", 5, 1, 100000, "cycles")]
public sealed class FixedCycleCount : SimpleValueStore<int>, ICycleCount
{
    public int GetCycleCount() => Value;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[IntFieldDisplay("LowerBound", "Cycle Count Lower Bound", 3, 1, 100000, "cycles")]
[IntFieldDisplay("UpperBound", "Cycle Count Upper Bound", 7, 1, 100000, "cycles")]
[IntFieldDisplay("CentralValue", "Cycle Count Central Value", 5, 1, 100000, "cycles")]
[IntFieldDisplay("RovingRadius", "Cycle Count Roving Radius", 2, 0, 100000, "cycles")]
public sealed class RovingCycleCount : RandomizingIntProperty, ICycleCount
{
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
    public int GetCycleCount() => -1;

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
public sealed class FixedPulseStimulusDuration : SimpleValueStore<double>, IPulseDuration
{
    public double GetPulseDuration() => Value * 0.001;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq123))]
[DoubleFieldDisplay("LowerBound", "Duration Lower Bound", 200, 0, 10000, "ms")]
[DoubleFieldDisplay("UpperBound", "Duration Upper Bound", 300, 0, 10000, "ms")]
[DoubleFieldDisplay("CentralValue", "Duration Central Value", 250, 0, 10000, "ms")]
[DoubleFieldDisplay("RovingRadius", "Duration Roving Radius", 50, 0, 10000, "ms")]
[DoubleFieldDisplay("RovingRadialFactor", "Duration Roving Radial Factor", 2, 1, 100000)]
public sealed class RovingPulseDuration : RandomizingDoubleProperty, IPulseDuration
{
    public double GetPulseDuration() => this.GetDrawnDuration() * 0.001;
}

[DoubleFieldDisplay("BaseValue", "Base Duration", 250, 0, 10000, "ms")]
[DoubleFieldDisplay("Min", "Minimum Duration", 0, 0, 10000, "ms")]
[DoubleFieldDisplay("Max", "Maximum Duration", 1000, 0, 10000, "ms")]
[DoubleFieldDisplay("ConvergenceValue", "Convergence Duration", 0, 0, 10000, "ms")]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 2, 0, 10000, "ms")]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 10000)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100000)]
public sealed class ControlledPulseDuration : ControlledSimpleDoubleProperty, IPulseDuration
{
    public double GetPulseDuration() => GetValue() * 0.001;
}
