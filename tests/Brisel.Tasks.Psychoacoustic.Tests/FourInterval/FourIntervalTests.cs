/*
 * Plays tasks with four sounds of which one in the middle may differ, and compares what the
 * simulated listener heard with what was logged. The listener's diary holds the sounds and the
 * answer of a trial, and the log holds its target, times and response. Begin sets the task up, and
 * then either the listener plays to the end or a test presses keys and aborts. Intervals are
 * logged from 0, while the listener's answers count from 1.
 */
using Brisel.Shell;
using Brisel.Tests;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Psychoacoustic.Tests;

public sealed class FourIntervalTests : ListeningTests<FourInterval, QAAQPanel>
{
    [Fact]
    public void A_run_finds_the_least_difference_that_is_noticed()
    {
        Listener.JustNoticeable = (2.5, 5);
        Begin(_ => { }, first: 65);
        PlayToTheEnd();

        // The other sounds have 60 dB and the listener notices 2.5 dB, so the run should settle
        // near 62.5.
        Assert.Equal(62.5, Result, 1.0);
        Assert.Equal(Listener.Diary.Select(trial => trial.Answer), Trials.Select(trial => $"{(int)trial!["ResponseInterval"]! + 1}"));
        Assert.All(Listener.Diary.Zip(Trials), trial =>
        {
            var (heard, logged) = (trial.First.Sounds, trial.Second!);
            // The first of the four sounds is no candidate, so a logged target of 0 is the sound
            // with index 1, and 1 is the one with index 2.
            var target = 1 + (int)logged["TargetInterval"]!;
            Assert.Equal(4, heard.Count);
            Assert.All(heard.Index(), sound =>
            {
                var level = sound.Index == target ? LevelOf(logged) : 60;
                Assert.Equal(level, sound.Item.Left, 0.1);
                Assert.Equal(level, sound.Item.Right, 0.1);
            });
            Assert.Equal((int)logged["ResponseInterval"]! + 1 == target, (bool)logged["CorrectResponse"]!);
        });
    }

    [Fact]
    public void The_sounds_are_as_far_apart_as_they_should_be_to_the_sample()
    {
        Begin(
            task =>
            {
                (task.MinimumStimulusInterval, task.InterStimulusInterval) = (400, 123);
                task.Choose<FixedPresentationAlgorithm>("Algorithm", algorithm => algorithm.Trials = 1);
            },
            leader: "");
        PlayToTheEnd();

        // The tone of 300 ms lies in the middle of 400 ms.
        double[] onsets = [.. Trials[0]!["PresentationTimes"]!.AsArray().Select(time => (double)time!)];
        var heard = Listener.Diary.Single().Sounds;
        Assert.All(Enumerable.Range(1, 3), i =>
        {
            // 400 + 123 = 523 ms are 23064.3 samples. A sound can only begin on a whole sample, so
            // the distance is 23064.
            Assert.Equal(Math.Round(0.523 * 44100), (heard[i].Begin - heard[i - 1].Begin) * 44100, 0.01);
            // Rounding to a whole sample moves a time by up to 0.011 ms, which the tolerance
            // allows.
            Assert.Equal(523, onsets[i] - onsets[i - 1], 0.02);
        });
        // The 100 ms left over are split around the tone, so it is heard 50 ms after the logged
        // beginning. Logged times are in milliseconds and from another zero, hence the division
        // and ClockStart.
        Assert.Equal(0.05, heard[0].Begin - (onsets[0] / 1000 - ClockStart), 0.0001);
    }

    [Fact]
    public void Whoever_is_asked_in_the_middle_hears_all_four_again()
    {
        Begin(_ => { });
        Host.RunUntil(() => Host.PlayedWithin(0.02).Any(sample => sample != 0));
        Host.Run(1);
        Host.Press("Quit");
        Host.Run(3);
        Host.Press("No, go on");
        // Taken after the question is closed, so that sounds from before the interruption don't
        // count. Four later ones mean that the trial began anew instead of going on where it
        // stopped.
        var resumed = Host.Engine.Clock.Real;
        Listener.Play(() => Listener.Diary.Count > 0);
        BatteryManager.AbortBattery();
        Host.Run(0.5);
        Assert.Equal(4, Listener.Diary.Single().Sounds.Count(sound => sound.Begin > resumed));
        Assert.Equal(1, (int)Trials.Single()!["Interruptions"]!);
    }

    [Theory]
    [InlineData(IntervalStyle.Sterile)]
    [InlineData(IntervalStyle.Cartoon)]
    [InlineData(IntervalStyle.Stylish)]
    public void Each_look_lights_up_with_the_sound_and_takes_keys_once(IntervalStyle style)
    {
        Begin(task => task.Style = style);
        // X answers with interval 1. Z comes 0.1 s later and must not replace it, whatever the
        // style.
        Host.RunUntil(() => Host.Shows("?"));
        Host.PressKey(Key.X);
        Host.Run(0.1);
        Host.PressKey(Key.Z);
        BatteryManager.AbortBattery();
        Host.Run(0.5);
        Assert.Equal("1", $"{Trials.Single()!["ResponseInterval"]}");
    }
}

/// <summary>
/// Here an answer names a direction as well as an interval, and the buttons are pressed by the test
/// instead of the listener.
/// </summary>
public sealed class FourIntervalChoiceTests : ListeningTests<FourIntervalChoice, QCCQPanel>
{
    [Fact]
    public void Only_up_is_right()
    {
        Begin(task => task.Choose<FixedPresentationAlgorithm>("Algorithm", algorithm => algorithm.Trials = 8), leader: "");
        // Four pairs of Up and Down make eight answers, as many as the algorithm has trials.
        foreach (var answer in Enumerable.Repeat<string[]>(["Choice/Up", "Choice/Down"], 4).SelectMany(pair => pair))
        {
            Host.RunUntil(() => Host.Shows("?"));
            Host.Press(answer);
        }
        PlayToTheEnd();
        Assert.Equal(8, Trials.Count);
        // The right interval with Down is still wrong: both sides are compared as text, and the
        // target's always ends in "Up".
        Assert.All(Trials, trial => Assert.Equal(
            $"{trial!["ResponseInterval"]} {trial["ResponseDirection"]}" == $"{trial["TargetInterval"]} Up", (bool)trial["CorrectResponse"]!));
    }
}
