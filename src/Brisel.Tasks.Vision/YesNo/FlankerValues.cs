using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>What both patches beside the target have.</summary>
[PropertyGroupTitle("Flanker Contrast")]
[PropertyGroupInfo("How clearly the neighbours stand out.")]
public interface IFlankerContrast : IPropertyGroup
{
    double GetContrast(double targetContrast);
}

[DoubleFieldDisplay("Value", "Contrast", 1, 0, 1)]
public sealed class FixedFlankerContrast : FixedValue, IFlankerContrast
{
    public double GetContrast(double targetContrast) => Value;
}

[PropertyChoiceTitle("Matched")]
[PropertyChoiceInfo("The same as the target.")]
public sealed class MatchedFlankerContrast : StimulusPropertyGroup, IFlankerContrast
{
    public double GetContrast(double targetContrast) => targetContrast;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[DoubleFieldDisplay("CentralValue", "Contrast Central Value", 0.5, 0, 1)]
[DoubleFieldDisplay("RovingRadius", "Contrast Roving Radius", 0.25, 0, 1)]
[DoubleFieldDisplay("RovingRadialFactor", "Contrast Roving Radial Factor", 2, 1, 100000)]
[DoubleFieldDisplay("LowerBound", "Contrast Lower Bound", 0.25, 0, 1)]
[DoubleFieldDisplay("UpperBound", "Contrast Upper Bound", 0.75, 0, 1)]
public sealed class RovingFlankerContrast : RovingValue, IFlankerContrast
{
    public double GetContrast(double targetContrast) => GetValue();
}

[DoubleFieldDisplay("BaseValue", "Base Contrast", 1, 0, 1)]
[DoubleFieldDisplay("Min", "Minimum Contrast", 0, 0, 1)]
[DoubleFieldDisplay("Max", "Maximum Contrast", 1, 0, 1)]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 0.1, 0, 1)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100000)]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 10000)]
[DoubleFieldDisplay("ConvergenceValue", "Convergence Contrast", 0, 0, 1)]
public sealed class ControlledFlankerContrast : ControlledSimpleDoubleProperty, IFlankerContrast
{
    public double GetContrast(double targetContrast) => GetValue();
}

[PropertyGroupTitle("Flanker Spatial Frequency")]
public interface IFlankerSpatialFrequency : IPropertyGroup
{
    double GetSpatialFrequency(double targetSpatialFrequency);
}

[PropertyChoiceTitle("Matched")]
[PropertyChoiceInfo("The same as the target.")]
public sealed class MatchedFlankerSpatialFrequency : StimulusPropertyGroup, IFlankerSpatialFrequency
{
    public double GetSpatialFrequency(double targetSpatialFrequency) => targetSpatialFrequency;
}

/// <summary>How far the flankers are from the target, in cycles of its stripes.</summary>
[PropertyGroupTitle("Flanker Separation")]
public interface IFlankerSeparation : IVisualValue;

[DoubleFieldDisplay("Value", "Separation", 1, 0, 10, "λ")]
public sealed class FixedFlankerSeparation : FixedValue, IFlankerSeparation;
