using Brisel.Stimuli;
using Brisel.Tasks.Psychoacoustic;
using Quarl.Parameters;

namespace Brisel.Tasks.Speech;

/// <summary>What all assessments have to set in which speech is heard.</summary>
public abstract class SpeechTask(string logName) : StimulusPropertyGroup, ITaskConfiguration, ISpeechTask
{
    [AppendSelection(typeof(FixedIntertrialInterval), typeof(RovingIntertrialInterval))]
    [OverrideDefaultOrdering(1)]
    public IIntertrialInterval IntertrialInterval { get; set; } = null!;

    [AppendSelection(
        typeof(SimpleStaircaseAlgorithm), typeof(StagedStaircaseAlgorithm), typeof(FixedPresentationAlgorithm),
        typeof(ProgressiveAlgorithm), typeof(ConstantStimulusAlgorithm), typeof(AdaptiveScanAlgorithm), typeof(ScriptedAlgorithm))]
    [OverrideDefaultOrdering(3)]
    public IBinaryOutcomeAlgorithm Algorithm { get; set; } = null!;

    public bool HasStandards => false;

    public abstract double GuessRate { get; }

    public string LogName => logName;

    public double InterTrialInterval => IntertrialInterval.GetDuration();

    bool ISpeechTask.Interruptible => IsInterruptible;

    protected virtual bool IsInterruptible => false;

    public IBinaryOutcomeAlgorithm GetAlgorithm() => Algorithm;

    IAlgorithm ITaskConfiguration.GetAlgorithm() => Algorithm;
}
