using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>How fine the stripes are, in cycles per degree.</summary>
[PropertyGroupTitle("Spatial Frequency")]
[PropertyGroupInfo("How fine the stripes are.")]
public interface ISpatialFrequency : IVisualValue;

[DoubleFieldDisplay("Value", "Spatial Frequency", 1, 0, 1000, "cycles per degree")]
public sealed class FixedSpatialFrequency : FixedValue, ISpatialFrequency;

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[DoubleFieldDisplay("CentralValue", "Spatial Frequency Central Value", 4, 0, 1000, "cpd")]
[DoubleFieldDisplay("RovingRadius", "Spatial Frequency Roving Radius", 2, 0, 6, "cpd")]
[DoubleFieldDisplay("RovingRadialFactor", "Spatial Frequency Roving Radial Factor", 2, 1, 100000)]
[DoubleFieldDisplay("LowerBound", "Spatial Frequency Lower Bound", 1, 0, 1000, "cpd")]
[DoubleFieldDisplay("UpperBound", "Spatial Frequency Upper Bound", 120, 0, 1000, "cpd")]
public sealed class RovingSpatialFrequency : RovingValue, ISpatialFrequency;

[DoubleFieldDisplay("BaseValue", "Base Spatial Frequency", 4, 0, 1000, "cpd")]
[DoubleFieldDisplay("Min", "Minimum Spatial Frequency", 0, 0, 1000, "cpd")]
[DoubleFieldDisplay("Max", "Maximum Spatial Frequency", 120, 0, 1000, "cpd")]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 1, 0, 1000, "cpd")]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100000)]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 10000)]
[DoubleFieldDisplay("ConvergenceValue", "Convergence Spatial Frequency", 0, 0, 1000, "cpd")]
public sealed class ControlledSpatialFrequency : ControlledSimpleDoubleProperty, ISpatialFrequency;

/// <summary>From 0 to 1.</summary>
[PropertyGroupTitle("Stimulus Contrast")]
[PropertyGroupInfo("How clearly the stimulus stands out.")]
public interface IStimulusContrast : IVisualValue;

[DoubleFieldDisplay("Value", "Contrast", 1, 0, 1)]
public sealed class FixedStimulusContrast : FixedValue, IStimulusContrast;

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[DoubleFieldDisplay("CentralValue", "Contrast Central Value", 0.5, 0, 1)]
[DoubleFieldDisplay("RovingRadius", "Contrast Roving Radius", 0.25, 0, 1)]
[DoubleFieldDisplay("RovingRadialFactor", "Contrast Roving Radial Factor", 2, 1, 100000)]
[DoubleFieldDisplay("LowerBound", "Contrast Lower Bound", 0.25, 0, 1)]
[DoubleFieldDisplay("UpperBound", "Contrast Upper Bound", 0.75, 0, 1)]
public sealed class RovingStimulusContrast : RovingValue, IStimulusContrast;

[DoubleFieldDisplay("BaseValue", "Base Contrast", 1, 0, 1)]
[DoubleFieldDisplay("Min", "Minimum Contrast", 0, 0, 1)]
[DoubleFieldDisplay("Max", "Maximum Contrast", 1, 0, 1)]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 0.1, 0, 1)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100000)]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 10000)]
[DoubleFieldDisplay("ConvergenceValue", "Convergence Contrast", 0, 0, 1)]
public sealed class ControlledStimulusContrast : ControlledSimpleDoubleProperty, IStimulusContrast;

/// <summary>The contrast of the noise that lies over the stimulus, from 0 to 1.</summary>
[PropertyGroupTitle("Noise Contrast")]
[PropertyGroupInfo("How strong the noise over the pattern is.")]
public interface IStimulusNoiseContrast : IVisualValue;

[DoubleFieldDisplay("Value", "Noise", 0, 0, 1)]
public sealed class FixedStimulusNoiseContrast : FixedValue, IStimulusNoiseContrast;

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[DoubleFieldDisplay("CentralValue", "Noise Contrast Central Value", 0.5, 0, 1)]
[DoubleFieldDisplay("RovingRadius", "Noise Contrast Roving Radius", 0.25, 0, 1)]
[DoubleFieldDisplay("RovingRadialFactor", "Noise Contrast Roving Radial Factor", 2, 1, 100000)]
[DoubleFieldDisplay("LowerBound", "Noise Contrast Lower Bound", 0.25, 0, 1)]
[DoubleFieldDisplay("UpperBound", "Noise Contrast Upper Bound", 0.75, 0, 1)]
public sealed class RovingStimulusNoiseContrast : RovingValue, IStimulusNoiseContrast;

[DoubleFieldDisplay("BaseValue", "Base Noise Contrast", 0, 0, 1)]
[DoubleFieldDisplay("Min", "Minimum Noise Contrast", 0, 0, 1)]
[DoubleFieldDisplay("Max", "Maximum Noise Contrast", 1, 0, 1)]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 0.1, 0, 1)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100000)]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 10000)]
[DoubleFieldDisplay("ConvergenceValue", "Convergence Noise Contrast", 1, 0, 1)]
public sealed class ControlledStimulusNoiseContrast : ControlledSimpleDoubleProperty, IStimulusNoiseContrast;

/// <summary>The share of a patch's pixels that are drawn.</summary>
[PropertyGroupTitle("Gabor Sampling Probability")]
[PropertyGroupInfo("How many points of the pattern are shown.")]
public interface IStimulusDither : IVisualValue;

[DoubleFieldDisplay("Value", "Gabor Pixel Probability", 1, 0, 1)]
public sealed class FixedStimulusDither : FixedValue, IStimulusDither;

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[DoubleFieldDisplay("CentralValue", "Pixel Probability Central Value", 0.5, 0, 1)]
[DoubleFieldDisplay("RovingRadius", "Pixel Probability Roving Radius", 0.25, 0, 1)]
[DoubleFieldDisplay("RovingRadialFactor", "Pixel Probability Roving Radial Factor", 2, 1, 100000)]
[DoubleFieldDisplay("LowerBound", "Pixel Probability Lower Bound", 0.25, 0, 1)]
[DoubleFieldDisplay("UpperBound", "Pixel Probability Upper Bound", 0.75, 0, 1)]
public sealed class RovingStimulusDither : RovingValue, IStimulusDither;

[DoubleFieldDisplay("BaseValue", "Base Pixel Probability", 1, 0, 1)]
[DoubleFieldDisplay("Min", "Minimum Pixel Probability", 0, 0, 1)]
[DoubleFieldDisplay("Max", "Maximum Pixel Probability", 1, 0, 1)]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 0.1, 0, 1)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100000)]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 10000)]
[DoubleFieldDisplay("ConvergenceValue", "Convergence Pixel Probability", 0, 0, 1)]
public sealed class ControlledStimulusDither : ControlledSimpleDoubleProperty, IStimulusDither;
