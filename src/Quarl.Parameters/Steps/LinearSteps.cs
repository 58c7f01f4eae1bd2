/*
 * Turns a step number into a value on a straight line through the base value, which is step 0.
 * Every query computes from the current settings through one unlimited formula; the value queries
 * then clamp its result to the minimum and maximum, while the reachability check compares it with
 * them. The two sealed classes only fix the number type.
 */
using System.Numerics;
using Quarl.Mathematics;

namespace Quarl.Parameters;

/// <summary>Equal steps from a base value.</summary>
public abstract class SimpleLinearSteps<T> : StimulusPropertyGroup, ISimpleStepTemplate<T>, IVerifiedGroup
    where T : struct, INumber<T>
{
    [FieldMirrorDisplay("BaseValue", "Base Value")]
    [FieldInfo("The value of the first trial. It should be easy.")]
    public T BaseValue { get; set; }
    [DisplayInputFieldKey] public string BaseValueKey { get; set; } = "";

    [FieldMirrorDisplay("Min", "Min", "Minimum")]
    [FieldInfo("It never gets lower than this.")]
    public T Minimum { get; set; }
    [DisplayInputFieldKey] public string MinimumKey { get; set; } = "";

    [FieldMirrorDisplay("Max", "Max", "Maximum")]
    [FieldInfo("It never gets higher than this.")]
    public T Maximum { get; set; }
    [DisplayInputFieldKey] public string MaximumKey { get; set; } = "";

    [BoolDisplay("Decrease Value On Step Down", true)]
    [FieldInfo("On: lower values are harder. Off: higher values are harder.")]
    public bool DecreaseParameter { get; set; }

    [FieldMirrorDisplay("BaseStepSize", "Step Size")]
    [FieldInfo("How much the value changes with each step.")]
    public T BaseStepSize { get; set; }
    [DisplayInputFieldKey] public string BaseStepSizeKey { get; set; } = "";

    /// <summary>
    /// Nothing to prepare: no value is kept between queries, so changed settings count at once.
    /// </summary>
    public void Initialize()
    {
    }

    /// <summary>
    /// Equal limits pass, and so does a negative step size, which reverses the direction.
    /// </summary>
    public SettingsFault? FindFault() =>
        T.IsZero(BaseStepSize) ? "With a step size of 0 the value never changes."
        : Minimum > Maximum ? $"The minimum, {Minimum}, lies above the maximum, {Maximum}."
        : null;

    /// <summary>
    /// Tests the value before clamping, which would hide an overshoot: from 60 down by 5 with a
    /// minimum of 55, step 2 gives 50 and is refused, though GetValue returns 55 there.
    /// </summary>
    public bool CouldStepTo(int stepNumber)
    {
        // Three steps of 0.1 down from 0.3 miss 0 by a trifle.
        var rounding = Math.Abs(Real(BaseStepSize)) * 1e-9;
        var value = ValueAt(stepNumber);
        return Real(Minimum) <= value + rounding && value - rounding <= Real(Maximum);
    }

    /// <summary>
    /// Clamping comes before the conversion, so an int result stays within int limits.
    /// </summary>
    public T GetValue(int stepNumber) => T.CreateChecked(GetPartialValue(stepNumber));

    public double GetPartialValue(double stepNumber) => GeneralMath.Clamp(ValueAt(stepNumber), Real(Minimum), Real(Maximum));

    private static double Real(T value) => double.CreateChecked(value);

    /// <summary>
    /// Calculates in double even for int settings, so fractional steps work and large products
    /// don't wrap around.
    /// </summary>
    private double ValueAt(double stepNumber) => Real(BaseValue) + Real(BaseStepSize) * (DecreaseParameter ? -stepNumber : stepNumber);
}

[PropertyChoiceTitle("Linear")]
[PropertyChoiceInfo("Each step adds or takes away the same amount, as suits levels in dB.")]
public sealed class SimpleDoubleLinearSteps : SimpleLinearSteps<double>, ISimpleDoubleStepTemplate;

[PropertyChoiceTitle("Linear")]
[PropertyChoiceInfo("Each step adds or takes away the same amount.")]
public sealed class SimpleIntLinearSteps : SimpleLinearSteps<int>, ISimpleIntStepTemplate;
