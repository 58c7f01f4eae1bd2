namespace Quarl.Parameters;

/// <summary>A value that the user may fix or let rove.</summary>
[PropertyGroupTitle("Value Behavior")]
[PropertyGroupInfo("Whether the value stays the same.")]
public interface ISimpleValueBehavior<T> : IPropertyGroup
{
    T GetValue();
}

/// <inheritdoc cref="ISimpleValueBehavior{T}"/>
[PropertyGroupTitle("Value Behavior")]
[PropertyGroupInfo("Whether the value stays the same.")]
public interface IValueBehavior<T> : IPropertyGroup
{
    /// <param name="target">False for a standard presentation.</param>
    T GetValue(bool target);
}

[FieldMirrorDisplay("Value", "Value", "Value")]
public sealed class FixedSimpleValueBehavior<T> : SimpleValueStore<T>, ISimpleValueBehavior<T>
{
    public T GetValue() => Value;
}

[FieldMirrorDisplay("Value", "Value", "Value")]
public sealed class FixedIntValueBehavior : SimpleIntValueStore, IValueBehavior<int>;

[FieldMirrorDisplay("GenerationFrequency", "GenerationFrequency", "Generation Frequency")]
[FieldMirrorDisplay("CentralValue", "CentralValue", "Central Value")]
[FieldMirrorDisplay("RovingRadius", "RovingRadius", "Roving Radius")]
[FieldMirrorDisplay("RovingRadialFactor", "RovingRadialFactor", "Roving Radial Factor")]
[FieldMirrorDisplay("LowerBound", "LowerBound", "Lower Bound")]
[FieldMirrorDisplay("UpperBound", "UpperBound", "Upper Bound")]
public sealed class RovingSimpleDoubleValueBehavior : RandomizingDoubleProperty, IValueBehavior<double>, ISimpleValueBehavior<double>
{
    public double GetValue() => DoubleValue;

    public double GetValue(bool target) => DoubleValue;
}

[FieldMirrorDisplay("GenerationFrequency", "GenerationFrequency", "Generation Frequency")]
[FieldMirrorDisplay("CentralValue", "CentralValue", "Central Value")]
[FieldMirrorDisplay("RovingRadius", "RovingRadius", "Roving Radius")]
[FieldMirrorDisplay("LowerBound", "LowerBound", "Lower Bound")]
[FieldMirrorDisplay("UpperBound", "UpperBound", "Upper Bound")]
public sealed class RovingIntValueBehavior : RandomizingIntProperty, IValueBehavior<int>, ISimpleValueBehavior<int>
{
    public int GetValue() => IntValue;

    public int GetValue(bool target) => IntValue;
}
