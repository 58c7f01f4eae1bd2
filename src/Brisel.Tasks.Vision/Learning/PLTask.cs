using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>The mark on which the eyes are to rest.</summary>
public enum FixationType { None, Cross, Bullseye, Point, Target }

/// <summary>What is on the buttons: a picture of the stimulus, a line or an arrow, or words.</summary>
public enum ResponseType { Gabor, Line, Text }

/// <summary>What tells the participant whether the answer was right.</summary>
public enum VisualFeedbackType { None, Stimulus, Color, Emoticon }

/// <summary>What can be heard after an answer. Counting notes climb with the right ones.</summary>
public enum AuditoryFeedbackType { None, Counting, TwoTone }

[PropertyGroupTitle("Task Configuration")]
[PropertyGroupInfo("What participants look for, and how their answers lead on.")]
public interface IPLTaskConfiguration : IQualifiedGroup
{
    /// <summary>What kind of task it is, for logs.</summary>
    string PresentationName { get; }

    /// <summary>How often somebody who sees nothing is right.</summary>
    double GuessRate { get; }

    IBinaryOutcomeAlgorithm Algorithm { get; }

    /// <inheritdoc cref="PLTask"/>
    PLTrials CreateTrials(PLScreen screen);
}

/// <summary>
/// What all learning tasks can be set to. The order values put what a task adds where people look for it: first what is on the screen,
/// then the times as they follow each other, then the stimulus, and last the procedure.
/// </summary>
public abstract class PLTask : StimulusPropertyGroup, IPLTaskConfiguration
{
    protected const int Looks = -60, Answering = -50, Places = -40, TimesBefore = -30, TimesDuring = -20, TimesAfter = -10;

    public abstract string PresentationName { get; }

    public virtual double GuessRate => 0.5;

    /// <summary>Whether there are answers above and below the stimulus, too.</summary>
    public virtual bool HasAnswersAllAround => false;

    /// <summary>What the window can show as it is now.</summary>
    public DisplayLimits Limits => new(this, Engine.Current.Screen);

    /// <summary>What it will be able to show in a battery, for whoever sets the task.</summary>
    public DisplayLimits PlannedLimits =>
        new(this, BatteryManager.PlaysInFullScreen ? Engine.Current.Screen.GetFullScreen() : Engine.Current.Screen);

    [OverrideDefaultOrdering(Looks)]
    [EnumDropdownDisplay("Fixation Type", FixationType.Cross, nameof(FixationTypeChoices))]
    [FieldInfo("What people look at while they wait for the stimulus.")]
    public FixationType FixationType { get; set; }

    /// <summary>What is on the buttons.</summary>
    public abstract ResponseType Buttons { get; }

    public abstract VisualFeedbackType VisualFeedbackType { get; set; }

    [OverrideDefaultOrdering(Answering)]
    [EnumDropdownDisplay("Auditory Feedback", AuditoryFeedbackType.Counting, nameof(AuditoryFeedbackTypeChoices))]
    [FieldInfo("What is heard after an answer. Counting: notes that climb with right answers.")]
    public AuditoryFeedbackType AuditoryFeedbackType { get; set; }

    [OverrideDefaultOrdering(Answering)]
    [BoolDisplay("Always Show Response Buttons", false)]
    [FieldInfo("On: the buttons are always there. Off: only while they can be pressed.")]
    public bool AlwaysShowResponseButtons { get; set; }

    [OverrideDefaultOrdering(TimesBefore)]
    [AppendSelection(typeof(FixedFixationDuration), typeof(RovingFixationDuration), typeof(ControlledFixationDuration))]
    public virtual IFixationDuration FixationDuration { get; set; } = null!;

    [OverrideDefaultOrdering(TimesDuring)]
    [AppendSelection(typeof(FixedPresentationDuration), typeof(RovingPresentationDuration), typeof(ControlledPresentationDuration))]
    public IPresentationDuration PresentationDuration { get; set; } = null!;

    [OverrideDefaultOrdering(TimesDuring)]
    [PropertyGroupTitle("Post-Presentation Blank")]
    [PropertyGroupInfo("The empty time after the stimulus.")]
    [AppendSelection(typeof(FixedBlankDuration), typeof(DisabledBlankDuration), typeof(RovingBlankDuration), typeof(ControlledBlankDuration))]
    public IBlankDuration PostPresentationBlankDuration { get; set; } = null!;

    [OverrideDefaultOrdering(TimesAfter)]
    [AppendSelection(typeof(FixedResponseWindowDuration), typeof(RovingResponseWindowDuration), typeof(ControlledResponseWindowDuration))]
    public IResponseWindowDuration ResponseWindowDuration { get; set; } = null!;

    [OverrideDefaultOrdering(TimesAfter)]
    [PropertyGroupTitle("Post-Response Blank")]
    [PropertyGroupInfo("The empty time after the answer.")]
    [AppendSelection(typeof(FixedBlankDuration), typeof(DisabledBlankDuration), typeof(RovingBlankDuration), typeof(ControlledBlankDuration))]
    public IBlankDuration PostResponseBlankDuration { get; set; } = null!;

    [OverrideDefaultOrdering(TimesAfter)]
    [AppendSelection(typeof(FixedFeedbackDuration), typeof(DisabledFeedbackDuration), typeof(RovingFeedbackDuration))]
    public IFeedbackDuration FeedbackDuration { get; set; } = null!;

    [OverrideDefaultOrdering(TimesAfter)]
    [AppendSelection(typeof(FixedIntertrialInterval), typeof(RovingIntertrialInterval))]
    public IIntertrialInterval IntertrialInterval { get; set; } = null!;

    [OverrideDefaultOrdering(1000)]
    [AppendSelection(
        typeof(FixedPresentationAlgorithm), typeof(SimpleStaircaseAlgorithm), typeof(StagedStaircaseAlgorithm), typeof(ProgressiveAlgorithm),
        typeof(ConstantStimulusAlgorithm), typeof(AdaptiveScanAlgorithm), typeof(ScriptedAlgorithm), typeof(BlockwiseStaircaseAlgorithm),
        typeof(MultiParamScriptedAlgorithm))]
    public IBinaryOutcomeAlgorithm Algorithm { get; set; } = null!;

    public abstract PLTrials CreateTrials(PLScreen screen);

    public string? FindReservation() => string.Join('\n', FindReservations()) is { Length: > 0 } text ? text : null;

    public static List<ValueNamePair> FixationTypeChoices() => Names<FixationType>();

    public static List<ValueNamePair> ResponseTypeChoices() => Names<ResponseType>();

    public static List<ValueNamePair> VisualFeedbackTypeChoices() => Names<VisualFeedbackType>();

    public static List<ValueNamePair> AuditoryFeedbackTypeChoices() => Names<AuditoryFeedbackType>();

    /// <summary>What will be different from what is set, beyond what single settings say about themselves.</summary>
    protected virtual IEnumerable<string> FindReservations()
    {
        if (VisualCalibration.IsCalibrated) yield break;
        if (VisualCalibration.MeasuredDisplay is { } measured)
        {
            yield return $"Sizes in degrees may be wrong: this window isn't on the display that was calibrated ({measured}). Move it there, or "
                + "calibrate this one under Settings, Display calibration.";
            yield break;
        }
        var (distance, dpi) = VisualCalibration.InForce;
        yield return $"Sizes in degrees are guesses on this device: Brisel takes {distance:0.#} cm to the display and {dpi:0.#} pixels per inch for "
            + "granted. Enter what you measure under Settings, Display calibration.";
    }

    protected static List<ValueNamePair> Names<T>() where T : struct, Enum =>
        [.. Enum.GetValues<T>().Select(value => new ValueNamePair(value, $"{value}"))];
}
