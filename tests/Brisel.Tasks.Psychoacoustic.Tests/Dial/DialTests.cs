/*
 * Checks how the steps of the dial become levels, and what is logged when the dial points beyond
 * the loudest sound allowed. A negative step makes the sound louder as the dial goes up. The first
 * test leaves the answers to the listener, the others submit by hand and abort after one trial.
 */
using Brisel.Tests;

namespace Brisel.Tasks.Psychoacoustic.Tests;

public sealed class DialTests : ListeningTests<DialTask, DialPanel>
{
    [Fact]
    public void The_sound_follows_the_dial_to_where_it_is_right()
    {
        Listener.ComfortableLevel = 52;
        // Step n plays 40 + 2n dB, so the dial starts at 46 dB on step 3 and reaches the
        // comfortable 52 dB on step 6.
        Begin(task => task.Choose<FixedStepValue>("InitialStepValue", step => step.Value = 3), first: 40, step: -2, leader: "Task Configuration");
        PlayToTheEnd();

        Assert.Equal(52, Result);
        Assert.All(Trials, trial =>
        {
            Assert.Equal([3, 4, 5, 6], trial!["PresentationSteps"]!.AsArray().Select(step => (int)step!));
            Assert.Equal(52, LevelOf(trial));
        });
    }

    [Fact]
    public void Where_the_sound_cant_follow_what_was_heard_counts()
    {
        // 85 dB is the most, so the sound ends two steps before the dial does.
        Begin(task => task.Choose<FixedStepValue>("InitialStepValue", step => step.Value = 9), first: 70, step: -2, leader: "Task Configuration");
        // Submitting has to wait for the first sound, because the log tells what was heard. Step 9
        // would be 88 dB, and step 7 with 84 dB is the last one below the limit.
        Host.RunUntil(() => Host.PlayedWithin(0.02).Any(sample => sample != 0));
        Host.Press("Submit");
        Host.Run(0.1);
        Brisel.Shell.BatteryManager.AbortBattery();
        Host.Run(0.5);
        Assert.Equal("[7] 84", $"{Trials.Single()!["PresentationSteps"]!.ToJsonString()} {LevelOf(Trials[0])}");
    }

    /// <summary>Levels from 70 to 106 dB, or from 106 down.</summary>
    [Theory]
    [InlineData(70, -4, 9, 5)]
    [InlineData(106, 4, 0, 4)]
    public void A_dial_ends_at_the_loudest_sound_that_may_be_played(double first, double step, int wanted, int heard)
    {
        // The first case asks for 70 + 9 * 4 = 106 dB and gets step 5 with 90 dB. The second
        // starts at 106 dB on step 0 and gets step 4, also with 90 dB. The highest level of 120
        // lies above both, so it isn't what stops them.
        Begin(
            task => task.Choose<FixedStepValue>("InitialStepValue", start => start.Value = wanted), first, step, leader: "Task Configuration", highest: 120);
        Host.RunUntil(() => Host.PlayedWithin(0.02).Any(sample => sample != 0));
        Host.Press("Submit");
        Host.Run(0.1);
        Brisel.Shell.BatteryManager.AbortBattery();
        Host.Run(0.5);
        Assert.Equal($"[{heard}] 90", $"{Trials.Single()!["PresentationSteps"]!.ToJsonString()} {LevelOf(Trials[0])}");
    }
}
