/*
 * Cuts sounds to a length through Truncate, which gets it in seconds. TruncatorTransform takes the
 * length from its own setting; DeferredTruncatorTransform is told it from outside, as it depends
 * on the other stimuli of the interval. For that, UpdateDeferredDuration must run on the same
 * thread before ApplyTransform does.
 */
using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Stimuli.Transforms;

/// <summary>
/// LongestDuration takes the upper bound of a roving length rather than the current draw, so the
/// default rove of 500 to 1500 ms counts as 1500.
/// </summary>
[PropertyChoiceTitle("Truncator")]
[PropertyChoiceInfo("Cuts the sound to a length.")]
[FoundBy("truncate, trim, shorten, duration")]
public sealed class TruncatorTransform : TransformBase
{
    [AppendSelection(typeof(FixedSimpleStimulusDuration), typeof(RovingStimulusDuration), typeof(ControlledSimpleStimulusDuration))]
    public IStimulusDuration StimulusDuration { get; set; } = null!;

    [EnumDropdownDisplay("RMS Behavior", TransformRMSBehavior.Passthrough, nameof(SetupMethods.GetRMSBehaviorChoices))]
    [FieldInfo(Explained.RmsBehavior)]
    public TransformRMSBehavior RMSBehavior { get; set; }

    /// <summary>Milliseconds; 0 as long as only a procedure or a variable will tell.</summary>
    internal double LongestDuration => StimulusDuration switch
    {
        RovingStimulusDuration { RovingBehavior: var behavior } roving when behavior.IsKnown() => roving.UpperBound,
        var duration when duration.IsKnown() => duration.GetStimulusDuration(true) * 1000,
        _ => 0,
    };

    public override IQuarlStream ApplyTransform(IQuarlStream inputStream) =>
        inputStream.Truncate(StimulusDuration.GetStimulusDuration(true), 0, RMSBehavior);
}

/// <summary>Cuts a stimulus to the length of the other stimuli of its interval.</summary>
[PropertyChoiceTitle("Deferred Truncator")]
[PropertyChoiceInfo("Cuts the sound to the length of the others that play with it.")]
[FoundBy("truncate, trim, shorten, duration")]
public sealed class DeferredTruncatorTransform : TransformBase
{
    /// <summary>
    /// One value for each thread, as intervals are built at the same time with the same transform.
    /// It is 0 on a thread that has not been told, and it stays until that thread is told again, so
    /// each interval needs its own update first.
    /// </summary>
    private readonly ThreadLocal<double> duration = new();

    [EnumDropdownDisplay("RMS Behavior", TransformRMSBehavior.Passthrough, nameof(SetupMethods.GetRMSBehaviorChoices))]
    [FieldInfo(Explained.RmsBehavior)]
    public TransformRMSBehavior RMSBehavior { get; set; }

    /// <summary>Sets the length, in seconds, for the interval that this thread is building.</summary>
    public void UpdateDeferredDuration(double duration) => this.duration.Value = duration;

    public override bool UtilizesDeferredFeature() => true;

    public override IQuarlStream ApplyTransform(IQuarlStream inputStream) => inputStream.Truncate(duration.Value, 0, RMSBehavior);
}
