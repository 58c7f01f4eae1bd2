/*
 * Decides whether and when a yes/no trial comes without its sound, and what is said to people who
 * answer yes to it. ICatchTrialScheme is carried out once with catch trials and once without, and
 * YesNoTask lets one of the two be chosen. YesNoPanel calls GetNextCatchTrial before the first
 * trial and again after each catch trial, and counts down in between. It keeps the counts itself
 * and hands them over through NotifyCatchTrialStats when the trials are over.
 */
using Quarl.Parameters;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>Trials without a sound, which tell whether somebody says yes to everything.</summary>
[PropertyGroupTitle("Catch Trials")]
[PropertyGroupInfo("Trials without a sound. They tell whether somebody says yes to everything.")]
public interface ICatchTrialScheme : IPropertyGroup
{
    string ErrorText { get; }

    /// <summary>Seconds.</summary>
    double ErrorTextDuration { get; }

    /// <summary>
    /// When this is true, the panel prepares two sounds for a trial instead of one, and plays the
    /// second in a catch trial. The answer has to stay the same during a run.
    /// </summary>
    bool HasCatchTrials();

    /// <summary>How many trials come before the next catch trial, or -1 when there are none.</summary>
    int GetNextCatchTrial();

    /// <summary>How many false alarms pass without a word.</summary>
    int GetFalseAlarmsForgiven();

    void NotifyCatchTrialStats(int catchTrialCount, int falseAlarmCount);
}

[PropertyChoiceTitle("On")]
[PropertyChoiceInfo(
    "Now and then a trial has no sound. Add a \"Padder\" on the page \"Transforms\", with \"To Duration\", or the question comes sooner and "
    + "gives it away.")]
[RovingIntDisplay("Stride", 6, radius: 2, lower: 4, upper: 8, minimum: 1, maximum: 10000, "trials")]
public sealed class CatchTrialsOn : RandomizingStimulusPropertyGroup, ICatchTrialScheme
{
    /// <summary>
    /// Has to be a const, because it is an argument of the attribute on ErrorText.
    /// </summary>
    internal const string DefaultErrorText =
        "Oops! You responded when no sound was being played.\n"
        + "Try to be very careful and make sure you can hear the sound before you respond.";

    [MultiLineStringFieldDisplay("Error Text", DefaultErrorText)]
    [FieldInfo(Explained.WarningText)]
    public string ErrorText { get; set; } = "";

    [DoubleFieldDisplay("Error Text Duration", 6, 0, 10000, "s")]
    [FieldInfo(Explained.MessageTime)]
    public double ErrorTextDuration { get; set; }

    /// <summary>
    /// A drawn value of 6 gives six trials with a sound and then the catch trial. A value of 0
    /// makes the very next trial a catch trial, so two can follow each other.
    /// </summary>
    [PropertyGroupTitle("Catch Trial Stride Behavior")]
    [PropertyGroupInfo("How many trials lie between two catch trials.")]
    [AppendSelection(typeof(RadialIntRove), typeof(RangeIntRove))]
    public IRovingIntBehavior RovingBehavior { get; set; } = null!;

    /// <summary>
    /// The count has to exceed this number before anything is said. With 3, the fourth false alarm
    /// is the first to bring the error text, and each later one brings it too.
    /// </summary>
    [IntFieldDisplay("False Alarms Forgiven", 3, 0, 10000)]
    [FieldInfo(Explained.FalseAlarmsForgiven)]
    public int FalseAlarmsForgiven { get; set; }
    [DisplayInputFieldKey] public string FalseAlarmsForgivenKey { get; set; } = "";

    /// <summary>
    /// Stays 0 while the trials run, as the panel reports its counts only after the last one.
    /// </summary>
    [OutputField] public int FalseAlarmCount { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("False Alarm Count Output")]
    [FieldInfo("How often people said yes when there was no sound.")]
    public string FalseAlarmCountKey { get; set; } = "";

    [OutputField] public int CatchTrialCount { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Catch Trial Count Output")]
    [FieldInfo("How many trials had no sound.")]
    public string CatchTrialCountKey { get; set; } = "";

    public bool HasCatchTrials() => true;

    // A wide rove reaches below 0. That means at once, and not never again.
    public int GetNextCatchTrial() => Math.Max(0, RovingBehavior.GetRandomValue(Randomizer));

    public int GetFalseAlarmsForgiven() => FalseAlarmsForgiven;

    public void NotifyCatchTrialStats(int catchTrialCount, int falseAlarmCount) =>
        (CatchTrialCount, FalseAlarmCount) = (catchTrialCount, falseAlarmCount);
}

[PropertyChoiceTitle("Off")]
[PropertyChoiceInfo("Every trial has a sound.")]
public sealed class CatchTrialsOff : StimulusPropertyGroup, ICatchTrialScheme
{
    public string ErrorText => "";

    public double ErrorTextDuration => 0;

    public bool HasCatchTrials() => false;

    /// <summary>
    /// The panel counts down from here, so -1 moves away from the 0 that marks a catch trial.
    /// </summary>
    public int GetNextCatchTrial() => -1;

    public int GetFalseAlarmsForgiven() => -1;

    public void NotifyCatchTrialStats(int catchTrialCount, int falseAlarmCount)
    {
    }
}
