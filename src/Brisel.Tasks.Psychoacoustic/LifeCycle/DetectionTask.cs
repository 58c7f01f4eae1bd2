using Brisel.Stimuli;
using Quarl.Parameters;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>A task that looks for what is just heard.</summary>
public abstract class DetectionTask(string logName) : StimulusPropertyGroup, ITaskConfiguration
{
    public abstract bool HasStandards { get; }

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

    public string LogName => logName;

    public IBinaryOutcomeAlgorithm GetAlgorithm() => Algorithm;

    IAlgorithm ITaskConfiguration.GetAlgorithm() => Algorithm;
}
