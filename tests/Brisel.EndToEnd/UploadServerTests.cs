/*
 * Runs the Python server that the page shows, in a temporary folder, and checks which files it
 * keeps there. The constructor puts in a key and port 0, starts the program and waits for the line
 * that tells the port; only then is address known. The tests send through the program's pages or
 * straight through AWSServer, with Send waiting for the status. Received lists what has arrived.
 */
using System.Diagnostics;
using Brisel.Shell;
using Brisel.Tasks.Paper;
using Quarl.Data;
using Quarl.Web;
using static Brisel.EndToEnd.DeskTests;
using static Brisel.EndToEnd.FirstStudyTests;

namespace Brisel.EndToEnd;

/// <summary>Does as docs/upload-server.md says, with the server that it shows.</summary>
public sealed class UploadServerTests : IDisposable
{
    private const string Page = "upload-server.md", Key = "aLongWord";

    /// <summary>In bytes.</summary>
    private const int LargestFile = 1_000_000;

    /// <summary>Any port may be taken the next moment, so the server gets one that is free, and says which.</summary>
    private const string TellPort = """
        from socketserver import TCPServer
        listen = TCPServer.server_activate
        TCPServer.server_activate = lambda server: (listen(server), print(server.server_port, flush=True))

        """;

    private readonly DirectoryInfo folder = Directory.CreateTempSubdirectory("brisel-");
    private readonly NewDevice device = new(1280, 800);
    private readonly string address;
    private readonly Process server;

    /// <summary>
    /// TellPort has to stand before the page's code, because it replaces server_activate, which
    /// runs when the server is made. It prints the port after listening has begun, so whoever has
    /// read the line can connect.
    /// </summary>
    public UploadServerTests()
    {
        var program = GetCode(Page)[0];
        var own = program.Replace("\"your key\", 8000", $"\"{Key}\", 0");
        // Replace changes nothing if the page's text is different, and the server would then run
        // with the page's own key and port.
        Assert.NotEqual(program, own);
        // As if the disk had room for no more. Windows has no such limit.
        if (!OperatingSystem.IsWindows()) own = $"import resource\nresource.setrlimit(resource.RLIMIT_FSIZE, ({LargestFile}, {LargestFile}))\n{own}";
        File.WriteAllText(Path.Combine(folder.FullName, "server.py"), TellPort + own);
        server = Python.Start(folder.FullName, "server.py");
        var port = server.StandardOutput.ReadLineAsync();
        device.Host.Await(port);
        // There is no line when the program ended before it listened. What it wrote as errors then
        // becomes the message of the failure.
        if (port.Result is null) Assert.Fail(server.StandardError.ReadToEnd());
        address = $"http://127.0.0.1:{port.Result}";
    }

    /// <summary>The server's files, each with its folders.</summary>
    private string[] Received =>
    [
        .. Directory.GetFiles(folder.FullName, "*", SearchOption.AllDirectories)
            .Select(path => Path.GetRelativePath(folder.FullName, path).Replace('\\', '/')).Where(path => path != "server.py").Order(StringComparer.Ordinal),
    ];

    public void Dispose()
    {
        // Kill doesn't wait for the end, and the folder can only be deleted reliably once the
        // process has let go of it.
        server.Kill();
        server.WaitForExit();
        server.Dispose();
        device.Dispose();
        folder.Delete(recursive: true);
    }

    [Fact]
    public void Whoever_follows_the_page_gets_what_participants_did_and_said()
    {
        var host = device.Host;
        device.Press("Unlock");
        // Somebody has taken part before, so the administrator's settings are closed.
        Users.Create("Ada");
        PlayerData.LogIn("Ada");
        device.Press("Settings", "General", "Open them");
        Enter(device, "Organization", "lab");
        Enter(device, "Study", "voices");
        Enter(device, "Upload and Configuration Server", address);
        Enter(device, "Server Key", Key);
        device.Press("Upload Logs", "← Back");
        BatteryManager.RunBattery(new BatteryInfo("Tried", new WordListRecallStageInfo { ShowDoneButtonDelay = 1 }));
        host.Run(1);
        // The button comes with a delay, so the test waits for it and doesn't press at a fixed
        // time.
        host.RunUntil(() => host.Shows("Continue"));
        host.Press("Continue");
        host.Run(1);
        BatteryManager.AbortBattery();
        device.Press("Settings", "Uploads");
        host.Await(() => host.Shows("All new records have been uploaded"));
        device.Look();

        Assert.All(Received, path => Assert.StartsWith("uploads/lab/voices/Brisel/", path));
        // The recording is filed under No device, while the battery's log stands under the id of
        // this device.
        Assert.Single(Received, path => path.Contains("/No device/") && path.EndsWith(".ogg"));
        Assert.Single(Received, path => path.Contains($"/{host.Engine.Device.UniqueId}/") && path.Contains("_BatteryLog_"));
        Assert.Equal([], FindUnseen(Page, device));
    }

    /// <summary>
    /// Sends the same names again and again with equal and different content, and with folder names
    /// that point upwards. Each different content must be there once, and each path must stay below
    /// uploads/lab.
    /// </summary>
    [Fact]
    public void The_server_keeps_everything_once_and_in_its_folder()
    {
        Administrator.LogIn();
        SettingsStore.SetSetting("DeviceApplicationAPIEndpoint", address);
        // The server's address is set but no key yet, so it refuses. The same log is accepted as
        // soon as the key is there.
        Assert.Equal(403, SendLog("a.json", "one"));
        SettingsStore.SetSetting("APIKey", Key);
        // The sender decides the folder, so a.json is kept once for each. The second log of one
        // adds no file, and the sender ../../.. becomes a single folder called __.._.. instead of
        // three steps up.
        foreach (var sender in new[] { "one", "two", "one", "../../.." }) Assert.Equal(200, SendLog("a.json", sender));
        // The contents 1 and 2 have one name, so the second gets a longer one. When both come
        // again, no third file appears.
        foreach (byte content in new[] { 1, 2, 1, 2 }) Assert.Equal(200, Send(answered => AWSServer.PostBinaryToAWS("", "a.ogg", "lab", "..", "Brisel", [content], answered)));
        // This text isn't JSON and names no device, so it is kept under No device, and the slash
        // in its name becomes an underscore.
        Assert.Equal(200, Send(answered => AWSServer.PostToAWS("/b.quarl", "lab", "..", "Brisel", "damaged", false, answered)));
        Assert.Equal(
            [
                "uploads/lab/_/Brisel/No device/_b.quarl",
                "uploads/lab/_/Brisel/No device/a dbc1b4c9.ogg",
                "uploads/lab/_/Brisel/No device/a.ogg",
                "uploads/lab/_/Brisel/__.._../a.json",
                "uploads/lab/_/Brisel/one/a.json",
                "uploads/lab/_/Brisel/two/a.json",
            ],
            Received);

        // With three dollar signs only triple braces insert a value, so the braces of the JSON can
        // stand as they are.
        long SendLog(string name, string sender) => Send(answered =>
            AWSServer.PostToAWS(name, "lab", "..", "Brisel", $$$"""{"meta_data":{"device_id":"{{{sender}}}"},"data":[]}""", false, answered));
    }

    [Fact]
    public void A_recording_that_finds_no_room_leaves_no_part_of_it_under_its_name()
    {
        Assert.SkipWhen(OperatingSystem.IsWindows(), "The server's disk can't be limited here.");
        Administrator.LogIn();
        SettingsStore.SetSetting("DeviceApplicationAPIEndpoint", address);
        SettingsStore.SetSetting("APIKey", Key);
        // One byte more than the limit. Send gives 0 here, not 200, so the sender doesn't take the
        // recording for stored.
        Assert.Equal(0, SendRecording(LargestFile + 1));
        Assert.DoesNotContain(Received, path => path.EndsWith(".ogg"));
        // Exactly the limit still fits, and under the same name, so the failed try hasn't blocked
        // it.
        Assert.Equal(200, SendRecording(LargestFile));
        Assert.Equal(["uploads/lab/voices/Brisel/No device/a.ogg"], Received);

        long SendRecording(int size) => Send(answered => AWSServer.PostBinaryToAWS("", "a.ogg", "lab", "voices", "Brisel", new byte[size], answered));
    }

    /// <summary>The server changes some signs in the names of files.</summary>
    [Fact]
    public void The_table_of_what_has_arrived_is_that_of_the_logs_and_with_both_no_run_comes_twice()
    {
        Administrator.LogIn();
        SettingsStore.SetSetting("DeviceApplicationAPIEndpoint", address);
        SettingsStore.SetSetting("APIKey", Key);
        SettingsStore.SetSetting("PushLogs", true);
        // The names have an apostrophe, leading zeros, and spaces with brackets. The table must
        // give them back unchanged, although the paths on the server may differ.
        string[] names = ["O'Brien", "007", "Ada! (2)"];
        foreach (var name in names)
        {
            Users.Create(name);
            PlayerData.LogIn(name);
            BatteryManager.RunBattery(new BatteryInfo("Tried", new InstructionsStageInfo("Welcome", "")));
            device.Host.Run(1);
            device.Press("Continue");
        }
        device.Host.Await(() => Received.Count(path => path.Contains("_BatteryLog_")) == names.Length);

        var arrived = MakeTable();
        Assert.Equal(names, arrived.Select(row => row["participant"]));
        // Now each run lies in the folder twice, as uploaded and as logged. After the uploads are
        // deleted only the logs are left, and all three tables must be equal.
        Copy("Logs", folder.FullName);
        Assert.Equal(arrived, MakeTable());
        Directory.Delete(Path.Combine(folder.FullName, "uploads"), recursive: true);
        Assert.Equal(arrived, MakeTable());

        Dictionary<string, string>[] MakeTable() => ResultsTable.Make(folder.FullName, "Tried", "Tried.csv", out _);
    }

    /// <returns>The status of the answer.</returns>
    private long Send(Action<Action<WebRequestResponseWithHandler>> send)
    {
        WebRequestResponseWithHandler? answer = null;
        send(answered => answer = answered);
        // The answer comes through a callback while the host goes on, so Await has to run until it
        // is set.
        device.Host.Await(() => answer is not null);
        return answer!.StatusCode;
    }
}
