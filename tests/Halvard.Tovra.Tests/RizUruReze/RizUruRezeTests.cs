/*
 * Plays the task whose rule changes between shape and color, with a scripted player in a headless
 * host, and compares the game's logs, the battery's records and the pages with what the player
 * remembers. Think gets the section, where 0 is the first practice if there is one, and says
 * whether to answer rightly and when. Tests that only look at the result use task.Play; those that
 * step in halfway call task.Begin, run PlayUntil to a certain moment, press or leave through
 * task.Host and then let the player finish. The last test plays nothing and checks the trial
 * orders themselves.
 */
using Brisel.Shell;
using Brisel.Testing;
using Halvard.Tovra.RizUruReze;
using Quarl.Host;

namespace Halvard.Tovra.Tests;

public sealed class RizUruRezeTests : IDisposable
{
    private readonly TaskHost task = new(StageKind.Of<RizUruRezeStageInfo, RizUruRezeGame>());

    public void Dispose() => task.Dispose();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Each_section_has_a_log_with_what_the_player_saw_and_did(bool byTouch)
    {
        var player = new RizUruRezePlayer(task.Host, byTouch);
        var trial = 0;
        // Every ninth answer is wrong. The tuple is evaluated from left to right, so the delay
        // already uses the raised number: trial 1 answers after 340 ms, trial 9 wrongly after 460
        // ms. The count runs on from the practice into the game.
        player.Think = _ => (++trial % 9 != 0, 0.3 + trial % 5 * 0.04);
        task.Play(player.Play, new RizUruRezeStageInfo { NumberOfTrials = 18 });

        var logs = TaskHost.Logs("TovraRizUruReze");
        Assert.Equal(2, logs.Length);
        for (var section = 0; section < 2; section++)
        {
            // The index i starts at 0 in each section, because the diary is filtered before it is
            // numbered. The picture is the color's digit and then the shape's, 0 for orange and 0
            // for the sun, and Left is answer 0. The 1 at the end says that one tap was counted.
            Assert.Equal(
                player.Diary.Where(memory => memory.Section == section).Select((memory, i) =>
                    $"{i} {memory.Rule} {memory.Picture} {(memory.Pressed == "Left" ? 0 : 1)} {memory.Seconds * 1000:0} 1"),
                logs[section].Select(record =>
                    $"{record!["TrialNumber"]} {record["correctAnswerType"]} {record["displayedColorIndex"]}{record["displayedShapeIndex"]} "
                    + $"{record["answerIndex"]} {record["responseTime"]} {record["tapCount"]}"));
        }
        // The instructions have to speak of what the player really uses, thumbs on a touch screen
        // or fingers on keys.
        Assert.Contains(byTouch ? "thumb" : "finger on F", string.Join(' ', player.Pages));
        Assert.Equal(
            ["StartingWindow Successful true", "Real Successful true"],
            TaskHost.Records("BatteryLog").Select(record => $"{record!["Key"]} {record["FinishStatus"]} {record["PracticeApproved"]}"));
        Assert.Empty(task.Host.Problems);
    }

    /// <summary>The practice's median is 400 ms, and 100 ms are added to it. Who answers in time gets less, by 10, 20, 30 ms and so on.</summary>
    [Fact]
    public void The_time_for_an_answer_goes_by_practice_and_then_by_the_answers_to_each_kind_of_trials()
    {
        var player = new RizUruRezePlayer(task.Host, byTouch: false) { Think = section => section == 0 ? (true, 0.4) : (true, 0.2) };
        task.Play(player.Play, new RizUruRezeStageInfo { NumberOfTrials = 8 });
        var game = TaskHost.Logs("TovraRizUruReze")[1];
        // Eight trials have four switches. The window starts at 400 + 100 = 500 ms, and answers
        // after 200 ms shorten it by 10, 20 and 30 ms to 490, 470 and 440. The trials without a
        // switch lie in between and must not move this window.
        Assert.Equal(
            [500, 490, 470, 440],
            game.Where(record => record!["isASwitch"]!.GetValue<bool>()).Select(record => record!["responseWindow"]!.GetValue<int>()));
        // In the practice the window stays at 800 ms, however quickly the answers come.
        Assert.All(TaskHost.Logs("TovraRizUruReze")[0], record => Assert.Equal(800, record!["responseWindow"]!.GetValue<int>()));
    }

    /// <summary>A late answer is none that passes a practice.</summary>
    [Theory]
    [InlineData("0", 1)]
    [InlineData("1", 2)]
    [InlineData("2", 3)]
    [InlineData("never", 3)]
    public void Who_fails_practises_again_and_then_sees_the_tutorial_before_the_last_one(string passes, int practices)
    {
        var player = new RizUruRezePlayer(task.Host, byTouch: true);
        // Each section fails in its own way unless it is the one to pass: the first does nothing,
        // the second answers rightly after 900 ms, which is later than the 800 ms of a practice,
        // and later ones answer wrongly. This also goes for the game, whose answers don't matter
        // here.
        player.Think = section => $"{section}" == passes ? (true, 0.5) : section == 0 ? null : section == 1 ? (true, 0.9) : (false, 0.5);
        task.Play(player.Play, new RizUruRezeStageInfo { NumberOfTrials = 5 });
        Assert.Equal(practices + 1, TaskHost.Logs("TovraRizUruReze").Length);
        // One showing of the tutorial has three pages with these texts. Six mean that it was shown
        // again, which happens only before a third practice.
        Assert.Equal(practices > 2 ? 6 : 3, player.Pages.Count(page => page.Contains("read “") || page.Contains("The word changes")));
        // There is one value for each practice and a last one for the game, which tells whether
        // any practice was passed. For "1" that is false, true, true, and for "never" four times
        // false.
        Assert.Equal(
            [.. Enumerable.Range(0, practices).Select(i => $"{i}" == passes), passes != "never"],
            TaskHost.Records("BatteryLog").Select(record => record!["PracticeApproved"]!.GetValue<bool>()));
    }

    [Fact]
    public void Who_ends_the_practice_goes_on_to_the_game()
    {
        var player = new RizUruRezePlayer(task.Host, byTouch: false);
        task.Begin(new RizUruRezeStageInfo { NumberOfTrials = 10 });
        // Act comes back only when the stimulus is gone, so three trials are complete when the
        // button is pressed.
        player.PlayUntil(() => player.Diary.Count == 3);
        task.Host.Press("End practice");
        player.Play();
        Assert.Equal(
            ["StartingWindow Incomplete", "Real Successful"],
            TaskHost.Records("BatteryLog").Select(record => $"{record!["Key"]} {record["FinishStatus"]}"));
        // The practice that was broken off keeps its log with the three trials played, and the
        // game still has all ten.
        Assert.Equal([3, 10], TaskHost.Logs("TovraRizUruReze").Select(log => log.Count));
    }

    [Fact]
    public void Each_trial_is_on_the_disk_before_the_next_begins()
    {
        var player = new RizUruRezePlayer(task.Host, byTouch: false);
        task.Begin(new RizUruRezeStageInfo { NumberOfTrials = 10, EnablePractice = false });
        player.PlayUntil(() => player.Diary.Count == 4);
        var log = Directory.GetFiles(Path.Combine(Folders.Data, "Logs"), "*_TovraRizUruReze_*", SearchOption.AllDirectories).Single();
        // The game is still running and has its log open, so the file must be opened with leave
        // for others to write, or opening it could fail.
        using var file = new FileStream(log, FileMode.Open, FileAccess.Read, FileShare.ReadWrite);
        // Splitting at the field's name gives one piece more than there are records.
        Assert.Equal(4, new StreamReader(file).ReadToEnd().Split("\"TrialNumber\"").Length - 1);
    }

    [Fact]
    public void Other_keys_spoil_a_trial_and_it_comes_again()
    {
        var player = new RizUruRezePlayer(task.Host, byTouch: false);
        task.Begin(new RizUruRezeStageInfo { NumberOfTrials = 6, EnablePractice = false });
        player.PlayUntil(() => task.Host.Find("RizUruRezeTask").Find("Stimulus") is not null);
        // The two keys are pressed in one trial and make one spoiled record, not two, as the
        // single -1 below shows.
        task.Host.PressKey(Key.LeftAlt);
        task.Host.PressKey(Key.X);
        Assert.True(task.Host.Shows("only the keys of the game"));
        task.Host.PressKey(Key.Enter);
        task.Host.Run(0.2);
        Assert.False(task.Host.Shows("only the keys of the game"));
        player.Play();
        var trials = TaskHost.Records("TovraRizUruReze");
        // Right and wrong answers, 0 and 1, both become 0, so that only the spoiled trial stands
        // out with -1. Six trials and the spoiled one make seven records.
        Assert.Equal([-1, .. Enumerable.Repeat(0, 6)], trials.Select(record => Math.Min(0, record!["answerIndex"]!.GetValue<int>())));
        // The spoiled trial comes again at the end, after the other five, with the same picture.
        Assert.Equal(Picture(0), Picture(6));
        // The rule changes three times in six trials, so the first one is a switch when it comes again.
        Assert.Equal(
            trials.Zip(trials.Skip(1), (one, next) => $"{one!["correctAnswerType"]}" != $"{next!["correctAnswerType"]}"),
            trials.Skip(1).Select(record => (bool)record!["isASwitch"]!));

        // These fields are picked by their position in the record, so a field put in before them
        // in the log changes what is compared.
        string Picture(int trial) => string.Join(' ', trials[trial]!.AsObject().Skip(5).Take(3));
    }

    /// <summary>Whoever is back in time has missed nothing.</summary>
    [Theory]
    [InlineData(0.1, false)]
    [InlineData(5, true)]
    public void Who_leaves_while_the_rule_shows_is_told_if_they_miss_the_trial(double seconds, bool isTold)
    {
        var player = new RizUruRezePlayer(task.Host, byTouch: false);
        task.Begin(new RizUruRezeStageInfo { NumberOfTrials = 6, EnablePractice = false });
        // The first trial is over and the cue of the second shows, but not yet its stimulus.
        player.PlayUntil(() => player.Diary.Count == 1 && task.Host.Scenes.Find("Cue") is not null);
        task.Host.LeaveWindow(seconds);
        Assert.Equal(isTold, task.Host.Shows("You left the game"));
        if (isTold) task.Host.PressKey(Key.Enter);
        player.Play();
        // Who was away for 5 seconds has one record more, for the trial that was missed and comes
        // again. After a tenth of a second the same trial simply goes on.
        Assert.Equal(isTold ? 7 : 6, TaskHost.Records("TovraRizUruReze").Count);
    }

    [Fact]
    public void Who_presses_twice_what_leads_on_has_pressed_no_wrong_key()
    {
        var player = new RizUruRezePlayer(task.Host, byTouch: false);
        task.Begin(new RizUruRezeStageInfo { EnablePractice = false });
        player.PlayUntil(() => task.Host.Shows("Ready? Now for real!"));
        // The first Enter leads on from the page, and the second comes half a second later, when
        // the game has already begun. It must not count as a wrong key.
        task.Host.PressKeyAfter(4, Key.Enter);
        task.Host.PressKeyAfter(0.5, Key.Enter);
        Assert.False(task.Host.Shows("only the keys of the game"));
        player.PlayUntil(() => task.Host.Scenes.Find("Stimulus") is not null);
        // The same key does count while a stimulus shows, so Enter isn't simply ignored.
        // Afterwards a double press that closes the warning has to be forgiven just as on the
        // page.
        task.Host.PressKey(Key.Enter);
        Assert.True(task.Host.Shows("only the keys of the game"));
        task.Host.PressKeyAfter(3, Key.Enter);
        task.Host.PressKeyAfter(0.5, Key.Enter);
        Assert.False(task.Host.Shows("only the keys of the game"));
    }

    /// <summary>Nobody answers within 150 ms.</summary>
    [Fact]
    public void An_answer_that_was_guessed_doesnt_count()
    {
        var player = new RizUruRezePlayer(task.Host, byTouch: true);
        // Think is asked before the trial enters the diary, so a count of 2 means the third trial.
        // Its 140 ms are under the limit of 150.
        player.Think = _ => (true, player.Diary.Count == 2 ? 0.14 : 0.3);
        task.Play(player.Play, new RizUruRezeStageInfo { NumberOfTrials = 5, EnablePractice = false });
        Assert.Equal(6, player.Diary.Count);
        // The guessed trial comes again after the others with the same section, rule, picture and
        // button. Only the time differs.
        Assert.Equal(player.Diary[2] with { Seconds = 0.3 }, player.Diary[5]);
    }

    [Fact]
    public void Who_hammers_on_the_buttons_is_told()
    {
        var player = new RizUruRezePlayer(task.Host, byTouch: true);
        task.Begin(new RizUruRezeStageInfo { EnablePractice = false });
        player.PlayUntil(() => player.Diary.Count == 1);
        // The first trial was answered as usual. What brings up the warning is these two taps,
        // 0.15 s apart.
        for (var i = 0; i < 2; i++) task.Host.PressAfter(0.15, "Left");
        Assert.True(task.Host.Shows("Please tap only once"));
    }

    [Fact]
    public void Every_number_of_trials_has_an_order_that_keeps_to_the_rules()
    {
        foreach (var number in TrialCounts.Tried)
        {
            // This gives 0, 4 or 8 trials by color before the mixed ones; 10 trials, for example,
            // get 10 % 3 * 4 = 4.
            var settings = new RizUruRezeStageInfo { NumberOfTrials = number, NumberOfColorOnlyTrials = number % 3 * 4 };
            Assert.Null(settings.FindFault());
            // A seed may lead to no order, so they are tried in turn. If none led to one, First
            // would throw and the test would fail.
            var order = RuleOrder.Seeds.Select(seed => RuleOrder.Find(settings, new(seed))).First(found => found is not null)!;
            var mixed = order[settings.NumberOfColorOnlyTrials..];
            Assert.Equal(number, mixed.Length);
            Assert.All(order[..settings.NumberOfColorOnlyTrials], trial => Assert.Equal(Rule.Color, trial.Rule));
            // Half of the trials, rounded down, are switches: 3 of 6 and 2 of 5. With color trials
            // in front this isn't counted, since the step from the last of them into the mixed
            // ones lies outside these pairs.
            if (settings.NumberOfColorOnlyTrials == 0) Assert.Equal(number / 2, mixed.Zip(mixed.Skip(1)).Count(pair => pair.First.Rule != pair.Second.Rule));
            for (var i = 3; i < number; i++)
            {
                // Four trials in a row, ending with trial i. They may share neither one answer nor
                // one rule throughout, and the last three of them may not all show the same
                // picture.
                var run = mixed[(i - 3)..(i + 1)];
                Assert.True(run.DistinctBy(trial => trial.Answer).Count() > 1 && run.DistinctBy(trial => trial.Rule).Count() > 1);
                Assert.True(run[1..].DistinctBy(trial => (trial.Glyph, trial.Color)).Count() > 1);
            }
            // In each full round of 40, shape and color have the same index in 8 trials. A shorter
            // round at the end is left out, because a fifth of it needn't be a whole number.
            foreach (var round in mixed.Chunk(40).Where(round => round.Length == 40))
                Assert.Equal(8, round.Count(trial => (int)trial.Glyph == (int)trial.Color));
        }
    }
}
