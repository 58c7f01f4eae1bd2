/*
 * Holds the settings of the open-interval task and draws the wait before a sound. The panel reads
 * them through IOpenIntervalTask and sets FalseAlarmCount once its trials are over. Two settings
 * are groups of their own: the wait, whose GetDuration is called for a trial unless the one before
 * was a miss, and the false alarm warning, which is on or off. The bounds, the window and the
 * feedback are set in milliseconds, but GetDuration and ErrorTextDuration are in seconds.
 */
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>What the open-interval panel asks of its task, and tells it at the end. Durations are in milliseconds.</summary>
public interface IOpenIntervalTask : IDetectionTask
{
    string InstructionsText { get; }

    IPreStimulusInterval PreStimulusInterval { get; }

    /// <summary>
    /// The window starts at the sound's onset. A press at exactly this time is still a hit, and
    /// automatic answers come after a third of it.
    /// </summary>
    double ResponseTimeInterval { get; }

    /// <summary>
    /// The panel divides this by 1000 for the lamp: 750 ms light it for 0.75 s.
    /// </summary>
    double FeedbackDuration { get; }

    IFalseAlarmWarning FalseAlarmWarning { get; }

    /// <summary>
    /// Can only be set here, since the panel keeps its own count and hands it over at the end.
    /// </summary>
    int FalseAlarmCount { set; }
}

/// <summary>Sounds come after waits of any length, and a press tells that one was heard.</summary>
[PropertyChoiceTitle("Open Interval Task", "OpenIntervalTask")]
[PropertyChoiceInfo("Sounds come after waits of any length. Participants press when they hear one.")]
public sealed class OpenIntervalTask() : DetectionTask("OpenInterval"), IOpenIntervalTask
{
    [StringFieldDisplay("Instructions", "Push the button when you hear the tones, even if they are very quiet.")]
    [FieldInfo(Explained.OpenInstructions)]
    public string InstructionsText { get; set; } = "";

    [AppendSelection(typeof(RovingPreStimulusInterval))]
    public IPreStimulusInterval PreStimulusInterval { get; set; } = null!;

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

    public override bool HasStandards => false;
}

public enum IntervalDistribution
{
    /// <summary>
    /// Each millisecond between the bounds is as likely as the next: from 2000 to 10000 ms, half of
    /// the waits are longer than 6000.
    /// </summary>
    Linear = 0,

    /// <summary>As many short waits in an octave as long ones.</summary>
    Exponential = 1,
}

[PropertyGroupTitle("PreStimulus Interval")]
[PropertyGroupInfo("The wait before a sound. If it were always the same, people could guess.")]
public interface IPreStimulusInterval : IPropertyGroup
{
    /// <summary>Seconds, drawn anew at each call.</summary>
    double GetDuration();
}

[PropertyChoiceTitle("Default")]
[PropertyChoiceInfo("A wait that is drawn anew for each sound.")]
public sealed class RovingPreStimulusInterval : RandomizingStimulusPropertyGroup, IPreStimulusInterval, IVerifiedGroup
{
    [EnumDropdownDisplay("Interval Distribution", IntervalDistribution.Linear, nameof(Distributions))]
    [FieldInfo("Linear: short and long waits come equally often. Exponential: short ones come more often.")]
    public IntervalDistribution IntervalDistribution { get; set; }

    [DoubleFieldDisplay("Interval Lower Bound", 2000, 0, 100000, "ms")]
    [FieldInfo("The shortest wait before a sound. Usually 2000 ms.")]
    public double LowerBound { get; set; }
    [DisplayInputFieldKey] public string LowerBoundKey { get; set; } = "";

    /// <summary>
    /// It needn't exceed the lower bound: both formulas of GetDuration cover the same range when
    /// the two are swapped, and equal bounds give a fixed wait.
    /// </summary>
    [DoubleFieldDisplay("Interval Upper Bound", 10000, 0, 100000, "ms")]
    [FieldInfo("The longest wait before a sound. Usually 10000 ms.")]
    public double UpperBound { get; set; }
    [DisplayInputFieldKey] public string UpperBoundKey { get; set; } = "";

    /// <summary>Infinitely many octaves lie above 0, so the wait would be no number.</summary>
    public SettingsFault? FindFault() => IntervalDistribution == IntervalDistribution.Exponential && Math.Min(LowerBound, UpperBound) <= 0
        ? "With the exponential distribution, Interval Lower Bound must be more than 0 ms."
        : null;

    public double GetDuration()
    {
        var place = Randomizer.NextDouble();
        switch (IntervalDistribution)
        {
            case IntervalDistribution.Exponential:
                // Equal steps of place multiply the wait by equal factors. From 2000 to 10000 ms,
                // a place of 0.5 gives 2000 times the square root of 5, about 4472 ms, so 4.47 s.
                return LowerBound * Math.Pow(UpperBound / LowerBound, place) / 1000;
            case IntervalDistribution.Linear:
                break;
            default:
                // The wait is still drawn, by the linear formula below, so an unknown value
                // doesn't stop the task.
                Log.Error($"Unexpected IntervalDistribution: {IntervalDistribution}");
                break;
        }
        // At a place of 0.5, bounds of 2000 and 10000 ms give 6 s.
        return (LowerBound + (UpperBound - LowerBound) * place) / 1000;
    }

    private static List<ValueNamePair> Distributions() =>
        [new(IntervalDistribution.Linear, "Linear"), new(IntervalDistribution.Exponential, "Exponential")];
}

[PropertyGroupTitle("False Alarm Warning")]
[PropertyGroupInfo("What people are told who press without having heard anything.")]
public interface IFalseAlarmWarning : IPropertyGroup
{
    string ErrorText { get; }

    /// <summary>Seconds.</summary>
    double ErrorTextDuration { get; }

    /// <inheritdoc cref="ICatchTrialScheme.GetFalseAlarmsForgiven"/>
    int GetFalseAlarmsForgiven();
}

[PropertyChoiceTitle("On")]
[PropertyChoiceInfo("They are told after a few times.")]
public sealed class FalseAlarmWarningOn : StimulusPropertyGroup, IFalseAlarmWarning
{
    [MultiLineStringFieldDisplay("Error Text", CatchTrialsOn.DefaultErrorText)]
    [FieldInfo(Explained.WarningText)]
    public string ErrorText { get; set; } = "";

    [DoubleFieldDisplay("Error Text Duration", 6, 0, 10000, "s")]
    [FieldInfo(Explained.MessageTime)]
    public double ErrorTextDuration { get; set; }

    /// <summary>
    /// The panel warns when the count exceeds this: 3 lets three pass and warns at the fourth and
    /// each later one, 0 warns at the first.
    /// </summary>
    [IntFieldDisplay("False Alarms Forgiven", 3, 0, 10000)]
    [FieldInfo(Explained.FalseAlarmsForgiven)]
    public int FalseAlarmsForgiven { get; set; }
    [DisplayInputFieldKey] public string FalseAlarmsForgivenKey { get; set; } = "";

    public int GetFalseAlarmsForgiven() => FalseAlarmsForgiven;
}

[PropertyChoiceTitle("Off")]
[PropertyChoiceInfo("They are told nothing.")]
public sealed class FalseAlarmWarningOff : StimulusPropertyGroup, IFalseAlarmWarning
{
    public string ErrorText => "";

    public double ErrorTextDuration => 0;

    /// <summary>
    /// No count of false alarms can exceed this, so the panel never comes to show the empty text
    /// above.
    /// </summary>
    public int GetFalseAlarmsForgiven() => int.MaxValue;
}
