/*
 * Holds the rules that say whether a trail must stop before its last circle. A stage keeps one of
 * them in `TrailMakingErrorBehavior`, and the two classes are the choices for it: one lets
 * everything pass, the other compares errors and time with its limits. `ShouldStop` only gives the
 * verdict and notes it in `ErrorVariable`; acting on it is left to the caller.
 */
using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

/// <summary>
/// `None` means go on. `TrailMakingPanel` turns the other two into the text that participants see
/// and into the reason in the log, so a new value needs a case in both places.
/// </summary>
public enum TrailMakingStopType { None, TooManyErrors, TimesUp }

/// <summary>Decides when a trail ends before its last circle.</summary>
[PropertyGroupTitle("Error Behavior", "ErrorBehavior")]
[PropertyGroupInfo("How the trail making task responds to errors.")]
public interface ITrailMakingErrorBehavior : IPropertyGroup
{
    /// <param name="secondsElapsed">Since the first circle was reached.</param>
    /// <param name="errorCount">How often the task had to help.</param>
    TrailMakingStopType ShouldStop(double secondsElapsed, int errorCount);
}

[PropertyChoiceTitle("Ignore Errors", "IgnoreErrors")]
[PropertyChoiceInfo("The task goes on, however many mistakes there are.")]
public sealed class TrailMakingErrorBehaviorIgnore : CommonPropertyGroup, ITrailMakingErrorBehavior
{
    /// <summary>
    /// Neither argument is read, so no count and no time leads to a stop.
    /// </summary>
    public TrailMakingStopType ShouldStop(double secondsElapsed, int errorCount) => TrailMakingStopType.None;
}

[PropertyChoiceTitle("Stop on Error", "StopOnError")]
[PropertyChoiceInfo("The task ends after too many mistakes, or after too long a time.")]
public sealed class TrailMakingErrorBehaviorStop : CommonPropertyGroup, ITrailMakingErrorBehavior
{
    [IntFieldDisplay("Maximum Errors", initial: 5, minimum: 0, postfix: "errors")]
    [FieldInfo("When people had to go back so often, the task is over: see \"Help On Error Threshold\". 0: no limit. Usually 5.")]
    public int MaximumErrors { get; set; }

    /// <inheritdoc cref="MaximumErrors"/>
    [IntFieldDisplay("Maximum Seconds", initial: 180, minimum: 0, postfix: "seconds")]
    [FieldInfo("So long after the first circle people are told to stop, but may still finish. 0: no limit. Usually 180 s.")]
    public int MaximumSeconds { get; set; }

    [BoolDisplay("Safe Area", initial: false)]
    [FieldInfo("Wrong circles that lie beside the way to the right one may be touched.")]
    public bool SafeArea { get; set; }

    [BoolDisplay("Safe Timer", initial: false)]
    [FieldInfo("The task helps only people who take longer than they usually do.")]
    public bool SafeTimer { get; set; }

    /// <summary>
    /// `ShouldStop` doesn't look at this and answers `TooManyErrors` either way. The difference
    /// shows in `TrailMakingPanel`, which at a soft stop saves an intermediate summary and a
    /// screenshot.
    /// </summary>
    [BoolDisplay("Soft Stop", initial: false)]
    [FieldInfo("People may draw on after too many mistakes. What they had until then is kept apart.")]
    public bool SoftStop { get; set; }

    /// <summary>Whether the task was stopped.</summary>
    [OutputField] public bool ErrorVariable { get; internal set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Error Variable")]
    [FieldInfo("Whether the task was stopped.")]
    public string ErrorVariableKey { get; set; } = "";

    /// <summary>
    /// Reaching a limit is enough, and errors are tested before time. With limits of 5 and 180, 5
    /// errors after 200 s give `TooManyErrors`, 4 errors after 180 s give `TimesUp`, and 4 after
    /// 179 s give `None`. A limit of 0 fails its first test and is passed over.
    /// </summary>
    public TrailMakingStopType ShouldStop(double secondsElapsed, int errorCount)
    {
        var stop =
            MaximumErrors > 0 && errorCount >= MaximumErrors ? TrailMakingStopType.TooManyErrors
            : MaximumSeconds > 0 && secondsElapsed >= MaximumSeconds ? TrailMakingStopType.TimesUp
            : TrailMakingStopType.None;
        // Only ever set here, so a later answer of `None` leaves it true.
        if (stop != TrailMakingStopType.None) ErrorVariable = true;
        return stop;
    }
}
