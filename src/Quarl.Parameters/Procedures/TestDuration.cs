/*
 * Ends a test by the clock: InitiatePhase sets the end time when the Task phase begins, and IsOver
 * compares the current time with it.
 */
using Quarl.Host;

namespace Quarl.Parameters;

/// <summary>An end by the clock, which starts with the task.</summary>
[PropertyChoiceTitle("Test Duration")]
[PropertyChoiceInfo("After some time.")]
[DoubleFieldDisplay("Value", "Duration", 5, 0, 10000, "minutes")]
public abstract class TestDuration : SimpleValueStore<double>, IVerifiedGroup
{
    private double endTime;

    protected bool IsOver => Time.Now >= endTime;

    public SettingsFault? FindFault() => Value > 0 ? null : "With a Duration of 0 minutes the test is over before its first trial.";

    public override void InitiatePhase(GenerationPhase phase)
    {
        // The clock is compared in seconds, so the minutes are converted: 5 puts the end 300
        // seconds ahead. Other phases leave endTime alone.
        if (phase == GenerationPhase.Task) endTime = Time.Now + TimeSpan.FromMinutes(Value).TotalSeconds;
        else if (phase is < 0 or >= GenerationPhase.MAX) Log.Error($"Unsupported GenerationPhase: {phase}");
    }
}
