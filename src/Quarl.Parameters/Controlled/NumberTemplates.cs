/*
 * Gives a controlled parameter its numbers by passing each step to the rule that the derived class
 * returns from Steps. TemplateList calls Initialize before the run steps the parameter, while
 * FindRange prepares the rule itself through TryInitialize. At the end FinalizeParameters stores
 * the threshold that GetThresholdEstimate reports.
 */
namespace Quarl.Parameters;

public abstract class ControlledNumberTemplate<T>(IControlled controlledParameter)
    : ControlledParameterTemplate(controlledParameter), IParameterTemplate<T>, INumberParameterTemplate
{
    /// <summary>The value that the procedure arrived at. A threshold of whole numbers keeps its fraction.</summary>
    [OutputField(MayBeNegative = true)] public double Threshold { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Output Threshold")]
    [FieldInfo("The value at which the procedure arrived: the threshold.")]
    public string ThresholdKey { get; set; } = "";

    public IPropertyGroup StepRule => Steps;

    /// <summary>
    /// With 10 at the easy end and 2 at the hard one this is true; equal ends count as not falling.
    /// For a scripted rule, steps 0 and 1 stand for the ends.
    /// </summary>
    public bool IsFalling => Ends.Easy > Ends.Hard;

    protected abstract ISimpleStepTemplate<T> Steps { get; }

    /// <summary>The values at both ends of the steps. A script may know nothing of steps as far away as that.</summary>
    private (double Easy, double Hard) Ends => Steps is IBescriptedPropertyGroup
        ? (GetPartialValue(0), GetPartialValue(1))
        : (GetPartialValue(double.NegativeInfinity), GetPartialValue(double.PositiveInfinity));

    public override void Initialize() => Steps.Initialize();

    public override bool TryInitialize()
    {
        // A script, a setting fed by variables or a fault that stops the run leaves the values
        // unknown for now. Faults that let it run don't matter.
        if (Steps is IBescriptedPropertyGroup || Steps.TakesVariables() || Steps.FindFaults().Any(fault => !fault.LetsRun)) return false;
        Initialize();
        return true;
    }

    public override bool HasStep(int stepNumber) => Steps.CouldStepTo(stepNumber);

    public T GetValue(int stepNumber) => Steps.GetValue(stepNumber);

    public double GetPartialValue(double stepNumber) => Steps.GetPartialValue(stepNumber);

    public (double Lowest, double Highest)? FindRange()
    {
        if (!TryInitialize()) return null;
        // Scripts were turned away above, so both ends come from the infinite steps. A falling
        // rule has its highest value at the easy end, hence the sorting.
        var (easy, hard) = Ends;
        return (Math.Min(easy, hard), Math.Max(easy, hard));
    }

    public override void FinalizeParameters(double thresholdStepValue) => Threshold = GetThresholdValue(thresholdStepValue);

    /// <summary>
    /// Zero until FinalizeParameters has run.
    /// </summary>
    public double GetThresholdEstimate() => Threshold;
}

[PropertyChoiceInfo("How a procedure moves a number.")]
public sealed class ControlledDoubleParameterTemplate(IControlled controlledParameter)
    : ControlledNumberTemplate<double>(controlledParameter), IDoubleParameterTemplate
{
    /// <summary>
    /// Null until the nested groups are built, as TemplateList does when it adds a template; Steps
    /// can't be used before.
    /// </summary>
    [AppendSelection(
        typeof(SimpleDoubleLinearSteps), typeof(SimpleDoubleExponentialSteps), typeof(SimpleDoubleListSteps), typeof(ScriptedDoubleSteps))]
    public ISimpleDoubleStepTemplate StepTemplate { get; set; } = null!;

    protected override ISimpleStepTemplate<double> Steps => StepTemplate;
}

[PropertyChoiceInfo("How a procedure moves a whole number.")]
public sealed class ControlledIntParameterTemplate(IControlled controlledParameter)
    : ControlledNumberTemplate<int>(controlledParameter), IIntParameterTemplate
{
    [AppendSelection(typeof(SimpleIntLinearSteps), typeof(SimpleIntListSteps), typeof(ScriptedIntSteps))]
    public ISimpleIntStepTemplate StepTemplate { get; set; } = null!;

    protected override ISimpleStepTemplate<int> Steps => StepTemplate;
}
