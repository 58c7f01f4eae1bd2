using Quarl.Parameters;

namespace Brisel.Stimuli.Synthesized;

[PropertyGroupTitle("Frequency")]
[PropertyGroupInfo("How high the tone is.")]
public interface IFrequency : IPropertyGroup
{
    /// <summary>Hertz.</summary>
    double GetFrequency();
}

[DoubleFieldDisplay("Value", "Frequency", 1000, 0, 100000, "Hz")]
public class FixedFrequency : SimpleValueStore<double>, IFrequency
{
    public double GetFrequency() => Value;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[DoubleFieldDisplay("LowerBound", "Frequency Lower Bound", 900, 0, 100000, "Hz")]
[DoubleFieldDisplay("UpperBound", "Frequency Upper Bound", 1111, 0, 100000, "Hz")]
[DoubleFieldDisplay("CentralValue", "Frequency Central Value", 1000, 0, 100000, "Hz")]
[DoubleFieldDisplay("RovingRadius", "Frequency Roving Radius", 100, 0, 100000, "Hz")]
[DoubleFieldDisplay("RovingRadialFactor", "Frequency Roving Radial Factor", 2, 1, 100000)]
public class Roving123Frequency : RandomizingDoubleProperty, IFrequency
{
    public double GetFrequency() => DoubleValue;
}

[DoubleFieldDisplay("BaseValue", "Base Frequency", 1000, 0, 100000, "Hz")]
[DoubleFieldDisplay("Min", "Minimum Frequency", 200, 0, 100000, "Hz")]
[DoubleFieldDisplay("Max", "Maximum Frequency", 8000, 0, 100000, "Hz")]
[DoubleFieldDisplay("ConvergenceValue", "Convergence Frequency", 0, 0, 100000, "Hz")]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 10, 0, 100000, "Hz")]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 13, 1, 100000)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100000)]
public class ControlledFrequency : ControlledSimpleDoubleProperty, IFrequency
{
    public double GetFrequency() => GetValue();
}

// For fundamentals and for the lower edges of bands.

[DoubleFieldDisplay("Value", "Frequency", 200, 0, 100000, "Hz")]
public sealed class FixedFrequency_Low : FixedFrequency;

[DoubleFieldDisplay("LowerBound", "Frequency Lower Bound", 180, 0, 100000, "Hz")]
[DoubleFieldDisplay("UpperBound", "Frequency Upper Bound", 222, 0, 100000, "Hz")]
[DoubleFieldDisplay("CentralValue", "Frequency Central Value", 200, 0, 100000, "Hz")]
[DoubleFieldDisplay("RovingRadius", "Frequency Roving Radius", 20, 0, 100000, "Hz")]
public sealed class Roving123Frequency_Low : Roving123Frequency;

[DoubleFieldDisplay("BaseValue", "Base Frequency", 200, 0, 100000, "Hz")]
[DoubleFieldDisplay("Min", "Minimum Frequency", 10, 0, 100000, "Hz")]
[DoubleFieldDisplay("Max", "Maximum Frequency", 400, 0, 100000, "Hz")]
public sealed class ControlledFrequency_Low : ControlledFrequency;
