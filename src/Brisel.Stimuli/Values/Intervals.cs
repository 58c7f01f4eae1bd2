using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>The pause between two stimuli of a trial. People enter milliseconds.</summary>
[PropertyGroupTitle("InterStimulus Duration")]
[PropertyGroupInfo("The pause between two sounds of a trial.")]
public interface IInterStimulusDuration : IPropertyGroup
{
    /// <summary>Seconds.</summary>
    double GetDuration();
}

[DoubleFieldDisplay("Value", "Duration", 500, 0, 10000, "ms")]
public sealed class FixedInterStimulusDuration : SimpleValueStore<double>, IInterStimulusDuration
{
    public double GetDuration() => Value / 1000;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[DoubleFieldDisplay("LowerBound", "Duration Lower Bound", 400, 0, 10000, "ms")]
[DoubleFieldDisplay("UpperBound", "Duration Upper Bound", 600, 0, 10000, "ms")]
[DoubleFieldDisplay("CentralValue", "Duration Central Value", 500, 0, 10000, "ms")]
[DoubleFieldDisplay("RovingRadius", "Duration Roving Radius", 100, 0, 10000, "ms")]
[DoubleFieldDisplay("RovingRadialFactor", "Duration Roving Radial Factor", 2, 1, 100000)]
public sealed class RovingInterStimulusDuration : RandomizingDoubleProperty, IInterStimulusDuration
{
    public double GetDuration() => DoubleValue / 1000;
}

/// <summary>The pause between two trials. People enter milliseconds.</summary>
[PropertyGroupTitle("Intertrial Interval")]
[PropertyGroupInfo("The pause between two trials.")]
public interface IIntertrialInterval : IPropertyGroup
{
    /// <summary>Seconds.</summary>
    double GetDuration();
}

[DoubleFieldDisplay("Value", "Duration", 1000, 0, 10000, "ms")]
public sealed class FixedIntertrialInterval : SimpleValueStore<double>, IIntertrialInterval
{
    public double GetDuration() => Value / 1000;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[DoubleFieldDisplay("LowerBound", "Interval Lower Bound", 850, 0, 10000, "ms")]
[DoubleFieldDisplay("UpperBound", "Interval Upper Bound", 1150, 0, 10000, "ms")]
[DoubleFieldDisplay("CentralValue", "Interval Central Value", 1000, 0, 10000, "ms")]
[DoubleFieldDisplay("RovingRadius", "Interval Roving Radius", 150, 0, 10000, "ms")]
[DoubleFieldDisplay("RovingRadialFactor", "Interval Roving Radial Factor", 2, 1, 100000)]
public sealed class RovingIntertrialInterval : RandomizingDoubleProperty, IIntertrialInterval
{
    public double GetDuration() => DoubleValue / 1000;
}
