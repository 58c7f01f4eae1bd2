/*
 * Holds the settings and outputs of three hearing tasks played by the sound box, and starts their
 * runs. Begin, in the base class, sets up the scripts, then the chosen algorithm, and then calls
 * Initialize; it reaches the algorithm through GetAlgorithm, which the subclasses answer with
 * their Algorithm property. The yes/no and open interval tasks share a middle class whose
 * algorithm learns from right and wrong outcomes, whereas custom selection brings one that
 * collects responses. The pauses of custom selection are kept in milliseconds and handed to its
 * task interface in seconds.
 */
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Parameters;
using Quarl.Scripting;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>A hearing task whose tones come from the sound box itself. The panels are those of the assessments.</summary>
public abstract class PodStageInfo : ControlledStageInfo
{
    /// <summary>
    /// Starts as null in spite of its type, because null! only quiets the compiler, so a choice has
    /// to be assigned before a run reads it. The same holds for the other choices below.
    /// </summary>
    [AppendSelection(typeof(PodOscillatorPulsed))]
    [OverrideDefaultOrdering(10)]
    [PropertyGroupInfo("Which tone the sound box makes.")]
    public IPodOscillatorPresentationType OscillatorPresentation { get; set; } = null!;

    /// <summary>Begins a run. The settings have the values of the battery's variables by now.</summary>
    public void Begin(GlobalRuntimeContext scriptContext)
    {
        // Scripts are set up before the algorithm, which may itself be a scripted one.
        this.InitializeScripts(scriptContext);
        // The two kinds are initialized with different arguments, so the type picks the call. A
        // further kind of algorithm needs its own case here, or it would pass through
        // uninitialized.
        switch (GetAlgorithm())
        {
            // The detection tasks come here. They offer no fixed set of alternatives from which
            // chance would pick the right one, hence the rate of 0; a choice among four would need
            // 0.25.
            case IBinaryOutcomeAlgorithm algorithm:
                algorithm.Initialize(taskGuessRate: 0);
                break;
            case IResponseCollectionAlgorithm algorithm:
                algorithm.Initialize();
                break;
        }
        Initialize();
    }
}

/// <summary>A task on the sound box that looks for what is just heard.</summary>
public abstract class PodDetectionStageInfo : PodStageInfo, IDetectionTask
{
    /// <summary>
    /// The types offered have to implement IBinaryOutcomeAlgorithm to fit this property, and that
    /// is also what leads Begin to its first case.
    /// </summary>
    [AppendSelection(
        typeof(ModifiedHughsonWestlakeAlgorithm), typeof(SimpleStaircaseAlgorithm), typeof(StagedStaircaseAlgorithm),
        typeof(FixedPresentationAlgorithm), typeof(ProgressiveAlgorithm), typeof(ConstantStimulusAlgorithm), typeof(AdaptiveScanAlgorithm),
        typeof(ScriptedAlgorithm))]
    [OverrideDefaultOrdering(20)]
    public IBinaryOutcomeAlgorithm Algorithm { get; set; } = null!;

    /// <summary>
    /// Holds the number itself, while the text property after it holds the key for that output. The
    /// other outputs come in the same pairs.
    /// </summary>
    [OutputField] public int TrialCount { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Trial Count Output")]
    [FieldInfo(Explained.TrialCount)]
    public string TrialCountKey { get; set; } = "";

    [OutputField] public double AverageResponseTime { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Average Response Time Output")]
    [FieldInfo(Explained.AverageResponseTime)]
    public string AverageResponseTimeKey { get; set; } = "";

    /// <summary>
    /// Sealed, so that for each detection task the algorithm that Begin initializes stays the one
    /// in the Algorithm property.
    /// </summary>
    protected sealed override IAlgorithm GetAlgorithm() => Algorithm;
}

[PropertyChoiceTitle("Pod Yes/No Task", "PodYesNoTask")]
[PropertyChoiceInfo("Pod version of the Yes/No Task")]
[StringFieldDisplay("StageLabel", "Stage Label", "Pod Yes/No Task")]
public sealed class PodYesNoStageInfo : PodDetectionStageInfo, IYesNoTask
{
    [StringFieldDisplay("Presentation Text")]
    [FieldInfo(Explained.PresentationText)]
    public string PresentationText { get; set; } = "";

    [StringFieldDisplay("Instructions", "Response Text", "")]
    [FieldInfo(Explained.ResponseText)]
    public string ResponseText { get; set; } = "";

    [AppendSelection(typeof(FixedIntertrialInterval), typeof(RovingIntertrialInterval))]
    public IIntertrialInterval IntertrialInterval { get; set; } = null!;

    [AppendSelection(typeof(CatchTrialsOn), typeof(CatchTrialsOff))]
    public ICatchTrialScheme CatchTrialScheme { get; set; } = null!;

    [AppendSelection(typeof(TimeoutDisabled), typeof(TimeoutEnabled))]
    public ITimeoutScheme TimeoutScheme { get; set; } = null!;

    [BoolDisplay("Hide Response Buttons", true)]
    [FieldInfo(Explained.HideButtons)]
    public bool HideButtons { get; set; }
}

[PropertyChoiceTitle("Pod Open Interval Task", "PodOpenIntervalTask")]
[PropertyChoiceInfo("Pod version of the Open Interval Task")]
[StringFieldDisplay("StageLabel", "Stage Label", "Pod Open Interval Task")]
public sealed class PodOpenIntervalStageInfo : PodDetectionStageInfo, IOpenIntervalTask
{
    [StringFieldDisplay("Instructions", "Push the button when you hear the tones, even if they are very quiet.")]
    [FieldInfo(Explained.OpenInstructions)]
    public string InstructionsText { get; set; } = "";

    [AppendSelection(typeof(RovingPreStimulusInterval))]
    public IPreStimulusInterval PreStimulusInterval { get; set; } = null!;

    /// <summary>
    /// The setting is in milliseconds, so the lower limit is multiplied by 1000 to have the same
    /// unit.
    /// </summary>
    [RunsWith(atLeast: 1000 * Doable.Reaction)]
    [DoubleFieldDisplay("Response Time Interval", 3000, 0, 100000, "ms")]
    [FieldInfo(Explained.ResponseTimeInterval)]
    public double ResponseTimeInterval { get; set; }

    [DoubleFieldDisplay("Feedback Duration", 750, 0, 10000, "ms")]
    [FieldInfo(Explained.OpenFeedback)]
    public double FeedbackDuration { get; set; }

    [AppendSelection(typeof(FalseAlarmWarningOn), typeof(FalseAlarmWarningOff))]
    public IFalseAlarmWarning FalseAlarmWarning { get; set; } = null!;

    [OutputField] public int FalseAlarmCount { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("False Alarm Count Output")]
    [FieldInfo(Explained.FalseAlarmCount)]
    public string FalseAlarmCountKey { get; set; } = "";
}

[PropertyChoiceTitle("Pod Custom Selection Task", "PodCustomSelectionTask")]
[PropertyChoiceInfo("Pod version of the Custom Selection Task")]
[StringFieldDisplay("StageLabel", "Stage Label", "Pod Custom Selection Task")]
public sealed class PodCustomSelectionStageInfo : PodStageInfo, ICustomSelectionTask
{
    [StringFieldDisplay("Instructions", "Instructions", "")]
    [FieldInfo(Explained.SelectionInstructions)]
    public string InstructionsText { get; set; } = "";

    [StringFieldDisplay("Button1Text", "Button 1 Text", "")]
    [FieldInfo(Explained.Answer)]
    public string Button1Text { get; set; } = "";

    [StringFieldDisplay("Button2Text", "Button 2 Text", "")]
    [FieldInfo(Explained.Answer)]
    public string Button2Text { get; set; } = "";

    [StringFieldDisplay("Button3Text", "Button 3 Text", "")]
    [FieldInfo(Explained.Answer)]
    public string Button3Text { get; set; } = "";

    [StringFieldDisplay("Button4Text", "Button 4 Text", "")]
    [FieldInfo(Explained.Answer)]
    public string Button4Text { get; set; } = "";

    [DoubleFieldDisplay("InterTrial Duration", 500, 0, 100000, "ms")]
    [FieldInfo(Explained.TrialPause)]
    public double InterTrialDuration { get; set; }

    [DoubleFieldDisplay("InterStimulus Delay", 250, 0, 100000, "ms")]
    [FieldInfo(Explained.RepetitionPause)]
    public double InterStimulusDelay { get; set; }

    /// <summary>
    /// Has a private setter, unlike the outputs of the detection tasks, so other classes change it
    /// through SetOutputStepValue.
    /// </summary>
    [OutputField] public double AverageResponse { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Average Response")]
    [FieldInfo(Explained.AverageResponse)]
    public string AverageResponseKey { get; set; } = "";

    [AppendSelection(typeof(FixedCollectionAlgorithm), typeof(ExpandingCollectionAlgorithm), typeof(ScriptedCollectionAlgorithm))]
    [OverrideDefaultOrdering(20)]
    public IResponseCollectionAlgorithm Algorithm { get; set; } = null!;

    /// <summary>
    /// Explicit, because the class has a property of the same name in milliseconds. The default
    /// reads as 500 through the class and as 0.5 through the interface.
    /// </summary>
    double IResponseCollectionTask.InterTrialDuration => InterTrialDuration / 1000;

    double IResponseCollectionTask.InterStimulusDuration => InterStimulusDelay / 1000;

    /// <summary>
    /// Makes a new list at each read, so it has the texts of that moment. A text left empty keeps
    /// its place: index 2 is Button3Text, whatever the others hold.
    /// </summary>
    public IReadOnlyList<string> ButtonTexts => [Button1Text, Button2Text, Button3Text, Button4Text];

    /// <summary>
    /// The base class is asked only if the button texts have no fault, so one fault at most is
    /// reported at a time.
    /// </summary>
    public override SettingsFault? FindFault() => ICustomSelectionTask.FindFault(ButtonTexts) ?? base.FindFault();

    /// <summary>
    /// Replaces the former value. No average is worked out here, so the caller has to pass the
    /// finished one.
    /// </summary>
    public void SetOutputStepValue(double value) => AverageResponse = value;

    /// <summary>
    /// Needed beside the protected override, which is neither public nor of this return type and so
    /// cannot fulfil the interface. Both return the same object.
    /// </summary>
    IResponseCollectionAlgorithm IResponseCollectionTask.GetAlgorithm() => Algorithm;

    protected override IAlgorithm GetAlgorithm() => Algorithm;
}
