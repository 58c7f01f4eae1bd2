/*
 * Holds what detection tasks have in common: the algorithm that chooses the presentations, the
 * outputs for trial count and response time, and a task type fixed by the derived class. Derived
 * classes say whether there are standards and fill in the outputs, whose setters are closed to
 * other code.
 */
using Quarl.Parameters;
using Quarl.Utility;

namespace Brisel.Stimuli;

/// <summary>A task that looks for what is just heard.</summary>
public abstract class DetectionTask(TaskType type) : StimulusPropertyGroup, ITaskConfiguration
{
    public abstract bool HasStandards { get; }

    /// <summary>
    /// Zero means that no share of the right answers is put down to guessing.
    /// </summary>
    public double GuessRate => 0;

    [AppendSelection(
        typeof(ModifiedHughsonWestlakeAlgorithm), typeof(SimpleStaircaseAlgorithm), typeof(StagedStaircaseAlgorithm),
        typeof(FixedPresentationAlgorithm), typeof(ProgressiveAlgorithm), typeof(ConstantStimulusAlgorithm), typeof(AdaptiveScanAlgorithm),
        typeof(ScriptedAlgorithm))]
    [OverrideDefaultOrdering(1)]
    public IBinaryOutcomeAlgorithm Algorithm { get; set; } = null!;

    [OutputField] public int TrialCount { get; protected set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Trial Count Output")] public string TrialCountKey { get; set; } = "";

    [OutputField] public double AverageResponseTime { get; protected set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Average Response Time Output")] public string AverageResponseTimeKey { get; set; } = "";

    public TaskType GetTaskType() => type;

    public IBinaryOutcomeAlgorithm GetAlgorithm() => Algorithm;

    /// <summary>
    /// The interface asks for the wider IAlgorithm, so it is implemented explicitly; callers that
    /// hold the class itself get the binary-outcome type without a cast. Both return the same
    /// object.
    /// </summary>
    IAlgorithm ITaskConfiguration.GetAlgorithm() => Algorithm;
}
