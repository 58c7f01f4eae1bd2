/*
 * Sets how long the yes/no panel waits for an answer, and what it says when none came. YesNoTask
 * offers TimeoutDisabled and TimeoutEnabled for this. The panel asks IsEnabled before each wait
 * and reads Timeout only if that is true. A trial that runs out isn't submitted to the algorithm,
 * but raises a count that comes back through NotifyTimeoutStats after the last trial.
 */
using Quarl.Parameters;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>Whether participants have to answer in time. Durations are in seconds.</summary>
[PropertyGroupTitle("Timeout")]
[PropertyGroupInfo("Whether participants have to answer in time.")]
public interface ITimeoutScheme : IPropertyGroup
{
    double Timeout { get; }

    string TimeoutText { get; }

    double TimeoutTextDuration { get; }

    bool IsEnabled();

    void NotifyTimeoutStats(int timeoutCount);
}

[PropertyChoiceTitle("Disabled")]
[PropertyChoiceInfo("They can take as long as they like.")]
public sealed class TimeoutDisabled : StimulusPropertyGroup, ITimeoutScheme
{
    /// <summary>
    /// Not a time to wait: when IsEnabled is false, the panel waits with double.PositiveInfinity
    /// and doesn't look at this.
    /// </summary>
    public double Timeout => -1;

    public string TimeoutText => "";

    public double TimeoutTextDuration => 0;

    public bool IsEnabled() => false;

    public void NotifyTimeoutStats(int timeoutCount)
    {
    }
}

[PropertyChoiceTitle("Enabled")]
[PropertyChoiceInfo("After a while the trial ends without an answer.")]
public sealed class TimeoutEnabled : StimulusPropertyGroup, ITimeoutScheme
{
    /// <summary>
    /// The panel starts this wait only when PlaySound has come to its end, so it isn't measured
    /// from the start of the trial.
    /// </summary>
    [RunsWith(atLeast: Doable.Reaction)]
    [DoubleFieldDisplay("Timeout Duration", 5, 0, 10000, "s")]
    [FieldInfo("After this time the trial ends without an answer, and counts for nothing. Usually 5 s.")]
    public double Timeout { get; set; }
    [DisplayInputFieldKey] public string TimeoutKey { get; set; } = "";

    [MultiLineStringFieldDisplay(
        "Timeout Text",
        "Oops! You didn't respond quickly enough.\nTry to listen carefully and respond promptly after each sound.")]
    [FieldInfo("Said to people who haven't answered in time.")]
    public string TimeoutText { get; set; } = "";

    /// <summary>
    /// If it takes people more than 5 s to get past this text, the panel also asks whether they are
    /// ready to go on.
    /// </summary>
    [DoubleFieldDisplay("Timeout Text Duration", 6, 0, 10000, "s")]
    [FieldInfo(Explained.MessageTime)]
    public double TimeoutTextDuration { get; set; }

    [OutputField] public int TimeoutCount { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Timeout Count Output")]
    [FieldInfo("How many trials ended without an answer.")]
    public string TimeoutCountKey { get; set; } = "";

    public bool IsEnabled() => true;

    public void NotifyTimeoutStats(int timeoutCount) => TimeoutCount = timeoutCount;
}
