using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>The orientation between the two that are to be told apart, in multiples of π; 0.5 is upright.</summary>
[PropertyGroupTitle("Orientation Center")]
[PropertyGroupInfo("The direction in the middle.")]
public interface IOrientationCenter : IVisualValue;

[DoubleFieldDisplay("Value", "Orientatation", 0.5, 0, 2, "π")]
public sealed class FixedOrientationCenter : FixedValue, IOrientationCenter;

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[DoubleFieldDisplay("CentralValue", "Orientatation Central Value", 0.5, 0, 2, "π")]
[DoubleFieldDisplay("RovingRadius", "Orientatation Roving Radius", 0.25, 0, 2, "π")]
[DoubleFieldDisplay("RovingRadialFactor", "Orientatation Roving Radial Factor", 2, 1, 100000)]
[DoubleFieldDisplay("LowerBound", "Orientatation Lower Bound", 0.25, 0, 2, "π")]
[DoubleFieldDisplay("UpperBound", "Orientatation Upper Bound", 0.75, 0, 2, "π")]
public sealed class RovingOrientationCenter : RovingValue, IOrientationCenter;

/// <summary>How far something is turned to either side, in multiples of π.</summary>
[PropertyGroupTitle("Orientation Delta")]
[PropertyGroupInfo("How far it is turned to either side, in multiples of π.")]
public interface IOrientationDelta : IVisualValue;

[PropertyChoiceInfo("It isn't turned.")]
public sealed class NoOrientationDelta : StimulusPropertyGroup, IOrientationDelta
{
    public double GetValue() => 0;
}

[DoubleFieldDisplay("Value", "Orientation Delta", 0.25, 0, 0.5, "π")]
public sealed class FixedOrientationDelta : FixedValue, IOrientationDelta;

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[DoubleFieldDisplay("CentralValue", "Orientatation Delta Central Value", 0.25, 0, 0.5, "π")]
[DoubleFieldDisplay("RovingRadius", "Orientatation Delta Roving Radius", 0.125, 0, 0.5, "π")]
[DoubleFieldDisplay("RovingRadialFactor", "Orientatation Delta Roving Radial Factor", 2, 1, 100000)]
[DoubleFieldDisplay("LowerBound", "Orientatation Delta Lower Bound", 0.125, 0, 0.5, "π")]
[DoubleFieldDisplay("UpperBound", "Orientatation Delta Upper Bound", 0.375, 0, 0.5, "π")]
public sealed class RovingOrientationDelta : RovingValue, IOrientationDelta;

[DoubleFieldDisplay("BaseValue", "Base Orientatation Delta", 0.25, 0, 0.5, "π")]
[DoubleFieldDisplay("Min", "Minimum Orientatation Delta", 0, 0, 0.5, "π")]
[DoubleFieldDisplay("Max", "Maximum Orientatation Delta", 0.5, 0, 0.5, "π")]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 0.01, 0, 0.5, "π")]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100000)]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 10000)]
[DoubleFieldDisplay("ConvergenceValue", "Convergence Orientatation Delta", 0, 0, 0.5, "π")]
public sealed class ControlledOrientationDelta : ControlledSimpleDoubleProperty, IOrientationDelta;

/// <summary>The two orientations that stripes can have, in multiples of π from upright ones.</summary>
[PropertyGroupTitle("Orientations")]
[PropertyGroupInfo("How the stripes lean.")]
public interface IOrientations : IPropertyGroup
{
    double GetOrientationCenter();

    double GetOrientationDelta();
}

[PropertyChoiceTitle("Standard")]
[PropertyChoiceInfo("Orientations are at 45 and 135 degrees from the horizontal.")]
public sealed class StandardOrientations : StimulusPropertyGroup, IOrientations
{
    public double GetOrientationCenter() => 0;

    public double GetOrientationDelta() => 0.25;
}

[PropertyChoiceTitle("Custom")]
[PropertyChoiceInfo("You set the directions.")]
public sealed class CustomOrientations : StimulusPropertyGroup, IOrientations
{
    [AppendSelection(typeof(FixedOrientationCenter), typeof(RovingOrientationCenter))]
    public IOrientationCenter OrientationCenter { get; set; } = null!;

    [AppendSelection(typeof(FixedOrientationDelta), typeof(RovingOrientationDelta), typeof(ControlledOrientationDelta))]
    public IOrientationDelta OrientationDelta { get; set; } = null!;

    /// <summary>People enter angles from the horizontal.</summary>
    public double GetOrientationCenter() => OrientationCenter.GetValue() - 0.5;

    public double GetOrientationDelta() => OrientationDelta.GetValue();
}
