using Quarl.Parameters;

namespace Brisel.Stimuli.Synthesized;

/// <summary>How far a band reaches around its centre.</summary>
[PropertyGroupTitle("Bandwidth")]
[PropertyGroupInfo("How far the band reaches around its centre.")]
public interface IBandwidth : IPropertyGroup
{
    /// <summary>The edges of the band, in hertz like its centre.</summary>
    (double Lower, double Upper) GetRange(double centerFrequency);

    internal static (double Lower, double Upper) InOctaves(double center, double octaves) =>
        (center / Math.Pow(2, octaves / 2), center * Math.Pow(2, octaves / 2));

    internal static (double Lower, double Upper) InHertz(double center, double width) => (center - width / 2, center + width / 2);
}

[PropertyChoiceTitle("Fixed (Exponential)")]
[PropertyChoiceInfo("Always the same number of octaves.")]
[DoubleFieldDisplay("Value", "Bandwidth", 2, 0, 1000, "octaves")]
public sealed class FixedExponentialBandwidth : SimpleValueStore<double>, IBandwidth
{
    public (double Lower, double Upper) GetRange(double centerFrequency) => IBandwidth.InOctaves(centerFrequency, Value);
}

[PropertyChoiceTitle("Fixed (Linear)")]
[PropertyChoiceInfo("Always the same number of hertz.")]
[DoubleFieldDisplay("Value", "Bandwidth", 200, 0, 100000, "Hz")]
public sealed class FixedLinearBandwidth : SimpleValueStore<double>, IBandwidth
{
    public (double Lower, double Upper) GetRange(double centerFrequency) => IBandwidth.InHertz(centerFrequency, Value);
}

[PropertyChoiceTitle("Roving (Exponential)")]
[PropertyChoiceInfo("A number of octaves that is drawn anew.")]
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[DoubleFieldDisplay("LowerBound", "Bandwidth Lower Bound", 0.5, 0, 100000, "octaves")]
[DoubleFieldDisplay("UpperBound", "Bandwidth Upper Bound", 4, 0, 100000, "octaves")]
[DoubleFieldDisplay("CentralValue", "Bandwidth Central Value", 1, 0, 100000, "octaves")]
[DoubleFieldDisplay("RovingRadius", "Bandwidth Roving Radius", 0, 0, 100000, "octaves")]
[DoubleFieldDisplay("RovingRadialFactor", "Bandwidth Roving Radial Factor", 2, 1, 100000)]
public sealed class RovingExponentialBandwidth : RandomizingDoubleProperty, IBandwidth
{
    public (double Lower, double Upper) GetRange(double centerFrequency) => IBandwidth.InOctaves(centerFrequency, DoubleValue);
}

[PropertyChoiceTitle("Roving (Linear)")]
[PropertyChoiceInfo("A number of hertz that is drawn anew.")]
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[DoubleFieldDisplay("LowerBound", "Bandwidth Lower Bound", 100, 0, 100000, "Hz")]
[DoubleFieldDisplay("UpperBound", "Bandwidth Upper Bound", 400, 0, 100000, "Hz")]
[DoubleFieldDisplay("CentralValue", "Bandwidth Central Value", 200, 0, 100000, "Hz")]
[DoubleFieldDisplay("RovingRadius", "Bandwidth Roving Radius", 100, 0, 100000, "Hz")]
[DoubleFieldDisplay("RovingRadialFactor", "Bandwidth Roving Radial Factor", 2, 1, 100000)]
public sealed class RovingLinearBandwidth : RandomizingDoubleProperty, IBandwidth
{
    public (double Lower, double Upper) GetRange(double centerFrequency) => IBandwidth.InHertz(centerFrequency, DoubleValue);
}

[PropertyChoiceTitle("Controlled (Exponential)", "", ChoiceRenderingModifier.Controlled)]
[PropertyChoiceInfo("The procedure changes the number of octaves.")]
[DoubleFieldDisplay("BaseValue", "Base Bandwidth", 2, 0, 1000, "octaves")]
[DoubleFieldDisplay("Min", "Minimum Bandwidth", 0.01, 0, 1000, "octaves")]
[DoubleFieldDisplay("Max", "Maximum Bandwidth", 10, 0, 1000, "octaves")]
[DoubleFieldDisplay("ConvergenceValue", "Convergence Bandwidth", 0, 0, 1000, "octaves")]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 10, 0, 100000, "octaves")]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 13, 1, 100000)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100000)]
public sealed class ControlledExponentialBandwidth : ControlledSimpleDoubleProperty, IBandwidth
{
    public (double Lower, double Upper) GetRange(double centerFrequency) => IBandwidth.InOctaves(centerFrequency, GetValue());
}

[PropertyChoiceTitle("Controlled (Linear)", "", ChoiceRenderingModifier.Controlled)]
[PropertyChoiceInfo("The procedure changes the number of hertz.")]
[DoubleFieldDisplay("BaseValue", "Base Bandwidth", 200, 0, 100000, "Hz")]
[DoubleFieldDisplay("Min", "Minimum Bandwidth", 200, 0, 100000, "Hz")]
[DoubleFieldDisplay("Max", "Maximum Bandwidth", 1000, 0, 100000, "Hz")]
[DoubleFieldDisplay("ConvergenceValue", "Convergence Bandwidth", 0, 0, 100000, "Hz")]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 10, 0, 100000, "Hz")]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 13, 1, 100000)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100000)]
public sealed class ControlledLinearBandwidth : ControlledSimpleDoubleProperty, IBandwidth
{
    public (double Lower, double Upper) GetRange(double centerFrequency) => IBandwidth.InHertz(centerFrequency, GetValue());
}
