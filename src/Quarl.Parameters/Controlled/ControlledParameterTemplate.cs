using System.Text.Json.Nodes;

namespace Quarl.Parameters;

/// <summary>
/// How one controlled parameter is driven: which procedure leads it, which value each step has and where its threshold goes.
/// Templates live beside the stimulus, in a list of the task.
/// </summary>
[ExtractPropertyGroupTitle]
[ControlledExtraction("BaseValue", "BaseValue")]
[ControlledExtraction("StepsToMajorFactor", "StepsToMajorFactor")]
[ControlledExtraction("BaseStepSize", "BaseStepSize")]
[ControlledExtraction("Min", "Min")]
[ControlledExtraction("Max", "Max")]
[ControlledExtraction("BaseMajorFactor", "BaseMajorFactor")]
[ControlledExtraction("ConvergenceValue", "ConvergenceValue")]
public abstract class ControlledParameterTemplate(IControlled controlledParameter) : StimulusPropertyGroup
{
    /// <summary>Nobody begins farther away from what can be presented.</summary>
    private const int LongestWayBack = 10_000;

    public IControlled ControlledParameter { get; } = controlledParameter;

    /// <summary>Path, from the top of the task, of the procedure that leads the parameter; empty when none does.</summary>
    public string? Controller { get; set; }

    /// <summary>Which of the procedure's sources leads the parameter.</summary>
    public int ControllerParameter { get; set; }

    /// <summary>Whether the result is one. Where a run ended without any, it is only where the parameter began.</summary>
    public bool IsMeasured { get; set; } = true;

    public abstract void Initialize();

    /// <summary>
    /// Prepares for questions while no run has begun. Not where only the run will tell, because a script or variables make the steps, nor
    /// where there is something wrong with them.
    /// </summary>
    public virtual bool TryInitialize() => false;

    /// <summary>Whether the template has a value for the step.</summary>
    public abstract bool HasStep(int stepNumber);

    /// <summary>Whether that value can be presented, too.</summary>
    public bool CouldStepTo(int stepNumber) => HasStep(stepNumber) && ControlledParameter.CouldStepTo(stepNumber, this);

    /// <summary>Turns the procedure's threshold, mostly between two steps, into a result.</summary>
    public abstract void FinalizeParameters(double thresholdStepValue);

    /// <summary>The step on which the parameter stands.</summary>
    public int Step { get; private set; }

    public StepStatus StepTo(int stepNumber) => ControlledParameter.StepTo(Step = stepNumber, this);

    /// <summary>The step that is presented in the place of another: the nearest that can be.</summary>
    public int FindPresented(int stepNumber) => stepNumber + Enumerable.Range(0, LongestWayBack)
        .SelectMany(distance => new[] { distance, -distance })
        .FirstOrDefault(distance => CouldStepTo(stepNumber + distance));

    /// <summary>
    /// Whether a procedure can go from one step to another. A run may begin where nothing can be presented as it is: with a start taken from an
    /// earlier result, say, or with softer headphones. From there, the steps towards the first that can be presented are open.
    /// </summary>
    public bool CouldStep(int from, int to) =>
        CouldStepTo(to) || FindPresented(from) is var first && (from < to && to < first || first < to && to < from);

    public double GetThresholdValue(double thresholdStepValue) => ControlledParameter.GetPartialStepValue(thresholdStepValue, this);

    public override JsonObject Serialize()
    {
        var data = base.Serialize();
        data.Add("Path", ControlledParameter.GetGroupPath(true));
        data.Add("Controller", Controller);
        data.Add("ControllerParameter", ControllerParameter);
        return data;
    }

    /// <summary>Reads a stored template of this parameter.</summary>
    public void DeserializeTemplate(JsonObject data)
    {
        Controller = data["Controller"] is JsonValue path && path.TryGetValue(out string? text) ? text : null;
        ControllerParameter = int.TryParse(data["ControllerParameter"]?.ToString(), out var index) ? index : 0;
        this.Internal_RawDeserialize(data, "Path", "Controller", "ControllerParameter");
    }
}
