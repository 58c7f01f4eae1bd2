/*
 * Holds the settings that speech tasks share: the procedure that picks the difficulty, and a check
 * that the assessment has a stimulus the task can ask about. A concrete task passes its log name
 * and stimulus type to the constructor and supplies the guess rate. PacedSpeechTask adds the
 * interval between trials.
 */
using Brisel.Stimuli;
using Brisel.Tasks.Psychoacoustic;
using Quarl.Parameters;

namespace Brisel.Tasks.Speech;

/// <summary>What all assessments have to set in which speech is heard.</summary>
/// <param name="stimulus">What the task knows how to ask about.</param>
public abstract class SpeechTask(string logName, Type stimulus) : StimulusPropertyGroup, ITaskConfiguration, IVerifiedGroup
{
    [AppendSelection(
        typeof(SimpleStaircaseAlgorithm), typeof(StagedStaircaseAlgorithm), typeof(FixedPresentationAlgorithm),
        typeof(ProgressiveAlgorithm), typeof(ConstantStimulusAlgorithm), typeof(AdaptiveScanAlgorithm), typeof(ScriptedAlgorithm))]
    [OverrideDefaultOrdering(3)]
    public IBinaryOutcomeAlgorithm Algorithm { get; set; } = null!;

    public bool HasStandards => false;

    public abstract double GuessRate { get; }

    public string LogName => logName;

    public IBinaryOutcomeAlgorithm GetAlgorithm() => Algorithm;

    /// <summary>
    /// A derived stimulus type counts as well, and an empty collection is a fault. Outside an
    /// assessment there is nothing to check, so the result is null.
    /// </summary>
    public SettingsFault? FindFault() => GetParent() is AssessmentInfo assessment && !assessment.StimulusCollection.Stimuli.Exists(stimulus.IsInstanceOfType)
        ? $"This task has nothing to ask about without a stimulus of the kind \"{stimulus.GetSelectionTitle()}\"."
        : null;

    /// <summary>
    /// Needed because the public method returns a narrower type, which C# doesn't accept as an
    /// implementation of this one.
    /// </summary>
    IAlgorithm ITaskConfiguration.GetAlgorithm() => Algorithm;
}

/// <summary>A task whose trials follow each other by themselves.</summary>
/// <inheritdoc/>
public abstract class PacedSpeechTask(string logName, Type stimulus) : SpeechTask(logName, stimulus), ISpeechTask
{
    [AppendSelection(typeof(FixedIntertrialInterval), typeof(RovingIntertrialInterval))]
    [OverrideDefaultOrdering(1)]
    public IIntertrialInterval IntertrialInterval { get; set; } = null!;

    /// <summary>
    /// Asks the chosen interval anew at each read, so two reads need not agree.
    /// </summary>
    public double InterTrialInterval => IntertrialInterval.GetDuration();

    bool ISpeechTask.Interruptible => IsInterruptible;

    protected virtual bool IsInterruptible => false;
}
