using Quarl.Parameters;

namespace Brisel.Stimuli.Synthesized;

/// <summary>How much of a period the first of its two parts takes: the pulse, the high level, the rise.</summary>
[PropertyGroupTitle("Duty Cycle")]
[PropertyGroupInfo("How much of a period the tone sounds, or the wave is high or rises.")]
public interface IDutyCycle : IPropertyGroup
{
    /// <summary>From 0 to 1.</summary>
    double GetDutyCycle();
}

[DoubleFieldDisplay("Value", "Duty Cycle", 0.5, 0, 1)]
public sealed class FixedDutyCycle : SimpleValueStore<double>, IDutyCycle
{
    public double GetDutyCycle() => Value;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Instance, nameof(SetupMethods.GenFreq0123))]
[RovingDisplay("Duty Cycle", 0.5, radius: 0.5, lower: 0, upper: 1, minimum: 0, maximum: 1)]
public class RovingDutyCycle : RandomizingLinearDoubleProperty, IDutyCycle
{
    public double GetDutyCycle() => Math.Clamp(DoubleValue, 0, 1);
}

/// <summary>For sounds that have only one duty cycle.</summary>
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
public sealed class RovingDutyCycle123 : RovingDutyCycle;

[ControlledDisplay("Duty Cycle", 0.5, lowest: 0, highest: 1, step: 0.125, towards: 0, minimum: 0, maximum: 1)]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 100)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100)]
public sealed class ControlledSimpleDutyCycle : ControlledSimpleDoubleProperty, IDutyCycle
{
    public double GetDutyCycle() => GetValue();
}
