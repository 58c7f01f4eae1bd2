/*
 * Makes a mono sound seem to come from a direction. SpatializationTransform checks the channel
 * count, then asks its ISpatialOffset for an angle in degrees and passes it to Spatialize. The
 * angle is fixed, drawn at random or led by a procedure, and its fields allow 90 degrees to either
 * side.
 */
using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Stimuli.Transforms;

[PropertyChoiceTitle("Spatializer")]
[PropertyChoiceInfo(
    "Spatializes the underlying stimulus to the specified offset relative to Forward.  Positive offset angles result in spatial offsets "
    + "right of forward.")]
public sealed class SpatializationTransform : TransformBase
{
    [AppendSelection(typeof(FixedSpatialOffset), typeof(RovingSpatialOffset), typeof(ControlledSpatialOffset))]
    public ISpatialOffset SpatialOffset { get; set; } = null!;

    /// <summary>
    /// The channels are checked before the offset is asked for. A TransformCollection applies its
    /// list in order, so this step has to come before one that turns the sound into stereo.
    /// </summary>
    public override IQuarlStream ApplyTransform(IQuarlStream inputStream) => inputStream.Channels == 1
        ? inputStream.Spatialize(SpatialOffset.GetOffset())
        : throw this.Refuse($"Spatializer only works on mono streams.  Input stream has {inputStream.Channels} channels.");
}

[PropertyGroupTitle("Spatial Offset")]
[PropertyGroupInfo("The direction from which the sound seems to come.")]
public interface ISpatialOffset : IPropertyGroup
{
    /// <summary>Degrees, positive to the right.</summary>
    double GetOffset();
}

[DoubleFieldDisplay("Value", "Spatial Offset", 0, -90, 90, "°")]
public sealed class FixedSpatialOffset : SimpleValueStore<double>, ISpatialOffset
{
    public double GetOffset() => Value;
}

/// <summary>
/// The radius may be as large as 180 degrees, so a draw can pass the ends: 110 comes out as 90, and
/// -120 as -90. Such draws gather at the two ends instead of being drawn again.
/// </summary>
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[RovingDisplay("Spatial Offset", 0, radius: 10, lower: -20, upper: 20, minimum: -90, maximum: 90, "°")]
[DoubleFieldDisplay("RovingRadius", "Spatial Offset Roving Radius", 10, 0, 180, "°")]
public sealed class RovingSpatialOffset : RandomizingLinearDoubleProperty, ISpatialOffset
{
    // A wide rove reaches behind the head, where there are no places.
    public double GetOffset() => Math.Clamp(DoubleValue, -90, 90);
}

[ControlledDisplay("Spatial Offset", 10, lowest: 0, highest: 30, step: 1, towards: 0, minimum: -90, maximum: 90, "°")]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 1, 0, 180, "°")]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 100)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100)]
public sealed class ControlledSpatialOffset : ControlledSimpleDoubleProperty, ISpatialOffset
{
    public double GetOffset() => GetValue();
}
