/*
 * Describes the yes/no task: its texts, the pause between trials, and the schemes for catch trials
 * and timeouts. YesNoPanel sees it only through IYesNoTask, which adds to IDetectionTask what the
 * trials need. YesNoTask holds the chosen settings, and the panel reads them anew as the trials go
 * on.
 */
using Brisel.Stimuli;
using Quarl.Parameters;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>What the yes-no panel asks of its task.</summary>
public interface IYesNoTask : IDetectionTask
{
    /// <summary>
    /// Set as the instruction line by the callback that the panel hands to PlaySound; ResponseText
    /// takes its place afterwards.
    /// </summary>
    string PresentationText { get; }

    string ResponseText { get; }

    /// <summary>Shows the buttons only while they can be pressed.</summary>
    bool HideButtons { get; }

    IIntertrialInterval IntertrialInterval { get; }

    ICatchTrialScheme CatchTrialScheme { get; }

    ITimeoutScheme TimeoutScheme { get; }
}

/// <summary>One sound for each trial: was it heard?</summary>
[PropertyChoiceTitle("Yes/No Task", "YesNoTask")]
[PropertyChoiceInfo("One sound for each trial: did you hear it?")]
public sealed class YesNoTask() : DetectionTask("YesNo"), ITaskConfiguration, IYesNoTask
{
    [StringFieldDisplay("Presentation Text")]
    [FieldInfo(Explained.PresentationText)]
    public string PresentationText { get; set; } = "";

    [StringFieldDisplay("Instructions", "Response Text", "")]
    [FieldInfo(Explained.ResponseText)]
    public string ResponseText { get; set; } = "";

    [AppendSelection(typeof(FixedIntertrialInterval), typeof(RovingIntertrialInterval))]
    public IIntertrialInterval IntertrialInterval { get; set; } = null!;

    /// <summary>
    /// The panel uses the chosen scheme without a check for null, so one has to be set before the
    /// trials begin. The same holds for the pause and the timeout.
    /// </summary>
    [AppendSelection(typeof(CatchTrialsOn), typeof(CatchTrialsOff))]
    public ICatchTrialScheme CatchTrialScheme { get; set; } = null!;

    [AppendSelection(typeof(TimeoutDisabled), typeof(TimeoutEnabled))]
    public ITimeoutScheme TimeoutScheme { get; set; } = null!;

    [BoolDisplay("Hide Response Buttons", true)]
    [FieldInfo(Explained.HideButtons)]
    public bool HideButtons { get; set; }

    /// <summary>What there is to hear in catch trials.</summary>
    public override bool HasStandards => true;

    /// <summary>
    /// Null means that equal sounds do no harm. That is so without catch trials, as the second
    /// sound is then never played.
    /// </summary>
    public string? HarmOfEqualSounds => CatchTrialScheme.HasCatchTrials()
        ? "Catch trials play the same sound as the others, so honest answers count as false alarms."
        : null;
}
