/*
 * Checks how logs and recordings get from the staging folder to the upload server. Serve starts a
 * server on this machine and stores its address and key; a test then puts files into a
 * participant's folder and runs one of the LogFilesTos3 methods or closes a log. Afterwards it
 * compares the requests with where the files lie: permanent if delivered, staging if they still
 * wait, the error folder if they couldn't be converted. WaitingLogs tells how many wait and why.
 * The later tests call AWSServer more directly and cover log routers, which take a log in the
 * server's place.
 */
using System.Collections.Concurrent;
using System.Text.Json.Nodes;
using Quarl.IO;
using Quarl.IO.Logging;
using Quarl.Utility;
using Quarl.Web;

namespace Quarl.Data.Tests;

public class UploadTests : TestHost
{
    /// <summary>
    /// A known value, so the tests can look for it in the headers where it belongs and where it
    /// must not appear.
    /// </summary>
    private const string Key = "secret-key";

    private static readonly MigrationData Alice = new("alice", "quarl", "default");

    /// <summary>
    /// All servers started by a test, so that Dispose can end each of them.
    /// </summary>
    private readonly List<LocalServer> servers = [];

    /// <summary>
    /// xUnit makes a new instance for each test. The host in the base class exists before this
    /// runs, so the user is created in that test's own data folder.
    /// </summary>
    public UploadTests()
    {
        host.FrameSeconds = 0.2;
        Users.Create("alice");
    }

    public override void Dispose()
    {
        servers.ForEach(server => server.Dispose());
        base.Dispose();
    }

    /// <summary>
    /// The status alone doesn't decide. The last row is a 200 with the login page of a network,
    /// which must not pass for a delivery.
    /// </summary>
    [Theory]
    [InlineData(200, "", true)]
    [InlineData(201, "{}", true)]
    [InlineData(500, "", false)]
    [InlineData(200, "\n<html>Please log in to this network</html>", false)]
    public void A_delivered_log_is_filed_and_any_other_waits(int status, string answer, bool delivered)
    {
        var server = Serve(_ => new Reply(status, answer));
        var log = new JsonLogger.Builder("Brisel", "2.6.6").SetLoggingName("alice").SetPushToServer(true).Build();
        log.WriteJsonObject(new() { ["Correct"] = true });
        Await(log.CloseFileAsync(upload: true));

        // Together with the next line this shows that the log lies in exactly one place: a
        // delivered one is moved, any other isn't copied.
        Assert.Equal(delivered, Directory.GetFiles(LogDirectories.UserStagingDirectory("alice")).Length == 0);
        Assert.Equal(delivered, Directory.GetFiles(LogDirectories.UserPermanentDirectory("alice")).Length == 1);
        var request = Assert.Single(server.Requests);
        var body = JsonNode.Parse(request.Body)!;
        Assert.Equal(("/Prod/UploadData", Key), (request.Path, request.Headers["x-api-key"]));
        // The order of the members is compared too, not just their names.
        Assert.Equal(["organization", "study", "game", "file_name", "content"], body.AsObject().Select(entry => entry.Key));
        Assert.Equal(log.JsonFilename, (string)body["file_name"]!);
        // The content is the whole document as a string within the JSON body, so it has to be
        // parsed a second time.
        Assert.True((bool)JsonNode.Parse((string)body["content"]!)!["data"]![0]!["Correct"]!);
    }

    [Fact]
    public void Without_a_server_nothing_is_sent_and_nothing_lost()
    {
        var log = new JsonLogger.Builder("Brisel", "2.6.6").SetLoggingName("alice").SetPushToServer(true).Build();
        // Opening alone creates the file with its header, so there is something that could be sent
        // or lost.
        log.OpenFile();
        Await(log.CloseFileAsync(upload: true));
        Await(LogFilesTos3.MigrateAll("Brisel"));
        Assert.Single(Directory.GetFiles(LogDirectories.UserStagingDirectory("alice")));
    }

    [Fact]
    public void Nothing_goes_where_others_could_read_it()
    {
        Administrator.LogIn();
        SettingsStore.SetSetting("PushLogs", true);
        File.WriteAllText(Path.Combine(LogDirectories.UserStagingDirectory("alice"), "alice_001.jsons"), "{}\n");
        // Two barriers are checked for each address: Check gives the administrator a message, and
        // as SetSetting stores the value nevertheless, whoever reads the setting must refuse it
        // again. The tests that use localhost show that plain HTTP to the same machine does get
        // tried.
        foreach (var name in new[] { "DeviceApplicationAPIEndpoint", "EC2APIEndpoint", "StorageEndpoint", "CorvaneEndpoint" })
        {
            var setting = SettingsStore.Settings.Single(setting => setting.Name == name);
            Assert.Equal("", setting.Check("https://{0}.example.org/Prod"));
            Assert.StartsWith("The address of a server begins with", setting.Check("http://example.org"));
            SettingsStore.SetSetting(name, "http://example.org");
        }

        // A refused address reads as if none were set, so everything that depends on it is off.
        Assert.Equal(("", "", false), (AWSServer.DeviceApplicationAPIEndpoint, AWSServer.EC2APIEndpoint, AWSServer.HasFileStore));
        Assert.Null(CorvaneIntegration.Instance);
        Assert.StartsWith("The upload server isn't asked.", Await(WaitingLogs.FindAsync()).Reason);
    }

    /// <summary>A frame that prepares a large log, or a recording, would take seconds.</summary>
    [Fact]
    public void Nothing_of_a_large_log_is_prepared_on_the_main_thread()
    {
        var server = Serve(_ => new Reply());
        var log = new JsonLogger.Builder("Brisel", "1").SetLoggingName("alice").SetPushToServer(true).Build();
        var answers = new string('x', 1_000);
        // 5,000 records of 1,000 characters make a document of over 5 MB.
        for (var record = 0; record < 5_000; record++) log.WriteJsonObject(new() { ["Answers"] = answers }, buffered: true);
        File.WriteAllBytes(Path.Combine(LogDirectories.UserStagingDirectory("alice"), "alice_001.ogg"), new byte[5_000_000]);

        host.SoundMemory = 1;
        // Counts only what this thread allocates. The starting value is taken before the work
        // begins, so the part that runs before the first wait is measured too.
        var (before, most) = (GC.GetAllocatedBytesForCurrentThread(), 0L);
        AwaitSending(log.CloseFileAsync(upload: true));
        AwaitSending(LogFilesTos3.MigrateUser(Alice, null, "Brisel"));
        // Less than either file holds, so a single copy of one made on the main thread would fail
        // here.
        Assert.InRange(most, 0, 4_000_000);
        // Makes sure that the large contents really were sent, or the low figure above would mean
        // nothing.
        Assert.All(server.Requests, request => Assert.True(request.Body.Length > 5_000_000));
        Assert.Equal(2, Directory.GetFiles(LogDirectories.UserPermanentDirectory("alice")).Length);

        // Each frame of the wait allocates a little, and on a slow machine there are many.
        void AwaitSending(Task sending) => WaitUntil(() =>
        {
            var now = GC.GetAllocatedBytesForCurrentThread();
            (before, most) = (now, Math.Max(most, now - before));
            return sending.IsCompleted;
        });
    }

    [Fact]
    public void Who_looks_after_the_device_learns_what_waits_and_why()
    {
        var status = 403;
        // Reads the variable anew for each request, so the test changes the server's behaviour
        // just by assigning to it.
        Serve(_ => new Reply(status, new string('x', status == 200 ? 2_000_000 : 0)));
        var changes = 0;
        WaitingLogs.Changed += () => changes++;
        Assert.Equal(0, Await(WaitingLogs.FindAsync()).Count);
        foreach (var name in new[] { "a", "b" })
        {
            var path = Path.Combine(LogDirectories.UserStagingDirectory("alice"), $"alice_001_{name}.jsons");
            File.WriteAllText(path, "{}\n");
            // The oldest date among the waiting files is part of the answer, so it has to be a
            // known one.
            File.SetLastWriteTimeUtc(path, DateTime.UnixEpoch);
        }
        // Without PushLogs the reason is the switch, whatever the server would say.
        Assert.Equal(new(2, DateTimeOffset.UnixEpoch, "Uploads are switched off."), Await(WaitingLogs.FindAsync()));

        SettingsStore.SetSetting("PushLogs", true);
        Await(LogFilesTos3.MigrateAll("Brisel"));
        Assert.Equal("The server refuses them with status 403. Is the server key right?", Await(WaitingLogs.FindAsync()).Reason);
        // Two logs were refused, but there is one error and one change to show, not one for each
        // file.
        Assert.Equal((1, 1), (changes, Errors.Count()));

        // Whatever answers with a long page isn't the server.
        status = 200;
        Await(LogFilesTos3.MigrateAll("Brisel"));
        Assert.Equal("The server can't be reached: The answer is too long.", Await(WaitingLogs.FindAsync()).Reason);

        status = 201;
        Await(LogFilesTos3.MigrateAll("Brisel"));
        Assert.Equal(0, Await(WaitingLogs.FindAsync()).Count);
        // What arrives is told at once, besides.
        Assert.Equal(4, changes);
    }

    /// <summary>After years without a network, trying each log takes a busy minute at each start.</summary>
    [Fact]
    public void Where_no_server_is_found_the_other_logs_wait_for_the_next_try()
    {
        Users.Create("bob");
        Administrator.LogIn();
        // Nothing is expected to listen on this port, so a connection fails at once rather than by
        // running out of time.
        SettingsStore.SetSetting("DeviceApplicationAPIEndpoint", "http://localhost:1");
        foreach (var user in new[] { "alice", "bob" })
            for (var log = 0; log < 50; log++) File.WriteAllText(Path.Combine(LogDirectories.UserStagingDirectory(user), $"{user}_{log:000}.jsons"), "{}\n");

        SettingsStore.SetSetting("PushLogs", true);
        Await(LogFilesTos3.MigrateAll("Brisel"));
        // Whatever is tried gets its document first.
        Assert.InRange(Directory.GetFiles(LogDirectories.ConvertedDirectory, "*", SearchOption.AllDirectories).Length, 1, 49);
        var waiting = Await(WaitingLogs.FindAsync());
        // Giving up early loses nothing: those not tried are counted as waiting too.
        Assert.Equal(100, waiting.Count);
        Assert.StartsWith("The server can't be reached", waiting.Reason);
    }

    [Fact]
    public void Logs_from_before_there_was_a_server_can_be_sent()
    {
        var permanent = LogDirectories.UserPermanentDirectory("alice");
        File.WriteAllText(Path.Combine(permanent, "alice_001.jsons"), "{}\n");
        File.WriteAllText(Path.Combine(permanent, "alice_002.jsons"), "{}\n");
        var server = Serve(_ => new Reply());
        SettingsStore.SetSetting("PushLogs", true);
        // While this handle is open the second log can't be sent, so the result is false, but the
        // first one goes out all the same.
        using (File.Open(Path.Combine(permanent, "alice_002.jsons"), FileMode.Open, FileAccess.Read, FileShare.Read))
        {
            Assert.False(Await(LogFilesTos3.SendFiled("Brisel")));
        }
        Assert.Equal("alice_001.json", (string)JsonNode.Parse(Assert.Single(server.Requests).Body)!["file_name"]!);
        Assert.True(Await(LogFilesTos3.SendFiled("Brisel")));
        Assert.Equal(2, Directory.GetFiles(permanent).Length);
        // One request from the first run and two from the second, which sends the first log again.
        // The files stay filed throughout.
        Assert.Equal(3, server.Requests.Count);
    }

    /// <summary>One participant's go after the other's.</summary>
    [Fact]
    public void Records_are_on_their_way_until_all_have_been_tried()
    {
        Users.Create("bob");
        Serve(_ => new Reply());
        SettingsStore.SetSetting("PushLogs", true);
        foreach (var user in new[] { "alice", "bob" }) File.WriteAllText(Path.Combine(LogDirectories.UserStagingDirectory(user), $"{user}_001.jsons"), "{}\n");
        var states = new List<WaitingLogs>();
        // The handler is asynchronous and nobody awaits it, so states may still be added after
        // MigrateAll has ended. That is why the test waits for the last one.
        WaitingLogs.Changed += async () => states.Add(await WaitingLogs.FindAsync());
        Await(LogFilesTos3.MigrateAll("Brisel"));
        WaitUntil(() => states.Exists(state => state.Count == 0));
        // Between one participant's logs and the other's there must be no moment at which logs
        // wait but count as standing still.
        Assert.All(states, state => Assert.Equal(state.Count > 0, state.IsMoving));
    }

    [Fact]
    public void One_bad_log_holds_up_no_other_and_every_kind_goes_out_in_its_form()
    {
        var server = Serve(_ => new Reply());
        var staging = LogDirectories.UserStagingDirectory("alice");
        // One file for each case: a bad line in the middle, a cut last line, a delimited log
        // without a column mapping, one that can't be converted, a recording, and a log that is
        // still being written.
        File.WriteAllText(Path.Combine(staging, "alice_001_a.jsons"), "{}\nbad\n{}\n");
        File.WriteAllText(Path.Combine(staging, "alice_001_b.jsons"), "{\"x\":1}\n{\"cut\":");
        File.WriteAllText(Path.Combine(staging, "alice_001_c.quarl"), "{\"delimiter\":\"|\"}\n1\n");
        File.WriteAllText(Path.Combine(staging, "alice_001_d.quarl"), "damaged");
        File.WriteAllBytes(Path.Combine(staging, "alice_001_e.ogg"), [1, 2, 3]);
        var open = Path.Combine(staging, "alice_001_f.jsons");
        File.WriteAllText(open, "{}\n");
        // The reservation marks the file as being written, so it must be passed over and stay in
        // staging.
        ReservedFiles.ReserveFile(open);
        new ExceptionLogger("Brisel", "2.6.6", "alice").PushException("oh", "", LogType.Error);

        var remaining = new Reports<int>();
        Await(LogFilesTos3.MigrateFiles([Alice], null, remaining, "Brisel"));
        ReservedFiles.UnReserveFile(open);

        // ToDictionary throws on a repeated key, so this also shows that no file was sent twice.
        Dictionary<string, JsonNode> sent = server.Requests.Select(request => JsonNode.Parse(request.Body)!).ToDictionary(body => (string)body["file_name"]!);
        Assert.Equal(6, sent.Count);
        // The first line is the header, the second is left out and counted, and the third is the
        // only record. A cut last line, as in the next log, is dropped without being counted.
        Assert.Equal("""{"meta_data":{"user_name":"alice","unreadable_lines":1},"data":[{}]}""", (string)sent["alice_001_a.json"]["content"]!);
        Assert.Equal("""{"meta_data":{"x":1},"data":[]}""", (string)sent["alice_001_b.json"]["content"]!);
        Assert.Equal("""{"meta_data":{},"data":[{"Error_Missing_Column_Mapping_Key_0":1}]}""", (string)sent["alice_001_c.json"]["content"]!);
        // What can't be converted is sent as it stands, under its own name, and then goes to the
        // error folder instead of the permanent one.
        Assert.Equal("damaged", (string)sent["alice_001_d.quarl"]["content"]!);
        // A recording is marked as binary and travels in Base64: the bytes 1, 2, 3 become AQID.
        Assert.Equal((true, "AQID"), ((bool)sent["alice_001_e.ogg"]["binary"]!, (string)sent["alice_001_e.ogg"]["content"]!));
        Assert.Contains(sent.Values, body => (string)body["game"]! == "Exceptions/Brisel");

        Assert.Equal(["alice_001_f.jsons"], Directory.GetFiles(staging).Select(Path.GetFileName).Order());
        Assert.Equal(["alice_001_d.quarl"], Directory.GetFiles(LogDirectories.UserErrorLogDirectory("alice")).Select(Path.GetFileName));
        Assert.DoesNotContain(Errors, error => error.StartsWith("SafeMove"));
        // Five files from staging and the exception log. The reserved file isn't part of the
        // count, or it could never reach 0.
        Assert.Equal(6, remaining[0]);
        Assert.Equal(0, remaining[5]);
    }

    /// <summary>Recordings don't say for which study they were made, and batteries are counted anew for a new participant of the same name.</summary>
    [Fact]
    public void What_waits_goes_to_the_study_it_was_made_for_once_nobody_writes_it_any_more()
    {
        var server = Serve(_ => new Reply());
        SettingsStore.SetSetting("PushLogs", true);
        // The study of the device now. It may only be used for files that no log can vouch for.
        SettingsStore.SetSetting("Study", "next study");
        var (staging, permanent) = (LogDirectories.UserStagingDirectory("alice"), LogDirectories.UserPermanentDirectory("alice"));
        // Session 001 exists twice, a week apart. The recording of day 1 belongs to this pilot
        // log, although it is already filed, and the one of day 8 to the first study. Session 002
        // has no log, so its picture gets the current settings.
        Write(permanent, "alice_001_a.jsons", "pilot", day: 1);
        Write(staging, "alice_001_b.ogg", "", day: 1);
        Write(staging, "alice_001_c.jsons", "first study", day: 8);
        Write(staging, "alice_001_d.ogg", "", day: 8);
        Write(staging, "alice_002_e.png", "", day: 8);
        // Holds the file open without reserving it, as another process would. It must not appear
        // among the requests.
        using (File.OpenHandle(Path.Combine(staging, "alice_001_f.jsons"), FileMode.CreateNew, FileAccess.Write, FileShare.Read))
        {
            Await(LogFilesTos3.MigrateAll("Brisel"));
        }

        Assert.Equal(
            ["alice_001_b.ogg lab pilot", "alice_001_c.json lab first study", "alice_001_d.ogg lab first study", "alice_002_e.png quarl next study"],
            server.Requests.Select(request => JsonNode.Parse(request.Body)!)
                .Select(body => $"{body["file_name"]} {body["organization"]} {body["study"]}").Order());

        static void Write(string folder, string name, string study, int day)
        {
            var path = Path.Combine(folder, name);
            File.WriteAllText(path, study == "" ? "" : $$"""{"organization":"lab","study":"{{study}}"}""" + "\n");
            // Has to come after the writing, which sets the date to now.
            File.SetLastWriteTimeUtc(path, DateTime.UnixEpoch.AddDays(day));
        }
    }

    /// <summary>Side by side, they would share a slow line until none arrives in its time, and fill the memory. The smallest is first.</summary>
    [Fact]
    public void Large_files_go_one_after_the_other_and_hold_up_no_other()
    {
        Users.Create("bob");
        // The server keeps large files waiting for this one answer until the test gives it. It may
        // take requests on several threads, hence the concurrent queue.
        var (answer, sent) = (new TaskCompletionSource<Reply>(), new ConcurrentQueue<string>());
        Serve(request =>
        {
            // Five characters are enough to tell the kinds apart: "20_la" for a large file,
            // "alice" and "bob.j" for the small logs, "fresh" for the new recording.
            sent.Enqueue(((string)JsonNode.Parse(request.Body)!["file_name"]!)[..5]);
            return request.Body.Length > 1_000_000 ? answer.Task : Task.FromResult(new Reply());
        });
        SettingsStore.SetSetting("PushLogs", true);
        foreach (var user in new[] { "alice", "bob" })
        {
            // More than go side by side.
            for (var i = 0; i < 21; i++) File.WriteAllBytes(Path.Combine(LogDirectories.UserStagingDirectory(user), $"{i:00}_large.ogg"), new byte[1_100_000 - i]);
            File.WriteAllText(Path.Combine(LogDirectories.UserStagingDirectory(user), $"{user}.jsons"), "{}\n");
        }

        var isHeldUp = false;
        Await(LogFilesTos3.MigrateAll("Brisel", () => isHeldUp));
        // One large file, which gets no answer yet, and the two small logs, which pass it by.
        WaitUntil(() => sent.Count == 3);
        // Neither the next try nor a new recording sends a second one.
        Await(LogFilesTos3.MigrateAll("Brisel", () => isHeldUp));
        var fresh = Path.Combine(LogDirectories.UserStagingDirectory("bob"), "fresh.ogg");
        File.WriteAllBytes(fresh, new byte[1_100_000]);
        // Joins the queue behind the large file on its way, so the list of what was sent must not
        // change yet.
        var last = LogFilesTos3.SendFile(new("bob", "quarl", "default"), fresh, "Brisel");
        Assert.Equal(["20_la", "alice", "bob.j"], sent.Order());

        // A battery holds up what isn't on its way yet.
        isHeldUp = true;
        // Answers the file that was held and at once every large one after it.
        answer.SetResult(new Reply());
        Await(last);
        // Waits until no file in staging is reserved, so the first round has let go of everything
        // it hadn't sent.
        WaitUntil(() => !DataManagement.Files(LogDirectories.StagingDirectory, searchOption: SearchOption.AllDirectories).Any(ReservedFiles.IsFileReserved));
        // The recording that was sent by itself still goes, but the other large ones stay because
        // the callback now says true.
        Assert.Equal(["20_la", "alice", "bob.j", "fresh"], sent.Order());
        Await(LogFilesTos3.MigrateAll("Brisel"));
        // 2 x 21 large files, two small logs and the fresh recording make 45. As many requests
        // below mean that none went twice.
        WaitUntil(() => Directory.GetFiles(LogDirectories.PermanentDirectory, "*", SearchOption.AllDirectories).Length == 45);
        Assert.Equal(45, sent.Count);
    }

    [Fact]
    public void A_try_that_takes_too_long_ends_and_the_next_has_more_time()
    {
        var isSilent = true;
        var server = Serve(async _ =>
        {
            if (isSilent) return new Reply(fault: Fault.Silence);
            // Five times the patience the test starts with, so the log only arrives once the
            // allowed time has grown beyond this.
            await Task.Delay(50);
            return new Reply();
        });
        SettingsStore.SetSetting("PushLogs", true);
        // Short enough that the first tries are given up quickly.
        LogUpload.Patience.Value.Value = TimeSpan.FromMilliseconds(10);
        var log = Path.Combine(LogDirectories.UserStagingDirectory("alice"), "alice_001.ogg");
        File.WriteAllText(log, "");
        while (server.GivenUp == 0) Await(LogFilesTos3.MigrateUser(Alice, null, "Brisel"));
        Assert.StartsWith("The server doesn't answer in time.", Await(WaitingLogs.FindAsync()).Reason);

        isSilent = false;
        while (File.Exists(log)) Await(LogFilesTos3.MigrateUser(Alice, null, "Brisel"));
        Assert.Single(Directory.GetFiles(LogDirectories.UserPermanentDirectory("alice")));
    }

    [Fact]
    public void A_router_that_never_answers_holds_up_no_other_log()
    {
        Serve(_ => new Reply());
        Route("bob", "Patient");
        AWSServer.AddLogRouter<PatientRouter>();
        // The router takes the log and never calls back, so only the time limit can end the try.
        PatientRouter.Refusals = null;
        LogUpload.Patience.Value.Value = TimeSpan.FromMilliseconds(10);
        var log = Path.Combine(LogDirectories.UserStagingDirectory("bob"), "bob_001.ogg");
        File.WriteAllText(log, "");
        // That this returns at all is half of the test. The file must then be free again and still
        // be there for the next try.
        Await(LogFilesTos3.MigrateUser(new("bob"), null, "Brisel"));
        Assert.False(ReservedFiles.IsFileReserved(log));
        Assert.True(File.Exists(log));
    }

    [Fact]
    public void An_exception_log_that_grows_while_it_is_sent_is_sent_again()
    {
        var log = new ExceptionLogger("Brisel", "2.6.6", "alice");
        // An old date makes sure that the late entry gives the file another one, however coarse
        // the file system's clock is.
        File.SetLastWriteTimeUtc(Assert.Single(Directory.GetFiles(LogDirectories.ExceptionStagingDirectory("alice"))), DateTime.UnixEpoch);
        var server = Serve(request =>
        {
            // Only the first request lacks the word, so the log grows exactly once, while that
            // request is under way.
            if (!request.Body.Contains("late")) log.PushException("late", "", LogType.Error);
            // The late entry must be on the disk before the answer arrives, or the sender could
            // find the file unchanged and file it.
            DiskWork.Finish();
            return new Reply();
        });
        // After the first run the log is still there because it has grown. The second run sends it
        // whole and removes it from staging.
        for (var left = 1; left >= 0; left--)
        {
            Await(LogFilesTos3.MigrateExceptionLogsAsync(Alice, null, "Brisel"));
            Assert.Equal(left, Directory.GetFiles(LogDirectories.ExceptionStagingDirectory("alice")).Length);
        }

        Assert.Equal(2, server.Requests.Count);
    }

    [Fact]
    public void A_disk_that_takes_no_copy_keeps_no_log_from_the_server()
    {
        var server = Serve(_ => new Reply());
        File.WriteAllText(Path.Combine(LogDirectories.UserStagingDirectory("alice"), "alice_001.jsons"), "{}\n");
        // A folder with the name of the document, so the converted copy can't be written. The log
        // has to be sent without it.
        Directory.CreateDirectory(Path.Combine(LogDirectories.UserConvertedDirectory("alice"), "alice_001.json"));
        Await(LogFilesTos3.MigrateUser(Alice, null, "Brisel"));
        Assert.Single(server.Requests);
    }

    [Fact]
    public void Logs_that_are_sent_once_more_stay_filed()
    {
        var server = Serve(_ => new Reply());
        File.WriteAllText(Path.Combine(LogDirectories.UserPermanentDirectory("alice"), "alice_001.jsons"), "{}\n");
        // Takes the logs from the permanent folder, where they also stay after they have been
        // sent.
        Await(LogFilesTos3.ReUploadFiles([Alice], null, null, "Brisel"));
        Assert.Single(server.Requests);
        Assert.Single(Directory.GetFiles(LogDirectories.UserPermanentDirectory("alice")));
    }

    /// <summary>By its name alone, the recording could be either's.</summary>
    [Theory]
    [InlineData("P", "")]
    [InlineData("P_001", "Patient")]
    public void A_recording_goes_the_way_of_who_made_it(string owner, string router)
    {
        Users.Create("P");
        Route("P_001", "Patient");
        AWSServer.AddLogRouter<PatientRouter>();
        PatientRouter.Refusals = 0;
        var server = Serve(_ => new Reply());
        File.WriteAllText(Path.Combine(LogDirectories.UserStagingDirectory(owner), "P_001_001_Voice.ogg"), "");
        Await(LogFilesTos3.MigrateUser(new(owner, "quarl", "default"), null, "Brisel"));
        Assert.Equal(router == "" ? 1 : 0, server.Requests.Count);
        Assert.Equal(router, AWSServer.GetLogRoutingIDForBinaryLog(owner));
    }

    [Fact]
    public void A_router_that_asks_for_patience_gets_five_more_tries()
    {
        Serve(_ => new Reply());
        Route("bob", "Patient");
        AWSServer.AddLogRouter<PatientRouter>();
        // The user name in meta_data leads to the route, as the call itself names no participant.
        var log = """{"meta_data":{"user_name":"bob"}}""";
        WebRequestResponseWithHandler? answer = null;

        // Five refusals and then a success make six calls, which is the first try and its five
        // repeats.
        PatientRouter.Refusals = 5;
        AWSServer.PostToAWS("bob_001.json", "quarl", "default", "Brisel", log, false, response => answer = response);
        WaitUntil(() => answer is not null);
        // Only the router answers with 202, so this can't have come from the server.
        Assert.Equal(202, answer!.StatusCode);

        // One refusal more than there are repeats. The callback must not be called then; the
        // failure shows as an error in the log.
        PatientRouter.Refusals = 6;
        AWSServer.PostToAWS("bob_001.json", "quarl", "default", "Brisel", log, false, _ => Assert.Fail("Nobody took it."));
        WaitUntil(() => Errors.Contains("Log router Patient failed to route."));
    }

    [Fact]
    public void An_unknown_router_is_an_error_for_who_sends_and_never_sends_elsewhere()
    {
        var server = Serve(_ => new Reply());
        // No router of this name is ever added. The log must not go to the server instead, since
        // that isn't where its participant's data belongs.
        Route("bob", "Gone");
        Assert.Throws<InvalidOperationException>(() =>
            Await(AWSServer.PostToAWSAsync("bob_001.json", "quarl", "default", "Brisel", """{"meta_data":{"user_name":"bob"}}""")));
        Assert.Empty(server.Requests);
    }

    /// <summary>
    /// The organization becomes part of the storage address, so a name with a slash or two dots in
    /// a row must lead to no request at all. The callback still comes then, with an empty router.
    /// </summary>
    [Theory]
    [InlineData("lab-1", 1)]
    [InlineData("evil.example/x", 0)]
    [InlineData("a..b", 0)]
    public void The_condition_file_of_a_log_is_fetched_from_a_real_bucket_and_without_the_key(string organization, int fetched)
    {
        var server = Serve(_ => new Reply(200, """{"LogRouting":{"LogRouterID":"Elsewhere"}}"""));
        string? router = null;
        AWSServer.GetLogRoutingIDForJsonLog(
            organization, """{"meta_data":{"additional_headers":{"ConditionFileName":"a b/c.json"}}}""", id => router = id);
        WaitUntil(() => router is not null);

        Assert.Equal((fetched == 1 ? "Elsewhere" : "", fetched), (router, server.Requests.Count));
        Assert.All(server.Requests, request => Assert.Equal("/lab-1/a%20b/c.json", request.Path));
        // The storage server is another one than the upload server, so the upload key must not be
        // in any header.
        Assert.DoesNotContain(server.Requests, request => request.Headers.Values.Contains(Key));
    }

    /// <summary>
    /// The route is part of the participant's own data, so that participant has to be logged in to
    /// store it. Logging out leaves nobody logged in when the test goes on to send.
    /// </summary>
    private static void Route(string user, string router)
    {
        Users.Create(user);
        PlayerData.LogIn(user);
        PlayerData.SetJsonValue("LogRouting", new JsonObject { ["LogRouterID"] = router });
        PlayerData.LogOut();
    }

    private LocalServer Serve(Func<Request, Reply> answer) => Serve(request => Task.FromResult(answer(request)));

    /// <summary>
    /// The address is known only once the server runs, so the settings follow. The organization
    /// takes the place of {0} in the storage address. PushLogs isn't touched; tests that need it
    /// set it themselves.
    /// </summary>
    private LocalServer Serve(Func<Request, Task<Reply>> answer)
    {
        var server = new LocalServer(answer);
        servers.Add(server);
        Administrator.LogIn();
        SettingsStore.SetSetting("DeviceApplicationAPIEndpoint", server.Url + "/Prod");
        SettingsStore.SetSetting("StorageEndpoint", server.Url + "/{0}");
        SettingsStore.SetSetting("APIKey", Key);
        return server;
    }

    /// <summary>
    /// A router that refuses as often as a test tells it to. AddLogRouter gets only the type, so
    /// the tests have no instance to speak to and use the static Refusals, which each of them must
    /// set anew.
    /// </summary>
    private sealed class PatientRouter : ILogRouter
    {
        /// <summary>Null: it never says anything.</summary>
        public static int? Refusals { get; set; }

        public string LogRouterID => "Patient";

        public void UploadJsonLog(
            string loggingName,
            string organization,
            string study,
            string filename,
            string stringifiedQuarlLog,
            Action<LogRouterResult> routingResultCallback,
            Action<WebRequestResponseWithHandler> callback)
        {
            if (Refusals is null) return;
            // Compares first and counts down afterwards: with 2 the calls give no, no, yes. After
            // the success the count is -1, and every further call is a refusal.
            var taken = Refusals-- == 0;
            routingResultCallback(taken ? LogRouterResult.Success : LogRouterResult.Retry);
            // A refusal reports only the routing result. The answer for the sender comes with the
            // success, after that result.
            if (taken) callback(new(202, "", TransportResult.Success));
        }

        /// <summary>
        /// Shares the count with the JSON logs, so a test can use either kind.
        /// </summary>
        public void UploadBinaryLog(
            string loggingName,
            string organization,
            string study,
            string filename,
            string fileBase64,
            Action<LogRouterResult> routingResultCallback,
            Action<WebRequestResponseWithHandler> callback) =>
            UploadJsonLog(loggingName, organization, study, filename, fileBase64, routingResultCallback, callback);
    }
}
