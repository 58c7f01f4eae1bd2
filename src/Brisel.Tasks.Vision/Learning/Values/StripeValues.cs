/*
 * Lets people set how a stimulus looks: how fine its stripes are, its contrast, the noise over it
 * and the share of its pixels that are drawn. Each of these four is an interface with a fixed, a
 * roving and a controlled class. Base classes supply the values, and attributes give the defaults
 * and limits. Each controlled class adds IsHardWhenHigh, which says at which end of the range the
 * task is hard.
 */
using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>How fine the stripes are, in cycles per degree.</summary>
[PropertyGroupTitle("Spatial Frequency")]
[PropertyGroupInfo("How fine the stripes are: a cycle is a light and a dark one.")]
public interface ISpatialFrequency : IVisualValue;

/// <summary>
/// A size set in cycles depends on the frequency, because CycleGaborSize divides by it: 4 cycles
/// are 4 degrees at 1 cycle per degree, and 1 degree at 4. At 0 the quotient is infinite, which
/// stands for the largest size there can be.
/// </summary>
[DoubleFieldDisplay("Value", "Spatial Frequency", 1, 0, 1000, "cycles per degree")]
public sealed class FixedSpatialFrequency : FixedValue, ISpatialFrequency;

/// <summary>
/// Unlike the other roving values here, this one declares a field for RovingRadius itself, with
/// limits of 0 and 6 around a default of 2.
/// </summary>
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[RovingDisplay("Spatial Frequency", 4, radius: 2, lower: 1, upper: 120, minimum: 0, maximum: 1000, "cpd")]
[DoubleFieldDisplay("RovingRadius", "Spatial Frequency Roving Radius", 2, 0, 6, "cpd")]
public sealed class RovingSpatialFrequency : RovingValue, ISpatialFrequency;

[ControlledDisplay("Spatial Frequency", 4, lowest: 0, highest: 120, step: 1, towards: 0, minimum: 0, maximum: 1000, "cpd")]
public sealed class ControlledSpatialFrequency : ControlledValue, IControlled, ISpatialFrequency
{
    /// <summary>
    /// Finer stripes are harder to make out, so a higher frequency counts as harder.
    /// </summary>
    public bool? IsHardWhenHigh => true;
}

/// <summary>From 0 to 1.</summary>
[PropertyGroupTitle("Stimulus Contrast")]
[PropertyGroupInfo("How clearly the stimulus stands out. That is the Michelson contrast of stripes, and the Weber contrast of rings.")]
public interface IStimulusContrast : IVisualValue;

[DoubleFieldDisplay("Value", "Contrast", 1, 0, 1)]
public sealed class FixedStimulusContrast : FixedValue, IStimulusContrast;

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[RovingDisplay("Contrast", 0.5, radius: 0.25, lower: 0.25, upper: 0.75, minimum: 0, maximum: 1)]
public sealed class RovingStimulusContrast : RovingValue, IStimulusContrast;

[ControlledDisplay("Contrast", 1, lowest: 0, highest: 1, step: 0.1, towards: 0, minimum: 0, maximum: 1)]
public sealed class ControlledStimulusContrast : ControlledValue, IControlled, IStimulusContrast
{
    /// <summary>
    /// Faint stimuli are the hard ones. From the default of 1 down to 0 there are ten steps of 0.1.
    /// </summary>
    public bool? IsHardWhenHigh => false;
}

/// <summary>The contrast of the noise that lies over the stimulus, from 0 to 1.</summary>
[PropertyGroupTitle("Noise Contrast")]
[PropertyGroupInfo("How strong the noise over the pattern is.")]
public interface IStimulusNoiseContrast : IVisualValue;

[DoubleFieldDisplay("Value", "Noise", 0, 0, 1)]
public sealed class FixedStimulusNoiseContrast : FixedValue, IStimulusNoiseContrast;

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[RovingDisplay("Noise Contrast", 0.5, radius: 0.25, lower: 0.25, upper: 0.75, minimum: 0, maximum: 1)]
public sealed class RovingStimulusNoiseContrast : RovingValue, IStimulusNoiseContrast;

/// <summary>
/// Runs the other way from contrast: it starts at 0, without noise, and heads towards 1, because
/// more noise hides more of the stimulus.
/// </summary>
[ControlledDisplay("Noise Contrast", 0, lowest: 0, highest: 1, step: 0.1, towards: 1, minimum: 0, maximum: 1)]
public sealed class ControlledStimulusNoiseContrast : ControlledValue, IControlled, IStimulusNoiseContrast
{
    public bool? IsHardWhenHigh => true;
}

/// <summary>The share of a patch's pixels that are drawn.</summary>
[PropertyGroupTitle("Gabor Sampling Probability")]
[PropertyGroupInfo("How many points of the pattern are shown.")]
public interface IStimulusDither : IVisualValue;

[DoubleFieldDisplay("Value", "Gabor Pixel Probability", 1, 0, 1)]
public sealed class FixedStimulusDither : FixedValue, IStimulusDither;

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[RovingDisplay("Pixel Probability", 0.5, radius: 0.25, lower: 0.25, upper: 0.75, minimum: 0, maximum: 1)]
public sealed class RovingStimulusDither : RovingValue, IStimulusDither;

[ControlledDisplay("Pixel Probability", 1, lowest: 0, highest: 1, step: 0.1, towards: 0, minimum: 0, maximum: 1)]
public sealed class ControlledStimulusDither : ControlledValue, IControlled, IStimulusDither
{
    /// <summary>
    /// At 1 the whole patch is drawn; fewer pixels leave less to go by, so the low end is the hard
    /// one.
    /// </summary>
    public bool? IsHardWhenHigh => false;
}
