using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>A number that researchers fix, let rove, or leave to the task's procedure.</summary>
public interface IVisualValue : IPropertyGroup
{
    double GetValue();
}

/// <summary>People enter milliseconds.</summary>
public interface IDuration : IVisualValue
{
    double GetSeconds() => GetValue() / 1000;
}

public abstract class FixedValue : SimpleValueStore<double>, IVisualValue
{
    public double GetValue() => Value;
}

public abstract class RovingValue : RandomizingDoubleProperty, IVisualValue
{
    public double GetValue() => DoubleValue;

    /// <summary>No factor leads away from 0: a range that begins there is taken for a linear one.</summary>
    public override double GetRandomValue() => base.GetRandomValue() is var drawn && double.IsFinite(drawn)
        ? drawn
        : LowerBound + (UpperBound - LowerBound) * Randomizer.NextDouble();
}
