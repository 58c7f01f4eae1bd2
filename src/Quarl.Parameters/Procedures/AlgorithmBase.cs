using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.Parameters.Exceptions;
using Quarl.Scripting;

namespace Quarl.Parameters;

/// <summary>
/// The base of the procedures. A procedure has numbered sources, and a source has a step number that every template linked to
/// it follows. Step 0 is where a run begins. A step down makes the task harder and adds to the number; a step up makes it
/// easier and subtracts.
/// </summary>
public abstract class AlgorithmBase : CommonPropertyGroup, IControlSource, IAlgorithm
{
    private readonly HashSet<ControlledParameterTemplate> controlledParameters = [];

    /// <summary>Whether the run has found a threshold, or a bound of it.</summary>
    protected virtual bool HasThreshold => true;

    /// <summary>What the sources are called where a template is linked.</summary>
    protected abstract IReadOnlyList<string> SourceTitles { get; }

    public virtual int GetSourceCount() => SourceTitles.Count;

    public virtual string GetSourcePathDisplayName(int index) =>
        SourceTitles.ElementAtOrDefault(index)
        ?? throw new ParameterizedCompositionException($"Unexpected Source index: {index}", this.GetGroupPath(false));

    public void RegisterControlledParameters(IEnumerable<ControlledParameterTemplate> controlledTemplates)
    {
        controlledParameters.UnionWith(controlledTemplates);
        // What a source can't put on its first step, or what is linked to a source that the procedure lacks, would otherwise be
        // presented without any value.
        foreach (var template in controlledParameters) template.StepTo(0);
        FinishInitialization();
    }

    public void CleanupLinks() => controlledParameters.Clear();

    public abstract bool IsDone();

    public ControlledParameterTemplate? BuildTemplate(IControlled controlledParameter)
    {
        switch (controlledParameter.ControlledBasis)
        {
            case ControlledBasis.FloatingPoint:
                return new ControlledDoubleParameterTemplate(controlledParameter);
            case ControlledBasis.Integer:
                return new ControlledIntParameterTemplate(controlledParameter);
            case ControlledBasis.String:
                return new ControlledStringParameterTemplate(controlledParameter);
            default:
                Log.Error($"Unexpected ControlledBasis: {controlledParameter.ControlledBasis}");
                return null;
        }
    }

    public virtual JsonObject GetTrialMetaData() => [];

    public virtual JsonObject GetOutcomeMetaData() => [];

    /// <summary>Where the run puts the threshold of a source, as a step that may lie between two; none for a source without one.</summary>
    public abstract double? EstimateThresholdStep(int source);

    public virtual void PopulateScriptContext(GlobalRuntimeContext scriptContext)
    {
        foreach (var template in controlledParameters)
        {
            if (EstimateThresholdStep(template.ControllerParameter) is { } step) template.FinalizeParameters(step);
            template.IsMeasured = HasThreshold;
            template.PopulateScriptContextOutputs(scriptContext);
        }
    }

    /// <summary>Puts every source on its first step.</summary>
    protected virtual void FinishInitialization() => SetStepValue(0, 0);

    /// <summary>Moves the templates of a source, if all of them can reach the step.</summary>
    /// <param name="forceStep">Moves them as far as they can go.</param>
    protected StepStatus SetStepValue(int sourceParameter, int stepNumber, bool forceStep = false)
    {
        var status = CouldStepTo(sourceParameter, stepNumber) ? StepStatus.Success : StepStatus.OutOfBounds;
        return status == StepStatus.Success || forceStep
            ? LinkedTo(sourceParameter).Aggregate(status, (result, template) => result | template.StepTo(stepNumber))
            : status;
    }

    protected bool CouldStepTo(int sourceParameter, int stepNumber) =>
        LinkedTo(sourceParameter).All(template => template.CouldStepTo(stepNumber));

    /// <summary>The templates that a source leads in this run.</summary>
    protected IEnumerable<ControlledParameterTemplate> LinkedTo(int source) =>
        controlledParameters.Where(template => template.ControllerParameter == source);
}
