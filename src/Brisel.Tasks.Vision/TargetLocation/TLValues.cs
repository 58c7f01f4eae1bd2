using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>How far the stem of a figure is from the middle: at 0 it is a T, at 1 an L.</summary>
[PropertyGroupTitle("T Offset")]
[PropertyGroupInfo("How far the stem of a figure is from the middle: at 0 it is a T, at 1 an L.")]
public interface ITOffset : IVisualValue
{
    /// <summary>Whether the stem may be on either side.</summary>
    bool RandomizedBias { get; }
}

[DoubleFieldDisplay("Value", "Offset", 0.75, 0, 1)]
public sealed class FixedTOffset : FixedValue, ITOffset
{
    [BoolDisplay("Randomized Bais", false)]
    public bool RandomizedBias { get; set; }
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Instance, nameof(SetupMethods.GenFreq023))]
[DoubleFieldDisplay("CentralValue", "Offset Central Value", 0.5, 0, 1)]
[DoubleFieldDisplay("RovingRadius", "Offset Roving Radius", 0.5, 0, 1)]
[DoubleFieldDisplay("RovingRadialFactor", "Offset Roving Radial Factor", 2, 1, 100000)]
[DoubleFieldDisplay("LowerBound", "Offset Lower Bound", 0.25, 0, 1)]
[DoubleFieldDisplay("UpperBound", "Offset Upper Bound", 0.75, 0, 1)]
public sealed class RovingTOffset : RovingValue, ITOffset
{
    [BoolDisplay("Randomized Bais", false)]
    public bool RandomizedBias { get; set; }
}

[DoubleFieldDisplay("BaseValue", "Base Offset", 1, 0, 1)]
[DoubleFieldDisplay("Min", "Minimum Offset", 0, 0, 1)]
[DoubleFieldDisplay("Max", "Maximum Offset", 1, 0, 1)]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 0.05, 0, 1)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100000)]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 10000)]
[DoubleFieldDisplay("ConvergenceValue", "Convergence Offset", 0, 0, 1)]
public sealed class ControlledTOffset : ControlledSimpleDoubleProperty, ITOffset
{
    [BoolDisplay("Randomized Bais", false)]
    public bool RandomizedBias { get; set; }
}

/// <summary>How far figures are turned by chance to either side, in degrees.</summary>
[PropertyGroupTitle("T Rotation")]
[PropertyGroupInfo("How far figures are turned by chance.")]
public interface ITRotation : IPropertyGroup
{
    /// <summary>Whether all but the T stand on their heads.</summary>
    bool DistractorsFlipped { get; }

    double GetRotation();
}

[PropertyChoiceTitle("Fixed Rotation Extent")]
[DoubleFieldDisplay("Value", "Rotation Extent", 180, 0, 180, "Degrees")]
[DoubleFieldDisplay("StandardValue", "Standard Rotation Extent", 180, 0, 180, "Degrees")]
public sealed class FixedRotationExtent : SimpleDoubleValueStore, ITRotation
{
    [BoolDisplay("Distractors Flipped", true)]
    public bool DistractorsFlipped { get; set; }

    public double GetRotation() => Value;
}

[PropertyChoiceTitle("No Rotation")]
[PropertyChoiceInfo("All figures stand upright.")]
public sealed class NoRotation : StimulusPropertyGroup, ITRotation
{
    [BoolDisplay("Distractors Flipped", true)]
    public bool DistractorsFlipped { get; set; }

    public double GetRotation() => 0;
}
