using Quarl.Host;

namespace Quarl.Parameters;

/// <summary>
/// A value that a procedure steps. The classes derived from it declare the fields that step templates borrow: "BaseValue",
/// "Min", "Max" and "BaseStepSize", or all those of a <see cref="ControlledDisplayAttribute"/>.
/// </summary>
[PropertyChoiceTitle("Controlled", "", ChoiceRenderingModifier.Controlled)]
[PropertyChoiceInfo("The procedure changes the value from trial to trial, by the answers.")]
public abstract class ControlledProperty<T> : StimulusPropertyGroup, IControlled
{
    public abstract ControlledBasis ControlledBasis { get; }

    /// <summary>The value of the current step, or the nearest to it that can be presented.</summary>
    protected T Value { get; set; } = default!;

    public virtual bool CouldStepTo(int stepNumber, ControlledParameterTemplate template) => true;

    public virtual StepStatus StepTo(int stepNumber, ControlledParameterTemplate template)
    {
        if (template is not IParameterTemplate<T> values) return StepStatus.TypeError;
        Value = values.GetValue(stepNumber);
        return StepStatus.Success;
    }

    public virtual double GetPartialStepValue(double stepValue, ControlledParameterTemplate template)
    {
        if (template is IParameterTemplate<T> and INumberParameterTemplate values) return values.GetPartialValue(stepValue);
        Log.Error("Mismatched type.");
        return double.NaN;
    }

    public string GetValueString() => Value?.ToString() ?? "";
}

/// <summary>A stepped value for the target presentation, from which the value of the others follows.</summary>
public abstract class ControlledTargetProperty<T> : ControlledProperty<T>
{
    [AppendSelection(typeof(MirroredStandardBehavior<>), typeof(SplitStandardBehavior<>))]
    public IStandardBehavior<T> StandardBehavior { get; set; } = null!;

    public T Standard => StandardBehavior.GetStandard(Value);

    public T GetValue(bool target) => target ? Value : Standard;
}

public abstract class ControlledDoubleProperty : ControlledTargetProperty<double>
{
    public override ControlledBasis ControlledBasis => ControlledBasis.FloatingPoint;
}

public abstract class ControlledStringProperty : ControlledTargetProperty<string>
{
    public override ControlledBasis ControlledBasis => ControlledBasis.String;

    public override double GetPartialStepValue(double stepValue, ControlledParameterTemplate template) =>
        throw new NotSupportedException("There is no text between two texts.");
}

/// <summary>
/// A stepped number that all presentations share. What this device can't present is beyond its steps, as if the researcher had set the limit
/// there.
/// </summary>
public abstract class ControlledSimpleDoubleProperty : ControlledProperty<double>
{
    /// <summary>Steps that should meet a limit may miss it by a trifle.</summary>
    private const double Rounding = 1e-6;

    public override ControlledBasis ControlledBasis => ControlledBasis.FloatingPoint;

    public double GetValue() => Value;

    public sealed override bool CouldStepTo(int stepNumber, ControlledParameterTemplate template) =>
        template is not IParameterTemplate<double> values
        || values.GetValue(stepNumber) is var value && Math.Abs(value - FindPresentable(value)) < Rounding;

    public sealed override StepStatus StepTo(int stepNumber, ControlledParameterTemplate template)
    {
        var status = base.StepTo(stepNumber, template);
        Value = FindPresentable(Value);
        return status;
    }

    public sealed override double GetPartialStepValue(double stepValue, ControlledParameterTemplate template) =>
        FindPresentable(base.GetPartialStepValue(stepValue, template));

    /// <summary>What this device presents for a value: the value itself, or the nearest to it that can be.</summary>
    protected virtual double FindPresentable(double value) => value;
}

/// <summary>A stepped whole number that all presentations share.</summary>
public abstract class ControlledSimpleIntProperty : ControlledProperty<int>
{
    public override ControlledBasis ControlledBasis => ControlledBasis.Integer;

    public int GetValue() => Value;
}
