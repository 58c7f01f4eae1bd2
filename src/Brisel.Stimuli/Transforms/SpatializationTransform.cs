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

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[DoubleFieldDisplay("CentralValue", "Spatial Offset Central Value", 0, -90, 90, "°")]
[DoubleFieldDisplay("LowerBound", "Spatial Offset Lower Bound", -20, -90, 90, "°")]
[DoubleFieldDisplay("UpperBound", "Spatial Offset Upper Bound", 20, -90, 90, "°")]
[DoubleFieldDisplay("RovingRadius", "Spatial Offset Roving Radius", 10, 0, 180, "°")]
public sealed class RovingSpatialOffset : RandomizingLinearDoubleProperty, ISpatialOffset
{
    // A wide rove reaches behind the head, where there are no places.
    public double GetOffset() => Math.Clamp(DoubleValue, -90, 90);
}

[DoubleFieldDisplay("BaseValue", "Base Spatial Offset", 10, -90, 90, "°")]
[DoubleFieldDisplay("Min", "Minimum Spatial Offset", 0, -90, 90, "°")]
[DoubleFieldDisplay("Max", "Maximum Spatial Offset", 30, -90, 90, "°")]
[DoubleFieldDisplay("ConvergenceValue", "Convergence Spatial Offset", 0, -90, 90, "°")]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 1, 0, 180, "°")]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 100)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100)]
public sealed class ControlledSpatialOffset : ControlledSimpleDoubleProperty, ISpatialOffset
{
    public double GetOffset() => GetValue();
}
