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
public abstract class AlgorithmBase : CommonPropertyGroup, IControlSource, IAlgorithm, IVerifiedGroup
{
    private readonly HashSet<ControlledParameterTemplate> controlledParameters = [];

    /// <summary>What the task says about the run, if the procedure can't know how it ended.</summary>
    protected RunStatus? Verdict { get; private set; }

    /// <summary>What the sources are called where a template is linked.</summary>
    protected abstract IReadOnlyList<string> SourceTitles { get; }

    /// <summary>How the answers move the first source; null where they don't, or where only the run will tell.</summary>
    private protected virtual Search? Search => null;

    public virtual int GetSourceCount() => SourceTitles.Count;

    public virtual string GetSourcePathDisplayName(int index) =>
        SourceTitles.ElementAtOrDefault(index)
        ?? throw new ParameterizedCompositionException($"Unexpected Source index: {index}", this.GetGroupPath(false));

    public virtual SettingsFault? FindFault() => Search?.FindFault(this);

    public void RegisterControlledParameters(IEnumerable<ControlledParameterTemplate> controlledTemplates)
    {
        Verdict = null;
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

    public JsonObject GetOutcomeMetaData() => FindStatus() is { } status
        ? new() { ["StatusCode"] = (int)status, ["Status"] = Describe(status) }
        : [];

    public void BreakOff()
    {
        if (!IsDone()) Verdict ??= RunStatus.BrokenOff;
    }

    public void GoUnheard() => Verdict = RunStatus.Unheard;

    /// <summary>Where the run puts the threshold of a source, as a step that may lie between two; none for a source without one.</summary>
    public abstract double? EstimateThresholdStep(int source);

    public virtual void PopulateScriptContext(GlobalRuntimeContext scriptContext)
    {
        var status = FindStatus();
        var isMeasured = status is not (RunStatus.Lapsed or RunStatus.BreakWanted or RunStatus.BrokenOff or RunStatus.Unheard);
        foreach (var template in controlledParameters)
        {
            var threshold = status == RunStatus.Unheard ? double.NaN : EstimateThresholdStep(template.ControllerParameter);
            if (threshold is { } step) template.FinalizeParameters(step);
            template.IsMeasured = isMeasured;
            template.PopulateScriptContextOutputs(scriptContext);
        }
    }

    /// <summary>Puts every source on its first step.</summary>
    protected virtual void FinishInitialization() => SetStepValue(0, 0);

    /// <summary>What a run that is done has found; null for procedures that look for no threshold, or can't tell.</summary>
    protected virtual RunStatus? FindResult() => null;

    protected virtual string Describe(RunStatus status) => status switch
    {
        RunStatus.Found => "The threshold was found.",
        RunStatus.AtEasiest => DescribeEnd(towardsEasy: true),
        RunStatus.AtHardest => DescribeEnd(towardsEasy: false),
        RunStatus.Lapsed => "The listener had stopped paying attention: there is no threshold.",
        RunStatus.BreakWanted => "The listener wanted a break: there is no threshold.",
        RunStatus.BrokenOff => "Somebody ended the task before the search was done: there is no threshold.",
        RunStatus.Unheard => "There was nothing to hear the sounds with: there is no threshold.",
        _ => "The task was over before the search was done: the result is unfinished.",
    };

    /// <summary>Whether a threshold lies where the first source can't get any easier, or any harder.</summary>
    /// <param name="stepsUp">How far the procedure goes towards easy.</param>
    /// <param name="stepsDown">How far it goes towards hard.</param>
    protected RunStatus FindEnd(double thresholdStep, int stepsUp, int stepsDown) =>
        !CouldStepBy((int)Math.Floor(thresholdStep), -stepsUp) ? RunStatus.AtEasiest
        : !CouldStepBy((int)Math.Ceiling(thresholdStep), stepsDown) ? RunStatus.AtHardest
        : RunStatus.Found;

    /// <summary>What a staircase has found where it stayed. On its way, it may have come to an end of the steps, or to nothing yet.</summary>
    private protected RunStatus FindEnd(StaircaseTrack track, int stepsUp, int stepsDown) =>
        track.HasArrived ? FindEnd(track.Middle, stepsUp, stepsDown)
        : track.LastStep < 0 && !CouldStepBy(track.Step, -stepsUp) ? RunStatus.AtEasiest
        : track.LastStep > 0 && !CouldStepBy(track.Step, stepsDown) ? RunStatus.AtHardest
        : RunStatus.Unfinished;

    /// <summary>Whether somebody passed some of the first source's steps, and not all.</summary>
    /// <param name="steps">How many there are, from step 0 on. Those that can't be presented came as the nearest that can be.</param>
    protected RunStatus FindResult(double stepsPassed, int steps)
    {
        IEnumerable<int> Present(int step) => LinkedTo(0).Select(template => template.FindPresented(step)).Append(step);
        var last = steps - 1;
        // Beyond a limit, all steps came as the same value. The threshold lies there only if about half of them were failed, or passed at the hard end.
        return stepsPassed < Math.Min(Present(0).Max(), last) / 2.0 + 1 ? RunStatus.AtEasiest
            : stepsPassed > (Math.Max(Present(last).Min(), 0) + last) / 2.0 ? RunStatus.AtHardest
            : RunStatus.Found;
    }

    /// <summary>The mean of steps of the first source, each as it was presented.</summary>
    protected double Average(IEnumerable<int> steps) =>
        LinkedTo(0).FirstOrDefault() is { } template ? steps.Average(template.FindPresented) : steps.Average();

    /// <summary>Whether a template lacks a value for some of the steps that its source always goes through.</summary>
    /// <param name="whole">What has these steps.</param>
    protected string? FindMissingSteps(ControlledParameterTemplate template, int steps, string whole)
    {
        var reached = Enumerable.Range(0, steps).Count(template.HasStep);
        return reached == steps ? null
            : $"\"{template.GetAdaptiveTemplateTitle()}\" has a value for {reached} of the {steps} steps of {GetSourcePathDisplayName(template.ControllerParameter)}. "
                + $"Give it smaller steps or wider limits, or the {whole} fewer steps.";
    }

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
        LinkedTo(sourceParameter).All(template => template.CouldStep(template.Step, stepNumber));

    private bool CouldStepBy(int from, int steps) => LinkedTo(0).All(template => template.CouldStep(from, from + steps));

    private RunStatus? FindStatus() =>
        Verdict is not null ? Verdict
        : !IsDone() ? RunStatus.Unfinished
        // Whoever leads nothing, and only counts equal trials, has no threshold to find.
        : controlledParameters.Count > 0 ? FindResult()
        : null;

    private string DescribeEnd(bool towardsEasy)
    {
        var template = LinkedTo(0).FirstOrDefault();
        var isHighest = template is INumberParameterTemplate values && values.IsFalling == towardsEasy;
        var (end, beyond) = (template?.ControlledParameter.NameEnd(isHighest), isHighest ? "above" : "below");
        // The last value towards hard may be that of the standards, which nobody can notice.
        return towardsEasy
            ? $"Even the {end} was too hard: the threshold is there or {beyond}."
            : $"The search came to the {end}: the threshold is there or {beyond}, or nearer to it than the steps can tell.";
    }

    /// <summary>The templates that a source will lead, as the task is set.</summary>
    internal IEnumerable<ControlledParameterTemplate> FindLed(int source)
    {
        if (this.GetRoot(true) is not IControlledTask task) return [];
        var path = this.GetGroupPath(true);
        return task.Templates.Synchronize().Where(template => template.Controller == path && template.ControllerParameter == source);
    }

    /// <summary>The templates that a source leads in this run.</summary>
    protected IEnumerable<ControlledParameterTemplate> LinkedTo(int source) =>
        controlledParameters.Where(template => template.ControllerParameter == source);
}
