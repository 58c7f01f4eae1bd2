/*
 * Plays whole games against a server that plays the database, and checks which sessions arrive
 * there, when and under whose name. The server keeps what it is sent in records by path, while
 * troubles and unanswered make it fail on purpose. Sessions not yet delivered lie as files in the
 * GameSessions folder, which Waiting lists, so an empty Waiting together with the right Records
 * means that all has arrived. Delivery goes on while the host runs; the tests therefore wait with
 * task.Host.Await, or run the host for some seconds to show that nothing is sent.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Testing;
using Halvard.Tovra.RaradovoDedaz;
using Halvard.Tovra.Rir;
using Halvard.Tovra.RizUruReze;
using Quarl.Data;
using Quarl.Data.Tests;
using Quarl.Host;
using Fault = Quarl.Data.Tests.Fault;

namespace Halvard.Tovra.Tests;

/// <summary>Games of a study with a database that isn't always there.</summary>
public sealed class SyncBufferTests : IDisposable
{
    private readonly TaskHost task = new(
        StageKind.Of<RizUruRezeStageInfo, RizUruRezeGame>(), StageKind.Of<UFOStageInfo, RirGame>(),
        StageKind.Of<RaradovoDedazStageInfo, RaradovoDedazGame>());

    /// <summary>
    /// Gets its value in the constructor, since its handler uses the instance's fields, which a
    /// field initializer can't do.
    /// </summary>
    private readonly LocalServer server;

    /// <summary>What the database holds, by the path of each record.</summary>
    private readonly Dictionary<string, JsonObject> records = [];

    /// <summary>What happens to the next requests.</summary>
    private readonly Queue<Reply> troubles = new();

    /// <summary>The section whose session gets no answer.</summary>
    private string? unanswered;

    public SyncBufferTests()
    {
        server = new(request =>
        {
            // This is checked before the lock and before troubles, so a silent request neither
            // holds up the others nor uses up a trouble meant for them.
            if (unanswered is not null && request.Body.Contains($"\"{unanswered}\"")) return new(fault: Fault.Silence);
            // The server may answer while the test's own thread reads Records, and a dictionary
            // mustn't be changed during that.
            lock (records)
            {
                var trouble = troubles.TryDequeue(out var reply) ? reply : new(200, "{}");
                // With a status such as 503 or 401 nothing is stored. A 200 with a fault goes on
                // below, where the record is stored before the answer gets lost.
                if (trouble.Status != 200) return trouble;
                if (request.Method == "GET") return new(200, records.GetValueOrDefault(request.Path)?.ToJsonString() ?? "null");
                // Where the answer gets lost, the database has the record all the same.
                var record = records.TryGetValue(request.Path, out var known) ? known : records[request.Path] = [];
                // Fields are merged into what is there, so those that a request doesn't name stay.
                // Each value is cloned because a JsonNode can have only one parent.
                foreach (var (name, value) in JsonNode.Parse(request.Body)!.AsObject()) record[name] = value?.DeepClone();
                return trouble;
            }
        });
        SettingsStore.Declare(SuiteDatabase.Settings);
        Administrator.LogIn();
        SettingsStore.SetSetting("GamesDatabaseKey", "s3cret");
        SettingsStore.SetSetting("GamesDatabase", server.Url);
    }

    /// <summary>
    /// The folder needn't exist before a first session is kept, and GetFiles would throw then.
    /// </summary>
    private static string[] Waiting => Directory.Exists(Path.Combine(Folders.Data, "GameSessions"))
        ? Directory.GetFiles(Path.Combine(Folders.Data, "GameSessions"), "*", SearchOption.AllDirectories)
        : [];

    private JsonObject[] Records
    {
        get
        {
            // Sorted by when they were played, because requests may arrive in another order. The
            // array is made inside the lock, but the sessions in it are the stored objects
            // themselves.
            lock (records) return [.. records.Values.OrderBy(record => $"{record["timeGameplayedUtc"]}")];
        }
    }

    public void Dispose()
    {
        server.Dispose();
        task.Dispose();
    }

    [Fact]
    public void A_session_holds_what_the_logs_hold()
    {
        // The last argument counts all sessions so far, two for each game: practice and game.
        Play(new RizUruRezePlayer(task.Host, byTouch: false), new RizUruRezeStageInfo { NumberOfTrials = 10 }, 2);
        Play(new RirPlayer(task.Host, byTouch: true), new UFOStageInfo { NumberOfTrials = 5, TargetFrequency = 0.8 }, 4);
        Play(
            new RaradovoDedazPlayer(task.Host, byTouch: true),
            new RaradovoDedazStageInfo { TapTrialCount = 8, TntTrialCount = 12, TraceTrialCount = 2 }, 6);

        var sessions = Records;
        // By time of play, sessions 0 and 1 belong to the first game, 2 and 3 to the second, 4 and
        // 5 to the third. In each pair the practice comes first and is marked as partial.
        Assert.Equal(
            [
                "TASK_SWITCH_V2 StartingWindow Successful true true", "TASK_SWITCH_V2 Real Successful false false",
                "ZAZA_IMPULSIVE StartingWindow Complete true true", "ZAZA_IMPULSIVE Real Complete false false",
                "RUV StartingWindow Complete true true", "RUV Real Complete false false",
            ],
            sessions.Select(session =>
                $"{session["gameType"]} {session["Key"]} {session["FinishStatus"]} {session["is_partial"]} {session["PracticeApproved"]}"));
        Assert.Equal([false, false, true, true, true, true], sessions.Select(session => (bool)session["touchScreenEnabled"]!));

        // The number is where the game's two sessions start, so section 1 of TovraUfo is compared
        // with session 2 + 1 = 3.
        foreach (var (name, first) in new[] { ("TovraRizUruReze", 0), ("TovraUfo", 2) })
        {
            var logs = TaskHost.Logs(name);
            for (var section = 0; section < 2; section++) AssertSame(logs[section], sessions[first + section]["details"]!);
        }

        // This game writes cues and traces to two logs and marks each record with its condition.
        // The session instead puts them under a stage for each condition, so the logs are filtered
        // before they are compared.
        var cues = TaskHost.Logs("TovraRaradovoDedaz");
        var traces = TaskHost.Logs("TovraRaradovoDedazTrace");
        for (var section = 0; section < 2; section++)
        {
            var details = sessions[4 + section]["details"]!;
            AssertSame(Of(cues[section], "Tap Only"), details["discriminationOnlyStage"]!["discrimination"]!);
            AssertSame(Of(cues[section], "Tap & Trace"), details["discriminationAndTraceStage"]!["discrimination"]!);
            AssertSame(Of(traces[section], "Tap & Trace"), details["discriminationAndTraceStage"]!["trace"]!);
            AssertSame(Of(traces[section], "Trace Only"), details["traceOnlyStage"]!["trace"]!);
        }

        static IEnumerable<JsonNode?> Of(JsonArray log, string condition) => log.Where(record => $"{record!["Condition"]}" == condition);

        static void AssertSame(IEnumerable<JsonNode?> log, JsonNode details)
        {
            // Two empty lists would be equal, so a wrong condition or name could pass unseen
            // without this.
            Assert.NotEmpty(log);
            // Three fields are in the log alone and are left out. Sorting by whether the field is
            // samples moves that one to the end and keeps the others in order, because OrderBy is
            // stable. The order of the fields therefore counts, as well as their values.
            Assert.Equal(
                log.Select(record => string.Join('\n', record!.AsObject().Where(field => field.Key is not ("Condition" or "meanAbsError" or "NotMeasured"))
                    .OrderBy(field => field.Key == "samples").Select(field => $"{field.Key} {field.Value?.ToJsonString()}"))),
                details.AsArray().Select(trial => string.Join('\n', trial!.AsObject().Select(field => $"{field.Key} {field.Value?.ToJsonString()}"))));
        }
    }

    [Fact]
    public void What_a_database_refuses_or_a_line_loses_arrives_once_and_in_its_own_study()
    {
        // The first five requests go wrong: two with 503, one stored without an answer, one with
        // 401 and one stored with its answer cut off. The sender can't tell a lost answer from a
        // lost request and has to send again.
        foreach (var trouble in new Reply[] { new(503), new(503), new(200, "", Fault.HangUp), new(401), new(200, "{}", Fault.CutAnswer) })
        {
            troubles.Enqueue(trouble);
        }
        Play(new RirPlayer(task.Host, byTouch: false), new UFOStageInfo { NumberOfTrials = 5, TargetFrequency = 0.8 }, 0);
        Assert.NotEmpty(Waiting);
        // The study changes while sessions still wait. They must go to the one in which they were
        // played, as the paths below show.
        SettingsStore.SetSetting("GamesDatabaseVersion", "next_study");
        task.Host.Await(() => Waiting.Length == 0);
        Assert.Equal(["StartingWindow 5", "Real 5"], Records.Select(session => $"{session["Key"]} {session["details"]!.AsArray().Count}"));
        // Five requests that failed and one good one for each of the two sessions. A repeat goes
        // to the same path, so it replaces the record and doesn't add another.
        Assert.Equal(7, server.Requests.Count);
        Assert.All(server.Requests, request => Assert.StartsWith("/versions/standard__brisel01/sessions/default/", request.Path));
        Assert.All(Records, session => Assert.False(session.ContainsKey(SessionRecord.Version)));
        // No file but the one named services may contain the key, and that includes the sessions
        // that waited.
        Assert.Empty(
            from file in Directory.GetFiles(Folders.Data, "*", SearchOption.AllDirectories)
            where Path.GetFileName(file) != "services" && File.ReadAllText(file).Contains("s3cret")
            select file);
    }

    /// <summary>What was on the disk at the crash is a copy here, from which another start goes on.</summary>
    [Fact]
    public async Task A_crash_in_mid_game_leaves_an_incomplete_session_which_the_complete_one_replaces()
    {
        var player = new RirPlayer(task.Host, byTouch: false);
        task.Begin(new UFOStageInfo { EnablePractice = false, NumberOfTrials = 5, TargetFrequency = 0.8 });
        // Four of five trials are over and the game goes on running, so the copy holds a session
        // that nobody has closed.
        player.PlayUntil(() => player.Diary.Count == 4);
        var copy = Directory.CreateTempSubdirectory("brisel-");
        try
        {
            foreach (var file in Directory.GetFiles(Folders.Data, "*", SearchOption.AllDirectories))
            {
                var place = Path.Combine(copy.FullName, Path.GetRelativePath(Folders.Data, file));
                Directory.CreateDirectory(Path.GetDirectoryName(place)!);
                File.Copy(file, place);
            }
            // The new host is disposed when this returns, before its folder is deleted.
            await StartAgain(copy.FullName);
        }
        finally
        {
            copy.Delete(recursive: true);
        }
        // Sent from the copy, by the second start. The first game is still in its fourth trial's
        // aftermath and knows nothing of it.
        Assert.Equal(["Incomplete true 4"], Records.Select(Describe));

        player.Play();
        task.Host.Await(() => Waiting.Length == 0);
        // There is still one record, now with all five trials: the finished session went to the
        // same path as the incomplete one.
        Assert.Equal(["Complete false 5"], Records.Select(Describe));

        static string Describe(JsonObject session) =>
            $"{session["FinishStatus"]} {session["is_partial"]} {session["details"]!.AsArray().Count}";

        // What it changes of the surroundings ends with it.
        static async Task StartAgain(string folder)
        {
            using var next = new HeadlessHost(dataFolder: folder);
            SettingsStore.Declare(SuiteDatabase.Settings);
            SyncBuffer.Initialize();
            // Waiting looks in the folder of the host that is current, which is the copy here.
            next.Await(() => Waiting.Length == 0);
            // Nothing is waited for; the await is there for the async method. Such a method gives
            // its caller the old execution context back when it returns, so AsyncLocal values set
            // in it don't reach the test.
            await Task.CompletedTask;
        }
    }

    [Fact]
    public void Whoever_quits_leaves_an_incomplete_session_at_once()
    {
        var player = new RirPlayer(task.Host, byTouch: false);
        task.Begin(new UFOStageInfo { EnablePractice = false });
        player.PlayUntil(() => player.Diary.Count == 4);
        BatteryManager.AbortBattery();
        task.Host.Await(() => Records.Length == 1 && Waiting.Length == 0);
        Assert.Equal(["Incomplete"], Records.Select(session => $"{session["FinishStatus"]}"));
        // A session that was broken off also gets a time at which it ended.
        Assert.NotNull(Records[0]["sessionCompletedUtc"]);
    }

    [Fact]
    public void What_is_tried_at_the_desk_leaves_no_session()
    {
        BatteryManager.TestBattery(new BatteryInfo("Tried", new UFOStageInfo { EnablePractice = false, NumberOfTrials = 5 }));
        task.Host.Run(0.5);
        new RirPlayer(task.Host, byTouch: false).Play();
        // Ten seconds in which a session could be sent if there were one. The log is written as
        // usual, with its five trials.
        task.Host.Run(10);
        Assert.Equal(5, Assert.Single(TaskHost.Logs("TovraUfo")).Count);
        Assert.Empty(Waiting);
        Assert.Empty(server.Requests);
    }

    [Fact]
    public void What_was_played_under_anothers_name_arrives_under_the_players_own()
    {
        const string Place = "/versions/standard__brisel01", Key = ".json?auth=s3cret";
        // The name mia already belongs to somebody with another hash, so the sessions of this Mia
        // mustn't be put under it.
        records[$"{Place}/participants/mia{Key}"] = new() { ["passwordHash"] = "another's" };
        Users.Create("Mia");
        PlayerData.LogIn("Mia");
        new User { GamesMapDialogStage = MapStage.Playing }.Save();
        task.Play(new RirPlayer(task.Host, byTouch: false).Play, new UFOStageInfo { EnablePractice = false, NumberOfTrials = 5 });
        task.Host.Run(10);
        // As long as the account has no hash, nothing is asked of the database, and the session
        // waits on the disk.
        Assert.Empty(server.Requests);

        // Now the two hashes can be compared. The participant is looked up, but the hashes differ,
        // so the session goes on waiting.
        Account.Hash = "her own";
        task.Host.Await(() => server.Requests.Any(request => request.Path.Contains("participants")));
        task.Host.Run(10);
        Assert.Single(Waiting);
        Assert.DoesNotContain(server.Requests, request => request.Path.Contains("sessions"));

        // A new name settles it. The session was played under the old one, yet its path and its
        // participantId both take the new one, as mia-20k-2e, even though Mia has logged out by
        // then.
        new User { Username = "Mia K." }.Save();
        PlayerData.LogOut();
        task.Host.Await(() => Waiting.Length == 0);
        var (path, session) = records.Single(record => record.Key.Contains("sessions"));
        Assert.StartsWith($"{Place}/sessions/mia-20k-2e/", path);
        Assert.Equal("mia-20k-2e", $"{session["participantId"]}");
    }

    [Fact]
    public void What_is_played_by_somebody_who_has_not_said_whether_a_name_is_theirs_waits()
    {
        records["/versions/standard__brisel01/participants/mia.json?auth=s3cret"] = new() { ["passwordHash"] = "the first Mia's" };
        Users.Create("Mia");
        PlayerData.LogIn("Mia");
        task.Host.Scenes.Register(GamesPanel.Window, root => root.Add(new GamesPanel()));
        MenuManager.Show(GamesPanel.Window);
        task.Host.Await(() => task.Host.Shows("Is it you, Mia?"));
        // The question is left without an answer. Logging in again must not count as a yes.
        PlayerData.LogOut();
        PlayerData.LogIn("Mia");
        task.Play(new RirPlayer(task.Host, byTouch: false).Play, new UFOStageInfo { EnablePractice = false, NumberOfTrials = 5 });
        task.Host.Run(10);
        Assert.Single(Waiting);
        Assert.DoesNotContain(server.Requests, request => request.Path.Contains("sessions"));
    }

    [Fact]
    public void A_request_without_an_answer_holds_up_no_other()
    {
        unanswered = "StartingWindow";
        Play(new RirPlayer(task.Host, byTouch: false), new UFOStageInfo { NumberOfTrials = 5, TargetFrequency = 0.8 }, 1);
        // The practice's file stays because its request gets no answer, while that of the game is
        // sent and removed.
        task.Host.Await(() => Waiting.Length == 1);
        Assert.Equal("Real", $"{Assert.Single(Records)["Key"]}");
    }

    [Fact]
    public void Without_an_address_nothing_is_kept_for_a_database()
    {
        SettingsStore.SetSetting("GamesDatabase", "");
        // With 0 sessions Play doesn't wait for any. The folder and the server are both looked at,
        // since a session could be kept without being sent.
        Play(new RirPlayer(task.Host, byTouch: false), new UFOStageInfo { NumberOfTrials = 5, TargetFrequency = 0.8 }, 0);
        Assert.Empty(Waiting);
        Assert.Empty(server.Requests);
    }

    /// <param name="sessions">So many have arrived then.</param>
    private void Play(Participant player, BatteryStageInfo stage, int sessions)
    {
        task.Play(player.Play, stage);
        // Counts all records that the server holds, not those of this game alone.
        task.Host.Await(() => Records.Length >= sessions);
    }
}
