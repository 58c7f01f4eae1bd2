using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>How large a patch is. Half of what people enter lies on each side of its middle.</summary>
[PropertyGroupTitle("Gabor Size")]
[PropertyGroupInfo("How large the pattern of stripes is.")]
public interface IGaborSize : IPropertyGroup
{
    /// <summary>The side of the whole patch, with the ends that are too faint to be seen; in virtual pixels.</summary>
    double GetGaborSize(double maxSize, double pixelsPerCycle);
}

[PropertyChoiceTitle("Maximum", "Default")]
[PropertyChoiceInfo("As much as the display allows.")]
public sealed class MaximumGaborSize : StimulusPropertyGroup, IGaborSize
{
    public double GetGaborSize(double maxSize, double pixelsPerCycle) => maxSize;
}

[PropertyChoiceTitle("Visual Angle")]
[PropertyChoiceInfo("So many degrees of what the eye sees.")]
public sealed class AngleGaborSize : StimulusPropertyGroup, IGaborSize
{
    [DoubleFieldDisplay("Value", "Size", 2, 0, 30, "degrees")]
    public double Value { get; set; }

    public double GetGaborSize(double maxSize, double pixelsPerCycle) =>
        Math.Min(4 * Value / VisualCalibration.InForce.GetDegreesPerPixel(), maxSize);
}

[PropertyChoiceTitle("Cycles")]
[PropertyChoiceInfo("So many stripes.")]
public sealed class CycleGaborSize : StimulusPropertyGroup, IGaborSize
{
    [DoubleFieldDisplay("Value", "Cycles", 4, 0, 100, "λ")]
    public double Value { get; set; }

    public double GetGaborSize(double maxSize, double pixelsPerCycle) => Math.Min(4 * pixelsPerCycle * Value, maxSize);
}

/// <summary>How far from the middle the places of a ring lie.</summary>
[PropertyGroupTitle("Peripheral Eccentricity")]
[PropertyGroupInfo("How far from the middle it appears.")]
public interface IPeripheralEccentricity : IPropertyGroup
{
    /// <summary>The side of the square that holds the ring, in virtual pixels.</summary>
    double GetRegionSize(double maxSize);
}

[PropertyChoiceTitle("Maximum", "Default")]
[PropertyChoiceInfo("As much as the display allows.")]
public sealed class MaximumPeripheralEccentricity : StimulusPropertyGroup, IPeripheralEccentricity
{
    public double GetRegionSize(double maxSize) => maxSize;
}

[PropertyChoiceTitle("Visual Angle")]
[PropertyChoiceInfo("So many degrees of what the eye sees.")]
public sealed class AnglePeripheralEccentricity : StimulusPropertyGroup, IPeripheralEccentricity
{
    /// <summary>The ring's radius as a share of the square, whose edges its places touch.</summary>
    private static readonly double RadiusShare = (4 - Math.Sqrt(2)) / 7;

    [DoubleFieldDisplay("Value", "Size", 5, 0, 30, "degrees")]
    public double Value { get; set; }

    public double GetRegionSize(double maxSize) => Math.Min(Value / VisualCalibration.InForce.GetDegreesPerPixel() / RadiusShare, maxSize);
}

/// <summary>Which of two answers is to be the right one.</summary>
[PropertyGroupTitle("Response Scheme")]
[PropertyGroupInfo("Which buttons and keys answer.")]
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
