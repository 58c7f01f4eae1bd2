/*
 * Holds the settings and results that tasks for just-heard sounds have in common. A panel that
 * knows only `IDetectionTask` reads the algorithm there and writes the two results back. Through
 * `ITaskConfiguration` the same algorithm is reached as a plain `IAlgorithm`.
 */
using Brisel.Stimuli;
using Quarl.Parameters;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>What panels ask of every task that looks for what is just heard, and tell it at the end.</summary>
public interface IDetectionTask
{
    IBinaryOutcomeAlgorithm Algorithm { get; }

    int TrialCount { set; }

    double AverageResponseTime { set; }
}

/// <summary>A task that looks for what is just heard.</summary>
public abstract class DetectionTask(string logName) : StimulusPropertyGroup, ITaskConfiguration, IDetectionTask
{
    public abstract bool HasStandards { get; }

    /// <summary>
    /// Not virtual, so derived tasks can't override it.
    /// </summary>
    public double GuessRate => 0;

    /// <summary>
    /// Null until something assigns it, in spite of its type; `GetAlgorithm` would then return
    /// null, too.
    /// </summary>
    [AppendSelection(
        typeof(ModifiedHughsonWestlakeAlgorithm), typeof(SimpleStaircaseAlgorithm), typeof(StagedStaircaseAlgorithm),
        typeof(FixedPresentationAlgorithm), typeof(ProgressiveAlgorithm), typeof(ConstantStimulusAlgorithm), typeof(AdaptiveScanAlgorithm),
        typeof(ScriptedAlgorithm))]
    [OverrideDefaultOrdering(1)]
    public IBinaryOutcomeAlgorithm Algorithm { get; set; } = null!;

    [OutputField] public int TrialCount { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Trial Count Output")]
    [FieldInfo(Explained.TrialCount)]
    public string TrialCountKey { get; set; } = "";

    /// <summary>
    /// In ms. -1 means no answers, so leave it out before averaging over runs.
    /// </summary>
    [OutputField] public double AverageResponseTime { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Average Response Time Output")]
    [FieldInfo(Explained.AverageResponseTime)]
    public string AverageResponseTimeKey { get; set; } = "";

    public string LogName => logName;

    IAlgorithm ITaskConfiguration.GetAlgorithm() => Algorithm;
}
