/*
 * Gives the contrast, the spatial frequency and the separation of the two flankers. Contrast and
 * frequency are asked for with the target's value, which the matched choices return and the others
 * ignore. Separation is set in cycles and turned into degrees with the spatial frequency, so the
 * same setting means a shorter distance when the stripes are finer.
 */
using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>What both patches beside the target have.</summary>
[PropertyGroupTitle("Flanker Contrast")]
[PropertyGroupInfo("How clearly the neighbours stand out.")]
public interface IFlankerContrast : IShownSetting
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
    /// <summary>
    /// YesNoTask.AddUp checks for this very type, so another choice that follows the target would
    /// need a case of its own there.
    /// </summary>
    public double GetContrast(double targetContrast) => targetContrast;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[RovingDisplay("Contrast", 0.5, radius: 0.25, lower: 0.25, upper: 0.75, minimum: 0, maximum: 1)]
public sealed class RovingFlankerContrast : RovingValue, IFlankerContrast
{
    public double GetContrast(double targetContrast) => GetValue();
}

[ControlledDisplay("Contrast", 1, lowest: 0, highest: 1, step: 0.1, towards: 0, minimum: 0, maximum: 1)]
public sealed class ControlledFlankerContrast : ControlledValue, IFlankerContrast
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
[PropertyGroupInfo("How far the two others are from the middle, in cycles. They lie in line with stripes that lean by 45° to either side, and beside upright ones.")]
public interface IFlankerSeparation : IVisualValue, IStripedSize
{
    /// <summary>
    /// Cycles divided by cycles per degree are degrees: 3 cycles at 4 per degree are 0.75°. A
    /// frequency of 0 gives no finite distance.
    /// </summary>
    double IStripedSize.GetDegrees(double spatialFrequency) => GetValue() / spatialFrequency;
}

[DoubleFieldDisplay("Value", "Separation", 1, 0, Most, "λ")]
public sealed class FixedFlankerSeparation : FixedValue, IFlankerSeparation
{
    /// <summary>
    /// Bounds the field above and is also read by YesNoTask.FindFault, which proposes only
    /// separations that the field accepts.
    /// </summary>
    public const double Most = 10;
}
