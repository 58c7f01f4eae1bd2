using Brisel.Stimuli;
using Quarl.Parameters;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>What the yes-no engine asks of its task. Durations are in seconds.</summary>
public interface IYesNoTask
{
    /// <summary>Read once for each pause.</summary>
    double InterTrialInterval { get; }

    string PresentationText { get; }

    string ResponseText { get; }

    /// <summary>Shows the buttons only while they can be pressed.</summary>
    bool HideButtons { get; }

    bool HasTimeout();

    double Timeout { get; }

    string TimeoutText { get; }

    double TimeoutTextDuration { get; }

    bool HasCatchTrials();

    string ErrorText { get; }

    double ErrorTextDuration { get; }

    /// <summary>How many trials come before the next catch trial, or -1 when there are none.</summary>
    int GetNextCatchTrial();

    /// <summary>How many false alarms pass without a word.</summary>
    int GetFalseAlarmsForgiven();

    void NotifyStats(int trialCount, double averageResponseTime, int timeoutCount, int catchTrialCount, int falseAlarmCount);

    IBinaryOutcomeAlgorithm GetAlgorithm();
}

/// <summary>One sound for each trial: was it heard?</summary>
[PropertyChoiceTitle("Yes/No Task", "YesNoTask")]
[PropertyChoiceInfo("One sound for each trial: did you hear it?")]
public sealed class YesNoTask() : DetectionTask("YesNo"), IYesNoTask
{
    [StringFieldDisplay("Presentation Text")]
    public string PresentationText { get; set; } = "";

    [StringFieldDisplay("Instructions", "Response Text", "")]
    public string ResponseText { get; set; } = "";

    [AppendSelection(typeof(FixedIntertrialInterval), typeof(RovingIntertrialInterval))]
    public IIntertrialInterval IntertrialInterval { get; set; } = null!;

    [AppendSelection(typeof(CatchTrialsOn), typeof(CatchTrialsOff))]
    public ICatchTrialScheme CatchTrialScheme { get; set; } = null!;

    [AppendSelection(typeof(TimeoutDisabled), typeof(TimeoutEnabled))]
    public ITimeoutScheme TimeoutScheme { get; set; } = null!;

    [BoolDisplay("Hide Response Buttons", true)]
    public bool HideButtons { get; set; }

    /// <summary>What there is to hear in catch trials.</summary>
    public override bool HasStandards => true;

    public double InterTrialInterval => IntertrialInterval.GetDuration();

    public double Timeout => TimeoutScheme.Timeout;

    public string TimeoutText => TimeoutScheme.TimeoutText;

    public double TimeoutTextDuration => TimeoutScheme.TimeoutTextDuration;

    public string ErrorText => CatchTrialScheme.ErrorText;

    public double ErrorTextDuration => CatchTrialScheme.ErrorTextDuration;

    public bool HasTimeout() => TimeoutScheme.IsEnabled();

    public bool HasCatchTrials() => CatchTrialScheme.HasCatchTrials();

    public int GetNextCatchTrial() => CatchTrialScheme.GetNextCatchTrial();

    public int GetFalseAlarmsForgiven() => CatchTrialScheme.GetFalseAlarmsForgiven();

    public void NotifyStats(int trialCount, double averageResponseTime, int timeoutCount, int catchTrialCount, int falseAlarmCount)
    {
        (TrialCount, AverageResponseTime) = (trialCount, averageResponseTime);
        TimeoutScheme.NotifyTimeoutStats(timeoutCount);
        CatchTrialScheme.NotifyCatchTrialStats(catchTrialCount, falseAlarmCount);
    }
}
