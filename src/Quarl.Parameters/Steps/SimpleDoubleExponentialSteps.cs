/*
 * Computes step values as the convergence value plus a distance that is scaled by a power of the
 * major factor. Initialize derives the signed distance and the direction from the settings, and
 * ValueAt uses both, so it must run before a step is asked for and again when those settings
 * change. CouldStepTo tests the raw value against the limits, while GetValue and GetPartialValue
 * clamp it. FindFault reads the settings only.
 */
using Quarl.Mathematics;

namespace Quarl.Parameters;

/// <summary>
/// Steps that multiply the distance from a convergence value by a constant factor: octaves of frequency, say, or a contrast
/// that halves.
/// </summary>
[PropertyChoiceTitle("Exponential")]
[PropertyChoiceInfo("Each step multiplies the value by the same factor, as suits contrasts. The threshold is a geometric mean.")]
public sealed class SimpleDoubleExponentialSteps : StimulusPropertyGroup, ISimpleDoubleStepTemplate, IVerifiedGroup
{
    /// <summary>
    /// Signed: negative when the base value lies below the convergence value.
    /// </summary>
    private double distance;
    /// <summary>
    /// Negates the exponent. With base 100, convergence 0, factor 2 and 10 steps, decreasing sets
    /// it, and step 10 gives 100 * 2^-1 = 50. With base -100 it stays false, and step 10 gives
    /// -200, which is lower too.
    /// </summary>
    private bool isReversed;

    [FieldMirrorDisplay("BaseValue", "Base Value")]
    [FieldInfo("The value of the first trial. It should be easy.")]
    public double BaseValue { get; set; }
    [DisplayInputFieldKey] public string BaseValueKey { get; set; } = "";

    [FieldMirrorDisplay("Min", "Min", "Minimum")]
    [FieldInfo("It never gets lower than this.")]
    public double Minimum { get; set; }
    [DisplayInputFieldKey] public string MinimumKey { get; set; } = "";

    [FieldMirrorDisplay("Max", "Max", "Maximum")]
    [FieldInfo("It never gets higher than this.")]
    public double Maximum { get; set; }
    [DisplayInputFieldKey] public string MaximumKey { get; set; } = "";

    [FieldMirrorDisplay("ConvergenceValue", "Convergence Value")]
    [FieldInfo("Steps get smaller towards this value, and never reach it. Usually 0.")]
    public double ConvergenceValue { get; set; }
    [DisplayInputFieldKey("ConvergenceValue")] public string ConvergenceKey { get; set; } = "";

    [BoolDisplay("Decrease Value On Step Down", true)]
    [FieldInfo("On: lower values are harder. Off: higher values are harder.")]
    public bool DecreaseParameter { get; set; }

    [FieldMirrorDisplay("BaseMajorFactor", "Major Factor")]
    [FieldInfo("By this factor the value changes with the number of steps below. Usually 2: it doubles or halves.")]
    public double BaseMajorFactor { get; set; }
    [DisplayInputFieldKey] public string BaseMajorFactorKey { get; set; } = "";

    [FieldMirrorDisplay("StepsToMajorFactor", "StepsToMajorFactor", "Steps To Major Factor")]
    [FieldInfo("How many steps it takes to change by that factor. Usually 10: more make smaller steps.")]
    public double StepsPerMajorFactor { get; set; }
    [DisplayInputFieldKey] public string StepsPerMajorFactorKey { get; set; } = "";

    public void Initialize()
    {
        distance = BaseValue - ConvergenceValue;
        // Below the convergence value a growing distance lowers the value.
        isReversed = DecreaseParameter ^ distance < 0;
    }

    /// <summary>
    /// The first fault found is the one reported. Equal base and convergence values make the
    /// distance 0, a factor of 1 makes each power 1, and zero steps would divide by zero in
    /// ValueAt.
    /// </summary>
    public SettingsFault? FindFault() =>
        BaseValue == ConvergenceValue ? "The Base Value and the Convergence Value must differ."
        : BaseMajorFactor is <= 0 or 1 ? $"The Major Factor must be above 0 and other than 1, or the value never changes. It is {BaseMajorFactor}."
        : StepsPerMajorFactor == 0 ? "The factor needs at least one step."
        : Minimum > Maximum ? $"The minimum, {Minimum}, lies above the maximum, {Maximum}."
        : null;

    public bool CouldStepTo(int stepNumber)
    {
        // Powers that should meet a limit may miss it by a trifle.
        var value = ValueAt(stepNumber);
        // The tolerance grows with the value: at 50 it is 0.00000005, and at 0 there is none.
        var rounding = Math.Abs(value) * 1e-9;
        return Minimum <= value + rounding && value - rounding <= Maximum;
    }

    /// <summary>
    /// Whole and fractional steps share one formula and one clamp, so the two agree at whole
    /// numbers.
    /// </summary>
    public double GetValue(int stepNumber) => GetPartialValue(stepNumber);

    /// <summary>
    /// Averaging step numbers gives a geometric mean of distances: if steps 0 and 10 are 100 and 50
    /// around a convergence of 0, step 5 is about 70.7, the root of 100 * 50.
    /// </summary>
    public double GetPartialValue(double stepNumber) => GeneralMath.Clamp(ValueAt(stepNumber), Minimum, Maximum);

    /// <summary>
    /// Step 0 has the power 1 and so gives the base value exactly as set, apart from rounding.
    /// </summary>
    private double ValueAt(double stepNumber) =>
        ConvergenceValue + distance * Math.Pow(BaseMajorFactor, (isReversed ? -stepNumber : stepNumber) / StepsPerMajorFactor);
}
