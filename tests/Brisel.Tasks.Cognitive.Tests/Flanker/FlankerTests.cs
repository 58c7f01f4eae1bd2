/*
 * Plays the flanker task with a simulated participant and checks the trial log, the summary, the
 * repeated practice, the time limit and what happens after interruptions. Most tests set Think or
 * stop the participant at a chosen trial with PlayUntil, act on the host themselves, and then let
 * play go on. The expected values come from the participant's diary, whose first eight entries are
 * practice when that is passed at once. The last two tests need no participant and examine the
 * trial orders that ConstructSet makes.
 */
using Brisel.Shell;
using Brisel.Testing;
using Quarl.Data;
using static Brisel.Tasks.Cognitive.FlankerSetMaker;

namespace Brisel.Tasks.Cognitive.Tests;

public sealed class FlankerTests : IDisposable
{
    private readonly TaskHost task = new(StageKind.Of<FlankerStageInfo, FlankerPanel>());
    private readonly FlankerParticipant participant;

    public FlankerTests() => participant = new(task.Host);

    public void Dispose() => task.Dispose();

    [Fact]
    public void The_log_holds_what_the_participant_saw_and_did()
    {
        task.Play(participant.Play, new FlankerStageInfo());
        var records = TaskHost.Records("Flanker");
        // Practice takes the first eight entries and isn't logged as trials. The 64 that follow
        // are two directions, with and without agreement, 16 times each.
        var done = participant.Diary[8..];
        Assert.Equal(64, done.Count);
        // A switch is a change of agreement from the trial before, so the first trial is never
        // one. That differs from the dogs and monkeys task, where the first mixed trial counts as
        // a switch.
        Assert.Equal(
            done.Select((trial, i) =>
                $"{i} {(trial.Agree ? "Congruent" : "Incongruent")} {trial.Target} {trial.Pressed} {trial.Target == trial.Pressed} "
                + $"{i > 0 && done[i - 1].Agree != trial.Agree} {trial.Seconds * 1000:0.###}"),
            records.Skip(1).SkipLast(1).Select(record =>
                $"{record!["Trial"]} {record["ProblemType"]} {record["Target"]} {record["Response"]} "
                + $"{record["IsCorrect"]!.GetValue<bool>()} {record["IsSwitchTrial"]!.GetValue<bool>()} {record["ReactionTime"]}"));
        // The start record carries the settings of the stage, and they are compared in their
        // order, without the last one.
        Assert.Equal(
            "Type=Flanker StimType=Arrows CueTime=0.5 AssessmentRoundsPerStim=16 UsingJitter=true SkipEndScreen=true StageLabel=Flanker",
            string.Join(' ', records[0]!["parameters"]!.AsObject().SkipLast(1).Select(setting => $"{setting.Key}={setting.Value}")));
        Assert.Equal("Start End", $"{records[0]!["Event"]} {records[^1]!["Event"]}");

        var summary = TaskHost.Records("BatteryLog").Single()!.AsObject();
        Assert.Equal(
            [
                "Parameters",
                .. from kind in new[] { "Congruent", "Incongruent", "Switch", "NonSwitch", "Total" }
                   from value in new[] { "Hits", "Misses", "NoResponses", "HitAccuracy", "HitAverageReactionTime" }
                   select kind + value,
            ],
            TaskHost.OwnFields(summary).Select(value => value.Key));
        // Half of the 64 trials are incongruent, hence the division by 32. The average time leaves
        // out wrong answers.
        var slow = done.Where(trial => !trial.Agree && trial.Pressed == trial.Target).ToArray();
        Assert.Equal(slow.Length, summary["IncongruentHits"]!.GetValue<int>());
        Assert.Equal(slow.Length / 32.0, summary["IncongruentHitAccuracy"]!.GetValue<double>());
        Assert.Equal(slow.Average(trial => trial.Seconds) * 1000, summary["IncongruentHitAverageReactionTime"]!.GetValue<double>(), 1e-6);
        // Each hit belongs either to the switches or to the others, the first trial included, so
        // together with the misses they make up all 64 trials when none goes unanswered.
        Assert.Equal(64, new[] { "SwitchHits", "NonSwitchHits", "TotalMisses" }.Sum(value => summary[value]!.GetValue<int>()));
        Assert.Empty(task.Host.Problems);
    }

    [Theory]
    [InlineData(3, 8)]
    [InlineData(4, 16)]
    [InlineData(16, 16)]
    public void Whoever_errs_too_often_practises_once_more(int errors, int practised)
    {
        // Three errors in the eight practice trials are let through, while four bring a second
        // practice and one more page. With 16 errors the second practice fails too, yet the
        // assessment follows, as the total of 16 practice trials shows.
        participant.Think = _ => new(errors-- <= 0, 0.4);
        task.Play(participant.Play, new FlankerStageInfo { AssessmentRoundsPerStim = 1 });
        Assert.Equal(practised + 4, participant.Diary.Count);
        Assert.Equal(practised > 8 ? 4 : 3, participant.Pages.Count);
        Assert.Equal(6, TaskHost.Records("Flanker").Count);
    }

    [Theory]
    [InlineData(0.5)]
    [InlineData(60)]
    public void An_answer_counts_after_the_pictures_have_gone_but_not_for_ever(double cueTime)
    {
        // These are the answer times of the four assessed trials, two of them past the limit of 15
        // seconds. The diary holds the trials already answered, so the queue is first used when
        // eight are done. The two cue times make the pictures vanish long before the answers or
        // stay beyond them, and the outcome must be the same.
        Queue<double> assessment = new([14.9, 15.1, 0.2, 15.3]);
        participant.Think = _ => new(true, participant.Diary.Count < 8 ? 0.4 : assessment.Dequeue());
        task.Play(
            participant.Play,
            new FlankerStageInfo { AssessmentRoundsPerStim = 1, StimType = FlankerPanel.StimType.CatsAndDogs, CueTime = cueTime });
        var records = TaskHost.Records("Flanker").Skip(1).SkipLast(1).ToArray();
        var targets = participant.Diary[8..].Select(trial => trial.Target).ToArray();
        // Dogs and cats alternate from trial to trial, and the answer is logged with the animal of
        // its trial. Without an answer both sides of " Facing " stay empty.
        Assert.Equal(
            [$"{targets[0]} Facing Dog", $"{targets[1]} Facing Cat", $"{targets[2]} Facing Dog", $"{targets[3]} Facing Cat"],
            records.Select(record => $"{record!["Target"]}"));
        Assert.Equal(
            [$"{targets[0]} Facing Dog", " Facing ", $"{targets[2]} Facing Dog", " Facing "],
            records.Select(record => $"{record!["Response"]}"));
        // The times 15.1 and 15.3 are logged as 15, the limit.
        Assert.Equal([14.9, 15, 0.2, 15], records.Select(record => Math.Round(record!["ReactionTime"]!.GetValue<double>() / 1000, 1)));
        Assert.Equal(2, TaskHost.Records("BatteryLog").Single()!["TotalNoResponses"]!.GetValue<int>());
    }

    [Fact]
    public void Whoever_was_asked_whether_to_stop_gets_the_trial_again()
    {
        Administrator.Unlock();
        task.Begin(new FlankerStageInfo { AssessmentRoundsPerStim = 1 });
        // Nine entries are eight practice trials and the first assessed one. Waiting for the row
        // as well stops play while the second trial is on screen and not yet answered, so the
        // diary will hold that trial once only.
        participant.PlayUntil(() => participant.Diary.Count == 9 && task.Host.Find("Flanker")?.Find("Places/Row") is not null);
        task.Host.Press("Quit");
        task.Host.PressAfter(60, "No, go on");
        participant.Play();

        var trials = TaskHost.Records("Flanker").Skip(1).SkipLast(1).ToArray();
        Assert.Equal(
            participant.Diary[8..].Select(trial => $"{trial.Pressed} {trial.Seconds * 1000:0.###}"),
            trials.Select(record => $"{record!["Response"]} {record["ReactionTime"]}"));
        // Only the second trial was interrupted. The minute spent in the dialog must not enter its
        // reaction time, which is compared with the diary just above.
        Assert.Equal(["", "1", "", ""], trials.Select(record => $"{record!["Interruptions"]}"));
    }

    [Fact]
    public void Whoever_stops_leaves_a_summary_of_what_was_done()
    {
        Administrator.Unlock();
        task.Begin(new FlankerStageInfo { AssessmentRoundsPerStim = 1 });
        // Eleven entries less eight of practice leave three assessed trials, and the summary must
        // count just these and say that it was interrupted.
        participant.PlayUntil(() => participant.Diary.Count == 11);
        task.Host.Press("Quit");
        task.Host.Press("Yes, quit");
        task.Host.Run(0.5);
        var summary = TaskHost.Records("BatteryLog").Single()!;
        Assert.Equal("Flanker 3 true", $"{summary["StageType"]} {(int)summary["TotalHits"]! + (int)summary["TotalMisses"]!} {summary["IsInterrupted"]}");
    }

    [Fact]
    public void A_slow_device_gets_on_although_it_stands_still_in_each_trial()
    {
        task.Begin(new FlankerStageInfo { AssessmentRoundsPerStim = 1 });
        participant.PlayUntil(() => participant.Diary.Count == 8);
        // Each trial is frozen as soon as its row appears. If the dialog comes up, it is answered
        // and the loop freezes the next showing; otherwise the participant plays until the row has
        // gone. The loop ends when two assessed trials are in the diary.
        for (var standstills = 0; participant.Diary.Count < 10; standstills++)
        {
            // Keeps the test from running for ever if the task should go on repeating a trial.
            Assert.InRange(standstills, 0, 20);
            participant.PlayUntil(() => task.Host.Find("Flanker")?.Find("Places/Row") is not null);
            task.Host.StandStill(6);
            if (ModalDialog.IsShown) task.Host.PressAfter(1, "Go on");
            else participant.PlayUntil(() => task.Host.Find("Flanker")?.Find("Places/Row") is null);
        }
        participant.Play();
        // Both trials end with three interruptions, so the task stops repeating a trial that keeps
        // standing still. The start record is skipped.
        Assert.Equal(["3", "3"], TaskHost.Records("Flanker").Skip(1).Take(2).Select(record => $"{record!["Interruptions"]}"));
    }

    [Fact]
    public void Whoever_wakes_the_device_gets_the_trial_again_however_often_it_slept()
    {
        task.Begin(new FlankerStageInfo { AssessmentRoundsPerStim = 1 });
        participant.PlayUntil(() => participant.Diary.Count == 8);
        // Four sleeps are one more than the three interruptions at which a trial that stands still
        // gets on. The dialog must come each time, and all four are counted for the first assessed
        // trial.
        for (var sleeps = 0; sleeps < 4; sleeps++)
        {
            participant.PlayUntil(() => task.Host.Find("Flanker")?.Find("Places/Row") is not null);
            task.Host.Sleep(600);
            task.Host.PressAfter(1, "Go on");
        }
        participant.Play();
        Assert.Equal("4", $"{TaskHost.Records("Flanker")[1]!["Interruptions"]}");
    }

    [Fact]
    public void A_battery_may_say_it_in_another_language()
    {
        Administrator.Unlock();
        // The configuration stage comes first so that its texts apply to the stages after it. Only
        // the title and the quit button are replaced, which is why the dialog still answers to
        // "Yes, quit".
        task.Begin(
            new ConfigurationStageInfo
            {
                BatteryStageConfiguration = new FlankerPanel.ConfigurationOptions { IntroTitleField = "Flechas", QuitButton = "Salir" },
            },
            new FlankerStageInfo(),
            new FlankerStageInfo());
        Assert.True(task.Host.Shows("Flechas"));
        task.Host.Press("Salir");
        task.Host.Run(0.2);
        task.Host.Press("Yes, quit");
        // Quitting in the first flanker stage ends the whole battery, although a second one is
        // waiting.
        Assert.False(BatteryManager.IsRunning);
    }

    [Theory]
    [InlineData(true, true, 1)]
    [InlineData(true, false, 5)]
    [InlineData(true, true, 16)]
    [InlineData(true, true, 300)]
    public void No_run_of_equal_trials_is_longer_than_three(bool usingCongruent, bool usingIncongruent, int rounds)
    {
        var set = ConstructSet(usingCongruent, usingIncongruent, rounds);
        // Every kind of trial occurs as often as there are rounds. There are four kinds with both
        // types in use and two with congruent trials alone.
        Assert.All(set.CountBy(trial => trial), kind => Assert.Equal(rounds, kind.Value));
        Assert.Equal(usingIncongruent ? 4 : 2, set.Distinct().Count());
        for (var i = 3; i < set.Count; i++)
        {
            // Direction and agreement are limited separately: no four neighbours may share a
            // direction, nor a type. The second rule is dropped when only one type is in use, as
            // it could not be met.
            Assert.True(set[(i - 3)..(i + 1)].DistinctBy(trial => trial.Direction).Count() > 1);
            Assert.True(!usingIncongruent || set[(i - 3)..(i + 1)].DistinctBy(trial => trial.Type).Count() > 1);
        }
    }

    /// <remarks>Sets that are shuffled until they fit have 38.8 switches on average.</remarks>
    [Fact]
    public void Every_order_that_fits_is_as_likely_as_the_others()
    {
        var sets = Enumerable.Range(0, 200).Select(_ => ConstructSet(true, true, 16));
        // Counts the neighbours whose type differs, among the 63 pairs of a set of 64. A plain
        // shuffle would give 63 * 32/63 = 32 on average, and the ban on long runs raises that. The
        // tolerance of 0.7 leaves room for chance over 200 sets.
        var switches = sets.Average(set => set.Zip(set.Skip(1)).Count(pair => pair.First.Type != pair.Second.Type));
        Assert.Equal(38.8, switches, 0.7);
    }
}
