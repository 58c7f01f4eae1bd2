/*
 * Lets a device upload to a small local server whose answers the test controls, and checks what
 * the pages say and where the files end up. The replies read a variable of the test, so a changed
 * status holds for the next request, and a task or semaphore can hold answers back. Logs wait in
 * the user's staging folder and are in the permanent one once they have been accepted. Tests that
 * depend on the program's own retries set FrameSeconds to 1, so its time passes quickly.
 */
using Brisel.Shell;
using Brisel.Tasks.Cognitive.Tests;
using Brisel.Tasks.Paper;
using Halvard.Tovra.Rir;
using Halvard.Tovra.Tests;
using Quarl.Data;
using Quarl.Data.Tests;
using Quarl.Host;
using Quarl.IO;
using Quarl.Utility;
using Quarl.Web;

namespace Brisel.EndToEnd;

/// <summary>A study whose server refuses every log, until somebody who looks after the device has seen it.</summary>
public sealed class UploadTests
{
    [Fact]
    public void Whoever_looks_after_the_device_sees_that_uploads_fail_and_sends_them_again()
    {
        var status = 403;
        // Holds back both first answers, so the page can be seen while records are on their way.
        // Once it is set, later requests are answered without waiting.
        var answering = new TaskCompletionSource();
        using var server = new LocalServer(async _ =>
        {
            await answering.Task;
            return new Reply(status);
        });
        using var device = new NewDevice(1280, 800);
        var host = device.Host;
        device.Press("Unlock");
        Users.Create("Ada");
        PlayerData.LogIn("Ada");
        Administrator.LogIn();
        SettingsStore.SetSetting("PushLogs", true);
        SettingsStore.SetSetting("DeviceApplicationAPIEndpoint", server.Url);

        device.Press("Which Way - Arrows", "Start");
        new FlankerParticipant(host).Play();
        host.Await(() => server.Requests.Count == 2);
        device.Press("Settings", "Uploads");
        host.Await(() => host.Shows("Records are on their way. Keep Brisel open."));
        device.Press("← Back");
        // Whoever presses "Try again" is faster than the program, which does it by itself after some seconds. One answer may come long after the other.
        host.FrameSeconds = 1e-6;
        answering.SetResult();
        // The message alone isn't enough: one log may still be in use by its upload. Only when no
        // file is reserved can Try again take up both.
        host.Await(() => host.Shows("2 records wait to be uploaded")
            && !Directory.GetFiles(LogDirectories.UserStagingDirectory("Ada")).Any(ReservedFiles.IsFileReserved));
        host.FrameSeconds = 1 / 60.0;
        // The log is JSON inside a string of the request's JSON, so its quotes arrive with
        // backslashes before them.
        Assert.All(server.Requests, log => Assert.Contains(@"\""Battery\"":\""Which Way - Arrows\""", log.Body));
        device.Press("Settings", "Uploads");
        Assert.True(host.Shows("403"));

        // The reply reads status when it answers, so the server accepts from here on without a
        // restart.
        status = 200;
        device.Press("Try again");
        host.Await(() => host.Shows("All new records have been uploaded"));
        Assert.Equal(2, Directory.GetFiles(LogDirectories.UserPermanentDirectory("Ada")).Length);
        device.Press("← Back");
        Assert.False(host.Shows("to be uploaded"));
    }

    /// <summary>They go one after the other, which takes hours on a slow line.</summary>
    [Fact]
    public void While_recordings_are_on_their_way_the_page_says_so_until_the_last_has_arrived()
    {
        // Starts at 0, so no request is answered before a Release, and each Release lets one
        // through.
        using var answers = new SemaphoreSlim(0);
        using var server = new LocalServer(async _ =>
        {
            await answers.WaitAsync();
            return new Reply(200);
        });
        using var device = new NewDevice(1280, 800);
        Administrator.Unlock();
        SettingsStore.SetSetting("PushLogs", true);
        SettingsStore.SetSetting("DeviceApplicationAPIEndpoint", server.Url);
        for (var i = 0; i < 3; i++) File.WriteAllBytes(Path.Combine(LogDirectories.UserPermanentDirectory("Default"), $"{i}.ogg"), new byte[1_100_000]);

        device.Press("Settings", "Uploads", "Send all records");
        for (var sent = 1; sent <= 3; sent++)
        {
            // The count is exactly sent because the next recording starts only after the answer to
            // the one before. The message has to be there each time, also for the third.
            device.Host.Await(() => server.Requests.Count == sent && device.Host.Shows("Records are on their way. Keep Brisel open."));
            answers.Release();
        }
        device.Host.Await(() => device.Host.Shows("All records have been uploaded"));
    }

    [Fact]
    public void After_an_outage_logs_arrive_by_themselves_but_not_while_somebody_takes_part()
    {
        // 503 first makes the log wait, and 200 later shows that only the running battery holds it
        // back.
        var status = 503;
        using var server = new LocalServer(_ => new Reply(status));
        using var device = new NewDevice(1280, 800);
        var host = device.Host;
        device.Press("Unlock");
        Administrator.LogIn();
        SettingsStore.SetSetting("PushLogs", true);
        SettingsStore.SetSetting("DeviceApplicationAPIEndpoint", server.Url);
        var battery = new BatteryInfo("Tried", new BreakStageInfo { BreakDuration = 10_000 });
        BatteryManager.RunBattery(battery);
        host.Run(1);
        BatteryManager.AbortBattery();
        host.Await(() => host.Shows("to be uploaded"));

        BatteryManager.RunBattery(battery);
        status = 200;
        // Counted after the server has recovered. If a try were made during the next 60 seconds,
        // it would succeed and raise the number.
        var tries = server.Requests.Count;
        // One frame is now a second, so the 60 seconds take only 60 frames.
        host.FrameSeconds = 1;
        host.Run(60);
        Assert.Equal(tries, server.Requests.Count);
        BatteryManager.AbortBattery();
        // An empty staging folder shows that the logs of both runs have gone, without anybody
        // pressing a button.
        host.Await(() => Directory.GetFiles(LogDirectories.UserStagingDirectory("Default")).Length == 0);
        host.Await(() => !host.Shows("to be uploaded"));
    }

    [Fact]
    public void What_waits_since_the_last_run_goes_to_a_server_that_is_set_only_now()
    {
        using var server = new LocalServer(_ => new Reply(200));
        using var first = new NewDevice(1280, 800);
        Administrator.Unlock();
        SettingsStore.SetSetting("PushLogs", true);
        BatteryManager.RunBattery(new BatteryInfo("Tried", new BreakStageInfo { BreakDuration = 10_000 }));
        first.Host.Run(1);
        BatteryManager.AbortBattery();
        // Uploads are on but there is no address, so the log stays and the program reports a
        // problem.
        first.Host.Await(() => first.Host.Problems.Any(problem => $"{problem}".Contains("No server address is set.")));

        // Starts on the same data folder, so it finds the log that the first device left there.
        using var second = new NewDevice(1280, 800, Folders.Data);
        second.Host.Await(() => second.Host.Shows("1 record waits to be uploaded"));
        Administrator.LogIn();
        SettingsStore.SetSetting("DeviceApplicationAPIEndpoint", server.Url);
        second.Host.FrameSeconds = 1;
        second.Host.Await(() => Directory.GetFiles(LogDirectories.UserPermanentDirectory("Default")).Length == 1);
    }

    /// <summary>Nothing else has to happen first: it may be the last one of the study.</summary>
    [Fact]
    public void A_log_that_a_backup_reads_when_it_is_complete_arrives_by_itself()
    {
        using var server = new LocalServer(_ => new Reply(200));
        using var device = new NewDevice(1280, 800);
        Administrator.Unlock();
        SettingsStore.SetSetting("PushLogs", true);
        SettingsStore.SetSetting("DeviceApplicationAPIEndpoint", server.Url);
        var log = Path.Combine(LogDirectories.UserStagingDirectory("Default"), "Default_000.jsons");
        File.WriteAllText(log, "{}\n");
        // FileShare.Read lets others read the log but not change it, as a backup would. The upload
        // has to end without a request while the file is held.
        using (File.Open(log, FileMode.Open, FileAccess.Read, FileShare.Read))
        {
            var sent = LogFilesTos3.SendFile(new("Default"), log, "Brisel");
            device.Host.Await(() => sent.IsCompleted);
        }
        Assert.Empty(server.Requests);
        device.Host.FrameSeconds = 1;
        // The file leaves its place only after it has been sent, so its absence shows that the
        // program tried again by itself.
        device.Host.Await(() => !File.Exists(log));
    }

    /// <summary>Uploads of logs are off, and even so game sessions go to the study's database.</summary>
    [Fact]
    public void Game_sessions_that_a_database_refuses_are_told_apart_from_logs()
    {
        var answer = new TaskCompletionSource<int>();
        answer.SetResult(401);
        // Looks up answer anew for each request. A finished source answers at once, and a new one
        // holds the requests that come after it.
        using var server = new LocalServer(async _ => new Reply(await answer.Task, "{}"));
        using var device = new NewDevice(1280, 800);
        var host = device.Host;
        device.Press("Unlock");
        Administrator.LogIn();
        SettingsStore.SetSetting("GamesDatabase", server.Url);
        BatteryManager.RunBattery(new BatteryInfo("Tried", new UFOStageInfo { NumberOfTrials = 5, TargetFrequency = 0.8 }));
        host.Run(1);
        new RirPlayer(host, byTouch: false).Play();
        host.Await(() => host.Shows("2 game sessions wait to be uploaded since"));

        // The program tries again by itself, also just when somebody opens the page.
        answer = new();
        // The source is replaced first and a new request awaited then, so at least one is held
        // when the page is opened and shows that sessions are on their way.
        var tries = server.Requests.Count;
        host.Await(() => server.Requests.Count > tries);
        device.Press("Settings", "Uploads");
        host.Await(() => host.Shows("Game sessions are on their way. Keep Brisel open."));
        answer.SetResult(401);
        host.Await(() => host.Shows("Send the game sessions"));
        Assert.True(host.Shows("The database refuses them with status 401. Is its key right?"));
        Assert.True(host.Shows("Uploads are switched off."));

        // Each try asks at least once for each session.
        var button = host.Find("Send the game sessions");
        tries = server.Requests.Count;
        host.Await(() => server.Requests.Count > tries + 4);
        // Same compares the object, not its text: at least five further requests must not have
        // made the page build a new button, which somebody might just be pressing.
        Assert.Same(button, host.Find("Send the game sessions"));
        // The new source has to be there before the press, so the requests that follow it wait for
        // the 200 and don't get another 401.
        answer = new();
        device.Press("Send the game sessions");
        answer.SetResult(200);
        // Without its first letter the text matches both Game sessions and game sessions, so
        // neither spelling may be left on the page.
        host.Await(() => !host.Shows("Sending") && !host.Shows("ame session"));
        device.Press("← Back");
        Assert.False(host.Shows("to be uploaded"));
    }

    [Fact]
    public void What_was_said_goes_to_the_server_as_soon_as_it_is_whole()
    {
        using var server = new LocalServer(_ => new Reply(200));
        using var device = new NewDevice(1280, 800);
        var host = device.Host;
        Administrator.Unlock();
        SettingsStore.SetSetting("PushLogs", true);
        SettingsStore.SetSetting("DeviceApplicationAPIEndpoint", server.Url);

        BatteryManager.RunBattery(new BatteryInfo("Tried", new WordListRecallStageInfo { ShowDoneButtonDelay = 1 }));
        host.Run(1);
        // Nothing may be sent while the recording is still being made; its request is looked for
        // only after Continue.
        Assert.Empty(server.Requests);
        host.RunUntil(() => host.Shows("Continue"));
        host.Press("Continue");
        // Reads the folder at each call, so Await sees the file as soon as it is there.
        string[] Recordings() => Directory.GetFiles(LogDirectories.UserPermanentDirectory("Default"), "*_Recording_*.ogg");
        host.Await(() => Recordings().Length == 1);
        Assert.Single(server.Requests, request => request.Body.Contains($"\"file_name\":\"{Path.GetFileName(Recordings()[0])}\""));
    }
}
