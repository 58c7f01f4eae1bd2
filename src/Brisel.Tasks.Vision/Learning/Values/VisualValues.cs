using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>Something about a stimulus that this display may not be able to show as it is set.</summary>
public interface IShownSetting : IQualifiedGroup
{
    /// <summary>The task to which it belongs.</summary>
    PLTask? Task => (this.GetRoot(true) as PLAssessmentInfo)?.PLTaskConfiguration as PLTask;

    string? IQualifiedGroup.FindReservation() => Task?.PlannedLimits.FindReservation(this);
}

/// <summary>A number that researchers fix, let rove, or leave to the task's procedure.</summary>
public interface IVisualValue : IShownSetting
{
    double GetValue();
}

/// <summary>A size that may be set as a number of stripes.</summary>
public interface IStripedSize : IShownSetting
{
    /// <param name="spatialFrequency">In cycles per degree.</param>
    double GetDegrees(double spatialFrequency);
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

/// <summary>A value that a procedure leads. Eyes that are better than the display get its limit, not a threshold that nobody has shown them.</summary>
public abstract class ControlledValue : ControlledSimpleDoubleProperty, IVisualValue
{
    protected sealed override double FindPresentable(double value) => ((IShownSetting)this).Task?.Limits.GetShown(this, value) ?? value;
}
