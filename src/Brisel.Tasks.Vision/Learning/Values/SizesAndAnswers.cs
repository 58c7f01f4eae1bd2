using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>How large a patch is: twice the standard deviation of its window. Infinite is as large as can be.</summary>
[PropertyGroupTitle("Gabor Size")]
[PropertyGroupInfo("How large the pattern is: 2 degrees look like 5. It is twice the standard deviation of its window.")]
public interface IGaborSize : IStripedSize;

[PropertyChoiceTitle("Maximum", "Default")]
[PropertyChoiceInfo("As much as the display allows.")]
public sealed class MaximumGaborSize : StimulusPropertyGroup, IGaborSize
{
    public double GetDegrees(double spatialFrequency) => double.PositiveInfinity;
}

[PropertyChoiceTitle("Visual Angle")]
[PropertyChoiceInfo("So many degrees of what the eye sees.")]
public sealed class AngleGaborSize : StimulusPropertyGroup, IGaborSize
{
    [DoubleFieldDisplay("Value", "Size", 2, 0, 30, "degrees")]
    public double Value { get; set; }

    public double GetDegrees(double spatialFrequency) => Value;
}

[PropertyChoiceTitle("Cycles")]
[PropertyChoiceInfo("So many cycles. Each is a light stripe and a dark one.")]
public sealed class CycleGaborSize : StimulusPropertyGroup, IGaborSize
{
    [DoubleFieldDisplay("Value", "Cycles", 4, 0, 100, "λ")]
    public double Value { get; set; }

    public double GetDegrees(double spatialFrequency) => Value / spatialFrequency;
}

/// <summary>How far from the middle the places of a ring lie, in degrees. Infinite is as far as can be.</summary>
[PropertyGroupTitle("Peripheral Eccentricity")]
[PropertyGroupInfo("How far from the middle it appears.")]
public interface IPeripheralEccentricity : IVisualValue;

[PropertyChoiceTitle("Maximum", "Default")]
[PropertyChoiceInfo("As much as the display allows.")]
public sealed class MaximumPeripheralEccentricity : StimulusPropertyGroup, IPeripheralEccentricity
{
    public double GetValue() => double.PositiveInfinity;
}

[PropertyChoiceTitle("Visual Angle")]
[PropertyChoiceInfo("So many degrees of what the eye sees.")]
public sealed class AnglePeripheralEccentricity : StimulusPropertyGroup, IPeripheralEccentricity
{
    [DoubleFieldDisplay("Value", "Size", 5, 0, 30, "degrees")]
    public double Value { get; set; }

    public double GetValue() => Value;
}

/// <summary>Which of two answers is to be the right one.</summary>
[PropertyGroupTitle("Response Scheme")]
[PropertyGroupInfo("Which answer is right in a trial: whether a patch appears, or which way it leans.")]
public interface IResponseScheme : IPropertyGroup
{
    /// <summary>Drawn anew at each call where chance has a say.</summary>
    bool GetResponse();
}

public sealed class RandomResponseScheme : RandomizingStimulusPropertyGroup, IResponseScheme
{
    public bool GetResponse() => Randomizer.NextDouble() <= 0.5;
}

[IntFieldDisplay("BaseValue", "Base Value", 0, 0, 1)]
[IntFieldDisplay("Min", "Minimum", 0, 0, 1)]
[IntFieldDisplay("Max", "Maximum", 1, 0, 1)]
[IntFieldDisplay("BaseStepSize", "Step Size", 1, 0, 1)]
public sealed class ControlledResponseScheme : ControlledSimpleIntProperty, IResponseScheme
{
    public bool GetResponse() => GetValue() != 1;
}
