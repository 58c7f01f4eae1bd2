using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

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
[PropertyChoiceInfo("People can go on after a wrong circle.")]
public sealed class TrailMakingErrorBehaviorIgnore : CommonPropertyGroup, ITrailMakingErrorBehavior
{
    public TrailMakingStopType ShouldStop(double secondsElapsed, int errorCount) => TrailMakingStopType.None;
}

[PropertyChoiceTitle("Stop on Error", "StopOnError")]
[PropertyChoiceInfo("A wrong circle has to be put right first.")]
public sealed class TrailMakingErrorBehaviorStop : CommonPropertyGroup, ITrailMakingErrorBehavior
{
    /// <summary>With 0 there is no limit.</summary>
    [IntFieldDisplay("Maximum Errors", initial: 5, minimum: 0, postfix: "errors")]
    public int MaximumErrors { get; set; }

    /// <inheritdoc cref="MaximumErrors"/>
    [IntFieldDisplay("Maximum Seconds", initial: 180, minimum: 0, postfix: "seconds")]
    public int MaximumSeconds { get; set; }

    /// <summary>Whether a wrong circle beside the way to the right one may be touched.</summary>
    [BoolDisplay("Safe Area", initial: false)]
    public bool SafeArea { get; set; }

    /// <summary>Whether the task helps only those who take longer than they usually do.</summary>
    [BoolDisplay("Safe Timer", initial: false)]
    public bool SafeTimer { get; set; }

    /// <summary>Whether the participant may draw on after too many errors. What they had until then is kept apart.</summary>
    [BoolDisplay("Soft Stop", initial: false)]
    public bool SoftStop { get; set; }

    /// <summary>Whether the task was stopped.</summary>
    [OutputField] public bool ErrorVariable { get; internal set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Error Variable")] public string ErrorVariableKey { get; set; } = "";

    public TrailMakingStopType ShouldStop(double secondsElapsed, int errorCount)
    {
        var stop =
            MaximumErrors > 0 && errorCount >= MaximumErrors ? TrailMakingStopType.TooManyErrors
            : MaximumSeconds > 0 && secondsElapsed >= MaximumSeconds ? TrailMakingStopType.TimesUp
            : TrailMakingStopType.None;
        if (stop != TrailMakingStopType.None) ErrorVariable = true;
        return stop;
    }
}
