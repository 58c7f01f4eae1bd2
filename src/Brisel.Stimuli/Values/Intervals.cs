/*
 * Gives the pauses within a trial and between trials, each either fixed or drawn from a range, and
 * converts them from milliseconds to seconds. The two interfaces have the same method but are
 * separate types, so a pause of one kind can't be set where the other is meant.
 */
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

/// <summary>
/// The range starts at 0, so having no pause is a valid setting.
/// </summary>
[DoubleFieldDisplay("Value", "Duration", 500, 0, 10000, "ms")]
public sealed class FixedInterStimulusDuration : SimpleValueStore<double>, IInterStimulusDuration
{
    public double GetDuration() => Value / 1000;
}

/// <summary>
/// The defaults span 500 - 100 to 500 + 100 ms, so GetDuration returns 0.4 to 0.6.
/// </summary>
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[RovingDisplay("Duration", 500, radius: 100, lower: 400, upper: 600, minimum: 0, maximum: 10000, "ms")]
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

/// <summary>
/// With the defaults a draw lies within 150 ms of 1000, so GetDuration returns 0.85 to 1.15.
/// </summary>
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[RovingDisplay("Interval", 1000, radius: 150, lower: 850, upper: 1150, minimum: 0, maximum: 10000, "ms")]
public sealed class RovingIntertrialInterval : RandomizingDoubleProperty, IIntertrialInterval
{
    public double GetDuration() => DoubleValue / 1000;
}
