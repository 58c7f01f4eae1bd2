/*
 * Plays the UFO task in a headless host with a scripted player and checks the logs and pages it
 * leaves. A test can set the player's Think, which gives a delay in seconds or null for no press;
 * it then hands task.Play the player and the stage's settings, and reads the outcome through
 * TaskHost.Logs. A practice leaves a log of its own before the game's, so the number of logs tells
 * how often somebody practised. The last test plays nothing and asks the settings and the trial
 * order directly. xUnit makes a new instance for each test case, so each has its own TaskHost.
 */
using Brisel.Shell;
using Brisel.Testing;
using Halvard.Tovra.Rir;
using Quarl.Host;

namespace Halvard.Tovra.Tests;

public sealed class RirTests : IDisposable
{
    private readonly TaskHost task = new(StageKind.Of<UFOStageInfo, RirGame>());

    public void Dispose() => task.Dispose();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Its_logs_hold_what_the_player_saw_and_did(bool byTouch)
    {
        var player = new RirPlayer(task.Host, byTouch);
        var falls = 0;
        // Because of the short circuit, falls goes up on falling trials alone, and each eighth of
        // them gets a wrong press. The delay grows with the count, to 0.33 s at the eighth fall,
        // so that records in the wrong order would show up in the times.
        player.Think = (_, rises) => rises || ++falls % 8 == 0 ? 0.25 + falls * 0.01 : null;
        task.Play(player.Play, new UFOStageInfo());
        var logs = TaskHost.Logs("TovraUfo");
        Assert.Equal(2, logs.Length);
        for (var section = 0; section < 2; section++)
        {
            // Both sides become strings of target, press and milliseconds. A trial without a press
            // counts as 0 ms in the diary, so the log has to hold 0 there too and not leave the
            // time out.
            Assert.Equal(
                player.Diary.Where(memory => memory.Section == section)
                    .Select(memory => $"{memory.Rises} {memory.Seconds is not null} {(memory.Seconds ?? 0) * 1000:0}"),
                logs[section].Select(record =>
                    $"{record!["isTarget"]!.GetValue<bool>()} {record["buttonPressed"]!.GetValue<bool>()} {record["responseTime"]}"));
            Assert.Equal(32, logs[section].Count(record => record!["isTarget"]!.GetValue<bool>()));
        }
        Assert.Empty(task.Host.Problems);
    }

    /// <summary>Of five trials four rise, and one falls.</summary>
    [Theory]
    [InlineData(true, false, 1)]
    [InlineData(true, true, 3)]
    [InlineData(false, false, 3)]
    public void A_practice_is_passed_by_who_presses_and_holds_back(bool pressesRising, bool pressesFalling, int practices)
    {
        // With 5 trials at 0.8, who presses when the rocket rises and holds back at the one that
        // falls needs one practice. Who always presses, or never does, goes through three and is
        // then let into the game all the same, which makes four logs.
        var player = new RirPlayer(task.Host, byTouch: false)
        {
            Think = (_, rises) => (rises ? pressesRising : pressesFalling) ? 0.4 : null,
        };
        task.Play(player.Play, new UFOStageInfo { NumberOfTrials = 5, TargetFrequency = 0.8 });
        Assert.Equal(practices + 1, TaskHost.Logs("TovraUfo").Length);
    }

    [Theory]
    [InlineData(0.4, "Your score: ")]
    [InlineData(null, "You kept going to the very end!")]
    public void Nobody_is_told_of_a_score_below_zero(double? seconds, string message)
    {
        var player = new RirPlayer(task.Host, byTouch: false) { Think = (_, rises) => rises ? seconds : null };
        task.Play(player.Play, new UFOStageInfo { NumberOfTrials = 5, EnablePractice = false });
        // The last page is the one that counts: it either names a score or, for somebody who never
        // pressed, has a sentence without one.
        Assert.Contains(message, player.Pages[^1]);
    }

    [Fact]
    public void Whoever_always_presses_too_early_is_told_and_comes_to_the_end()
    {
        var player = new RirPlayer(task.Host, byTouch: false) { Think = (_, _) => 0.1 };
        var warnings = 0;
        task.Play(
            () =>
            {
                // PlayUntil may come back without a dialog, and then the loop asks again whether
                // the battery still runs. Each warning has to be closed with Ok, or the game
                // wouldn't go on.
                while (BatteryManager.IsRunning)
                {
                    player.PlayUntil(() => ModalDialog.IsShown);
                    if (!ModalDialog.IsShown) continue;
                    Assert.True(task.Host.Shows("Please look at the picture first"));
                    task.Host.Press("Ok");
                    warnings++;
                }
            },
            new UFOStageInfo { NumberOfTrials = 10, EnablePractice = false });
        // Each of the 10 trials is spoiled twice and repeated, and the third time it is kept,
        // which makes 30 records: 20 repeated and 10 kept. The warnings are one fewer than the
        // records.
        Assert.Equal(29, warnings);
        Assert.Equal(
            ["Repeated 20", "Kept 10"], TaskHost.Logs("TovraUfo").Single().CountBy(record => $"{record!["Spoiled"]}").Select(part => $"{part.Key} {part.Value}"));
    }

    /// <summary>It flashes up for a tenth of a second. Nobody misses it because they have just read a question.</summary>
    [Fact]
    public void Whoever_was_interrupted_has_a_pause_before_the_symbol_comes_again()
    {
        var player = new RirPlayer(task.Host, byTouch: false);
        task.Play(
            () =>
            {
                // Two trials are in the diary and a symbol is up, so this stops in the third trial
                // before the player has reacted to it.
                player.PlayUntil(() => player.Diary.Count == 2 && task.Host.Scenes.Find("Symbol") is not null);
                task.Host.Press("Quit");
                task.Host.Run(5);
                task.Host.PressKey(Key.Enter);
                // The player looks away for half a second after coming back. A symbol that came at
                // once would be gone by then, and its record would have no press.
                task.Host.Run(0.5);
                player.Play();
            },
            new UFOStageInfo { NumberOfTrials = 5, TargetFrequency = 1, EnablePractice = false });
        Assert.Equal([true, true, true, true, true], TaskHost.Logs("TovraUfo").Single().Select(record => (bool)record!["buttonPressed"]!));
    }

    [Fact]
    public void Where_nothing_falls_nobody_has_to_hold_back()
    {
        // At a frequency of 1 no rocket falls, so nothing could show that the player holds back.
        // Two logs mean that the first practice was passed nevertheless.
        task.Play(new RirPlayer(task.Host, byTouch: false).Play, new UFOStageInfo { NumberOfTrials = 5, TargetFrequency = 1 });
        Assert.Equal(2, TaskHost.Logs("TovraUfo").Length);
    }

    /// <summary>Two of each ten.</summary>
    [Fact]
    public void Where_targets_are_rare_they_are_spread_and_the_game_is_about_staying_alert()
    {
        task.Play(new RirPlayer(task.Host, byTouch: false).Play, new UFOStageInfo { TargetFrequency = 0.2, EnablePractice = false });
        var trials = TaskHost.Logs("TovraUfo").Single();
        // Counting in blocks of ten finds targets that are bunched together, which a total over
        // the whole game wouldn't.
        Assert.All(trials.Chunk(10), part => Assert.Equal(2, part.Count(record => record!["isTarget"]!.GetValue<bool>())));
        Assert.Equal("ZAZA_SUSTAINED", $"{TaskHost.Logs("BatteryLog").Single().Single(record => $"{record!["StageType"]}" == "TovraUfo")!["gameType"]}");
        Assert.All([0.05, 0], frequency => Assert.NotNull(new UFOStageInfo { TargetFrequency = frequency }.FindFault()));
    }

    [Fact]
    public async Task Every_number_of_trials_has_an_order_or_is_refused_by_name()
    {
        foreach (var number in TrialCounts.Tried)
        {
            Assert.Null(new UFOStageInfo { NumberOfTrials = number }.FindFault());
            foreach (var frequency in new[] { 0.4, 0.65, 0.9 })
            {
                var settings = new UFOStageInfo { NumberOfTrials = number, TargetFrequency = frequency };
                // A combination that can't be done has to be refused with a message that names the
                // setting. One that isn't refused must yield an order of just the length asked
                // for.
                if (settings.FindFault() is { } fault) Assert.Contains("Target Frequency", fault.Message);
                else Assert.Equal(number, (await TrialOrder.Find(numbers => TargetOrder.Find(settings, numbers), TrialOrder.AnySeed)).Length);
            }
        }
        Assert.Equal("RIR Task", new UFOStageInfo().DisplayText);
        // The loop would also pass if no combination were ever refused, so one that must be is
        // checked by itself.
        Assert.NotNull(new UFOStageInfo { NumberOfTrials = 44, TargetFrequency = 0.65 }.FindFault());
    }
}
