using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>How long a stimulus sounds. People enter milliseconds.</summary>
[PropertyGroupTitle("Stimulus Duration")]
[PropertyGroupInfo("How long the sound lasts.")]
public interface IStimulusDuration : IPropertyGroup
{
    /// <summary>Seconds.</summary>
    double GetStimulusDuration(bool target);
}

[DoubleFieldDisplay("Value", "Duration", 1000, 0, 10000, "ms")]
[DoubleFieldDisplay("StandardValue", "Standard Duration", 1000, 0, 10000, "ms")]
public sealed class FixedStimulusDuration : SimpleDoubleValueStore, IStimulusDuration
{
    public double GetStimulusDuration(bool target) => GetValue(target) / 1000;
}

[DoubleFieldDisplay("Value", "Duration", 1000, 0, 10000, "ms")]
public sealed class FixedSimpleStimulusDuration : SimpleValueStore<double>, IStimulusDuration
{
    public double GetStimulusDuration(bool target) => Value / 1000;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq123))]
[DoubleFieldDisplay("LowerBound", "Duration Lower Bound", 500, 0, 10000, "ms")]
[DoubleFieldDisplay("UpperBound", "Duration Upper Bound", 1500, 0, 10000, "ms")]
[DoubleFieldDisplay("CentralValue", "Duration Central Value", 1000, 0, 10000, "ms")]
[DoubleFieldDisplay("RovingRadius", "Duration Roving Radius", 500, 0, 10000, "ms")]
[DoubleFieldDisplay("RovingRadialFactor", "Duration Roving Radial Factor", 2, 1, 100000)]
public sealed class RovingStimulusDuration : RandomizingDoubleProperty, IStimulusDuration
{
    public double GetStimulusDuration(bool target) => this.GetDrawnDuration() / 1000;
}

[DoubleFieldDisplay("StandardValue", "Standard Duration", 500, 0, 10000, "ms")]
[DoubleFieldDisplay("BaseValue", "Base Duration", 500, 0, 10000, "ms")]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 2, 0, 10000, "ms")]
[DoubleFieldDisplay("Min", "Minimum Duration", 0, 0, 10000, "ms")]
[DoubleFieldDisplay("Max", "Maximum Duration", 1500, 0, 10000, "ms")]
[DoubleFieldDisplay("ConvergenceValue", "Convergence Duration", 0, 0, 10000, "ms")]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 10000)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100000)]
public sealed class ControlledStimulusDuration : ControlledDoubleProperty, IStimulusDuration
{
    public double GetStimulusDuration(bool target) => GetValue(target) / 1000;
}

[DoubleFieldDisplay("BaseValue", "Base Duration", 500, 0, 10000, "ms")]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 2, 0, 10000, "ms")]
[DoubleFieldDisplay("Min", "Minimum Duration", 0, 0, 10000, "ms")]
[DoubleFieldDisplay("Max", "Maximum Duration", 1500, 0, 10000, "ms")]
[DoubleFieldDisplay("ConvergenceValue", "Convergence Duration", 0, 0, 10000, "ms")]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 10000)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100000)]
public sealed class ControlledSimpleStimulusDuration : ControlledSimpleDoubleProperty, IStimulusDuration
{
    public double GetStimulusDuration(bool target) => GetValue() / 1000;
}
