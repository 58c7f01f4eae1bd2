/*
 * Offers the choices for the offset of the stem and for the turning of the figures. The offset
 * kinds take their value from their base classes and add whether stems may change sides; TLTask
 * reads that value without its sign, and the trials choose the side. The fixed offset also checks
 * itself against TLTask.LeastOffset, which in turn depends on the rotation that was chosen.
 */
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
public sealed class FixedTOffset : FixedValue, ITOffset, IVerifiedGroup
{
    /// <summary>
    /// When off, the trials take the absolute offset, which puts each stem on the positive side.
    /// </summary>
    [BoolDisplay("Randomized Bais", false)]
    [FieldInfo("On: the stem can be on either side of the middle. Off: always on the same.")]
    public bool RandomizedBias { get; set; }

    /// <summary>
    /// Finds a fault only within a TLTask. With distractors that aren't flipped the least offset is
    /// 0.01, so 0 is refused; with flipped ones turned by less than 90 degrees it is 0, and 0
    /// passes too.
    /// </summary>
    public SettingsFault? FindFault() => GetParent() is TLTask { LeastOffset: var least } && Math.Abs(Value) < least
        ? new($"Offset must be at least {least}, but it is {Value}: each figure would be a T.") { Field = GetType().GetProperty(nameof(Value)) }
        : null;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Instance, nameof(SetupMethods.GenFreq023))]
[RovingDisplay("Offset", 0.5, radius: 0.5, lower: 0.25, upper: 0.75, minimum: 0, maximum: 1)]
public sealed class RovingTOffset : RovingValue, ITOffset
{
    [BoolDisplay("Randomized Bais", false)]
    [FieldInfo("On: the stem can be on either side of the middle. Off: always on the same.")]
    public bool RandomizedBias { get; set; }
}

[ControlledDisplay("Offset", 1, lowest: 0, highest: 1, step: 0.05, towards: 0, minimum: 0, maximum: 1)]
public sealed class ControlledTOffset : ControlledValue, ITOffset
{
    [BoolDisplay("Randomized Bais", false)]
    [FieldInfo("On: the stem can be on either side of the middle. Off: always on the same.")]
    public bool RandomizedBias { get; set; }
}

/// <summary>How far figures are turned by chance to either side, in degrees.</summary>
[PropertyGroupTitle("T Rotation")]
[PropertyGroupInfo("How far figures are turned by chance.")]
public interface ITRotation : IPropertyGroup
{
    /// <summary>Whether all but the T stand on their heads.</summary>
    bool DistractorsFlipped { get; }

    /// <summary>
    /// The greatest turn to either side, not the turn itself: 30 lets the trials choose between -30
    /// and 30.
    /// </summary>
    double GetRotation();
}

[PropertyChoiceTitle("Fixed Rotation Extent")]
[DoubleFieldDisplay("Value", "Rotation Extent", 180, 0, 180, "Degrees")]
[DoubleFieldDisplay("StandardValue", "Standard Rotation Extent", 180, 0, 180, "Degrees")]
public sealed class FixedRotationExtent : SimpleDoubleValueStore, ITRotation
{
    [BoolDisplay("Distractors Flipped", true)]
    [FieldInfo("All figures but the T stand on their heads.")]
    public bool DistractorsFlipped { get; set; }

    public double GetRotation() => Value;
}

[PropertyChoiceTitle("No Rotation")]
[PropertyChoiceInfo("All figures stand upright.")]
public sealed class NoRotation : StimulusPropertyGroup, ITRotation
{
    [BoolDisplay("Distractors Flipped", true)]
    [FieldInfo("All figures but the T stand on their heads.")]
    public bool DistractorsFlipped { get; set; }

    /// <summary>
    /// With no turn by chance the T stands at 0 degrees, and the others at 180 if they are flipped,
    /// so flipping still works here.
    /// </summary>
    public double GetRotation() => 0;
}
