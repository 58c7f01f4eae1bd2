/*
 * Lets a setting hold either a fixed value or one that roves, while its reader gets the current
 * value through ISimpleValueBehavior without knowing which. The fixed class returns what
 * SimpleValueStore keeps. The roving classes, one for double and one for int, return the value
 * held by their randomizing base class and add only display labels.
 */
namespace Quarl.Parameters;

/// <summary>A value that the user may fix or let rove.</summary>
[PropertyGroupTitle("Value Behavior")]
[PropertyGroupInfo("Whether the value stays the same.")]
public interface ISimpleValueBehavior<T> : IPropertyGroup
{
    T GetValue();
}

[FieldMirrorDisplay("Value", "Value", "Value")]
public sealed class FixedSimpleValueBehavior<T> : SimpleValueStore<T>, ISimpleValueBehavior<T>
{
    public T GetValue() => Value;
}

[FieldMirrorDisplay("GenerationFrequency", "GenerationFrequency", "Generation Frequency")]
[FieldMirrorDisplay("CentralValue", "CentralValue", "Central Value")]
[FieldMirrorDisplay("RovingRadius", "RovingRadius", "Roving Radius")]
[FieldMirrorDisplay("RovingRadialFactor", "RovingRadialFactor", "Roving Radial Factor")]
[FieldMirrorDisplay("LowerBound", "LowerBound", "Lower Bound")]
[FieldMirrorDisplay("UpperBound", "UpperBound", "Upper Bound")]
public sealed class RovingSimpleDoubleValueBehavior : RandomizingDoubleProperty, ISimpleValueBehavior<double>
{
    /// <summary>
    /// Passes on DoubleValue of RandomizingDoubleProperty; this class keeps no state of its own.
    /// </summary>
    public double GetValue() => DoubleValue;
}

[FieldMirrorDisplay("GenerationFrequency", "GenerationFrequency", "Generation Frequency")]
[FieldMirrorDisplay("CentralValue", "CentralValue", "Central Value")]
[FieldMirrorDisplay("RovingRadius", "RovingRadius", "Roving Radius")]
[FieldMirrorDisplay("LowerBound", "LowerBound", "Lower Bound")]
[FieldMirrorDisplay("UpperBound", "UpperBound", "Upper Bound")]
public sealed class RovingIntValueBehavior : RandomizingIntProperty, ISimpleValueBehavior<int>
{
    public int GetValue() => IntValue;
}
