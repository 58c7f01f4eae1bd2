/*
 * Tests a listening task in which somebody presses "Heard" whenever a tone comes, at a moment not
 * announced. Some tests leave the answers to the simulated listener of the base class and compare
 * its diary with the logged trials; others press buttons at exact times of the host's clock.
 * StopHearing brings a run to the question whether anybody is still there, while
 * BeginWithinTwoSeconds and FindOnset make the onset of a tone predictable to the millisecond.
 * Runs go through the static BatteryManager, so one has to be over before the next begins.
 */
using Brisel.Shell;
using Brisel.Tests;
using Quarl.Audio;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Psychoacoustic.Tests;

public sealed class OpenIntervalTests : ListeningTests<OpenIntervalTask, OpenIntervalPanel>
{
    [Fact]
    public void An_exponential_wait_from_0_is_refused_by_name()
    {
        // These bounds pass with the distribution set at first; it takes the exponential one to
        // make 0 a fault.
        var wait = new RovingPreStimulusInterval { LowerBound = 0, UpperBound = 1000 };
        Assert.Null(wait.FindFault());
        wait.IntervalDistribution = IntervalDistribution.Exponential;
        Assert.Contains("Interval Lower Bound", wait.FindFault()!.Message);
    }

    [Fact]
    public void A_run_finds_the_threshold_and_the_time_of_each_press()
    {
        var seconds = 0.3;
        // The assignment also returns the new value, so the reaction times grow: 0.31, 0.32, 0.34
        // s and so on. A time logged with the wrong trial would show.
        Listener.Think = () => seconds += 0.01234;
        Listener.Threshold = _ => 33;
        Begin(_ => { }, first: 45, step: 5);
        PlayToTheEnd();

        // From 45 in steps of 5, with a threshold of 33, 35 is the softest level heard and 30 is
        // missed.
        Assert.Equal(35, Result);
        // The diary has to match the correct trials one by one, with the same level at both ears.
        // The log has milliseconds, the diary seconds.
        Assert.Equal(
            from heard in Listener.Diary select $"{heard.Sound!.Left:0.0} {heard.Sound.Right:0.0} {heard.Seconds:0.00}",
            from trial in Trials
            where (bool)trial["Correct"]!
            select $"{LevelOf(trial):0.0} {LevelOf(trial):0.0} {((double)trial["ResponseTime"]! - (double)trial["PresentationTime"]!) / 1000:0.00}");
        Assert.All(Trials, trial => Assert.Equal(LevelOf(trial) >= 33, (bool)trial!["Correct"]!));
    }

    /// <param name="afterOnset">Seconds from the first sample to the press, which comes between two frames.</param>
    [Theory]
    [InlineData(-0.001, "false false")]
    [InlineData(0.001, "true true")]
    [InlineData(0.999, "true true")]
    [InlineData(1.001, "false true")]
    public static void The_time_of_a_press_decides_what_it_is(double afterOnset, string outcome)
    {
        // Virtual time repeats itself: the first run tells when the sound of the second will come.
        double onset;
        // The rehearsal is disposed at the end of this statement, before the second run is made.
        using (var rehearsal = new OpenIntervalTests()) onset = rehearsal.FindOnset();
        using var run = new OpenIntervalTests();
        run.BeginWithinTwoSeconds();
        run.Host.PressAfter(onset + afterOnset, "Heard");
        run.Host.Run(0.5);
        BatteryManager.AbortBattery();
        run.Host.Run(0.5);
        // The response time is 1000 ms, so a press 999 ms after the onset is a hit and one at 1001
        // ms a miss. A press 1 ms too early ends the trial before its tone, which then counts as
        // not presented.
        Assert.Equal(outcome, $"{Trials[0]!["Correct"]} {Trials[0]!["StimulusPresented"]}");
    }

    [Fact]
    public void Whoever_presses_without_a_sound_is_told_after_a_while()
    {
        Begin(task => task.Choose<FalseAlarmWarningOn>("FalseAlarmWarning", warning => warning.FalseAlarmsForgiven = 1));
        Host.Run(0.5);
        Host.Press("Heard");
        Host.Run(0.5);
        Assert.False(Host.Shows("Oops!"));
        Host.Press("Heard");
        Host.Run(0.5);
        Assert.True(Host.Shows("Oops!"));
        BatteryManager.AbortBattery();
        Host.Run(0.5);
        // Both presses are logged as false alarms, with -1 for the time of a tone that never came.
        Assert.Equal(["false false -1", "false false -1"], Trials.Select(trial => $"{trial!["Correct"]} {trial["StimulusPresented"]} {trial["PresentationTime"]}"));
    }

    /// <summary>Somebody who stops pressing may have gone. After five seconds, whoever comes back begins another time.</summary>
    [Theory]
    [InlineData("Yes", 2, false)]
    [InlineData("Yes", 7, true)]
    [InlineData("No", 2, true)]
    public void Whoever_no_longer_hears_loud_tones_is_asked(string answer, double seconds, bool ends)
    {
        StopHearing();
        Host.PressAfter(seconds, answer);
        Host.Run(5);
        Assert.Equal(ends, !BatteryManager.IsRunning);
    }

    /// <summary>The button takes no hasty presses, and those who press on and on wait for it longest.</summary>
    [Fact]
    public void Whoever_answers_at_once_is_there()
    {
        StopHearing();
        // The mean of two opposite corners is the middle of the button. The loop taps there every
        // 0.7 s until the question has gone.
        var corners = Host.Find("Engagement").GetAll<Button>().First().Node.WorldCorners();
        while (Host.Shows("Are you ready to continue?"))
        {
            Host.PressAt((corners[0] + corners[2]) / 2);
            Host.Run(0.7);
        }
        Host.Run(5);
        Assert.True(BatteryManager.IsRunning);
    }

    private void StopHearing()
    {
        Begin(task => task.Algorithm.Choose<LapseMonitoring>("EngagementMonitoring", lapse => lapse.Value = 3), first: 30, step: 5);
        // The first three tones are heard at any level and later ones not at all, so tones are
        // soon missed at levels that were heard before.
        Listener.Threshold = _ => Listener.Diary.Count < 3 ? 0 : 100;
        Listener.Play(() => Host.Shows("Are you ready to continue?"));
    }

    private void BeginWithinTwoSeconds() => Begin(task =>
    {
        // Equal bounds make the roving wait a fixed 1.9 s, without which a rehearsal couldn't
        // foretell the onset.
        task.ResponseTimeInterval = 1000;
        (((RovingPreStimulusInterval)task.PreStimulusInterval).LowerBound, ((RovingPreStimulusInterval)task.PreStimulusInterval).UpperBound) = (1900, 1900);
    });

    /// <summary>Seconds until the device takes the first sample.</summary>
    private double FindOnset()
    {
        BeginWithinTwoSeconds();
        // Taken right after the run begins, which is also where PressAfter starts to count in the
        // second run.
        var begin = Time.UtcNow;
        var player = Host.Scenes.GetAll<QuarlClipPlayer>().Single();
        Host.RunUntil(() => player.Onset > 0);
        // Onset is in milliseconds since the Unix epoch, as the subtraction shows; the result is
        // in seconds from the beginning.
        return (player.Onset - (begin - DateTimeOffset.UnixEpoch).TotalMilliseconds) / 1000;
    }
}
