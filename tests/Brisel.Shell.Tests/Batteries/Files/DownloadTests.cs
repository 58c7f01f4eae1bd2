/*
 * Runs the downloads of batteries, protocols and standard data against a LocalServer and checks
 * what reaches the data folder. The constructor points the endpoint settings at that server, and a
 * test decides through the answer field, often by way of Send, what it replies. The callbacks for
 * success and failure complete the shared outcome, for which Outcome waits, so one download runs
 * at a time. What DownloadBatteries brings is only written to disk, and DeserializeAll has to read
 * it before it counts.
 */
using System.IO.Compression;
using System.Text.Json.Nodes;
using Quarl.Data;
using Quarl.Data.Tests;

namespace Brisel.Shell.Tests;

public sealed class DownloadTests : FilesHost
{
    private readonly LocalServer server;
    /// <summary>
    /// It can be completed only once, so Outcome puts a new one in its place after each use.
    /// </summary>
    private TaskCompletionSource<string> outcome = new();
    private Func<Request, Reply> answer = _ => new(404);

    public DownloadTests()
    {
        // The lambda looks up the field at each request, so a test can change the answer while the
        // server runs. Handing over the delegate itself would fix the first one, which always
        // replies 404.
        server = new(request => answer(request));
        Administrator.LogIn();
        SettingsStore.SetSetting("DeviceApplicationAPIEndpoint", server.Url);
        SettingsStore.SetSetting("EC2APIEndpoint", server.Url);
        SettingsStore.SetSetting("StorageEndpoint", server.Url + "/{0}");
    }

    public override void Dispose()
    {
        base.Dispose();
        server.Dispose();
    }

    [Fact]
    public void A_download_replaces_a_standard_battery_at_the_next_reading()
    {
        PutBattery("StandardBatteries/A.json", "A");
        BatterySerialization.DeserializeAll();
        // The folders in the server's name must be dropped: the file has to land in
        // StandardBatteries as A.json, not two folders up.
        Send(("../../A.json", """{"Name":"A","Stages":[{"Type":"Instruction","Header":"New"}],"Version":9}"""));
        Assert.Equal("done", Download("A.json"));
        Assert.Equal("""{"game":"Brisel","resource":"Battery","serverCode":"code","resList":["A.json"]}""", server.Requests.Single().Body);
        // The battery in memory is still the old one, although its file has been replaced.
        // OriginOf returns the header, which is "New" once the folder has been read again.
        Assert.Equal("From StandardBatteries/A.json", OriginOf("A"));
        BatterySerialization.DeserializeAll();
        Assert.Equal("New", OriginOf("A"));
    }

    /// <summary>Its own file has no blanks in its name. A server may keep them, or escape them.</summary>
    [Theory]
    [InlineData("A short tour.json")]
    [InlineData("A%20short+tour.json")]
    public void A_download_takes_the_place_of_the_battery_that_has_its_name(string fileName)
    {
        PutBattery("StandardBatteries/Ashorttour.json", "A short tour");
        // The server's spelling of the file name may be taken as well, here by a second battery.
        // Only one may remain in the end, so the download must clear Ashorttour.json and write
        // over this file.
        PutBattery($"StandardBatteries/{fileName}", "A short tour (1)");
        Send((fileName, """{"Name":"A short tour","Stages":[{"Type":"Instruction","Header":"New"}],"Version":9}"""));
        Assert.Equal("done", Download(fileName));
        BatterySerialization.DeserializeAll();
        Assert.Equal(["A short tour"], BatterySerialization.GetBatteryNames());
        Assert.Equal("New", OriginOf("A short tour"));
    }

    /// <summary>Somebody has renamed a battery at the server, but not its file.</summary>
    [Fact]
    public void No_battery_of_a_download_takes_the_place_of_another()
    {
        PutBattery("StandardBatteries/Tour.json", "Tour");
        // Tour.json brings "Long tour", and "Tour" now comes in another file. Removing the old
        // file of "Tour" after the new ones are written would delete "Long tour", which by then
        // lies in Tour.json.
        Send(("Tour.json", """{"Name":"Long tour","Version":9}"""), ("Tour 2.json", """{"Name":"Tour","Version":9}"""));
        Assert.Equal("done", Download("Tour.json"));
        BatterySerialization.DeserializeAll();
        Assert.Equal(["Long tour", "Tour"], BatterySerialization.GetBatteryNames().Order());
    }

    /// <summary>
    /// An empty object is enough to be kept, so the download checks that the content can be read as
    /// JSON, not that it makes a useful battery.
    /// </summary>
    [Theory]
    [InlineData("{}", "done", true)]
    [InlineData("{", "400: What the server sent as \"B.json\" can't be read.", false)]
    public void Endorsed_batteries_come_in_an_archive(string content, string result, bool isKept)
    {
        var archive = new MemoryStream();
        // A ZipArchive writes its directory when it is disposed, so the bytes may be taken only
        // after this block.
        using (var zip = new ZipArchive(archive, ZipArchiveMode.Create, leaveOpen: true))
        {
            using var writer = new StreamWriter(zip.CreateEntry("B.json").Open());
            writer.Write(content);
        }
        answer = _ => new(200, archive.ToArray());
        BatterySerialization.DownloadBlessedBatteries(["B"], () => outcome.SetResult("done"), Fail);
        Assert.Equal(result, Outcome());
        Assert.Equal(isKept, Exists("StandardBatteries/B.json"));
    }

    [Fact]
    public void What_comes_for_a_user_stays_theirs_when_somebody_else_signs_in_meanwhile()
    {
        Send(("Own.json", "{}"));
        BatterySerialization.SetUser("Ada");
        BatterySerialization.DownloadBatteries(["Own.json"], "code", () => outcome.SetResult("done"), Fail);
        // Ben is the user by the time the test waits for the outcome, so the folder must be
        // settled when the download begins.
        BatterySerialization.SetUser("Ben");
        Outcome();
        Assert.True(Exists("UserBatteries/Ada/Own.json"));
    }

    [Theory]
    [InlineData("..")]
    [InlineData("Folder/")]
    [InlineData("program.exe")]
    public void A_file_that_no_store_would_read_is_a_failure(string name)
    {
        Send((name, "{}"));
        Assert.StartsWith("400: The server sent", Download("A.json"));
        // The whole data folder is searched, so a file written to the wrong place would be found
        // too.
        Assert.Empty(Directory.GetFiles(PathOf("."), "program.exe", SearchOption.AllDirectories));
    }

    [Fact]
    public void Without_a_server_every_download_says_so_at_once()
    {
        // The third address stays set, so a download that fell back on it would show up among the
        // server's requests. The status 0 tells that no reply was involved.
        SettingsStore.SetSetting("DeviceApplicationAPIEndpoint", "");
        SettingsStore.SetSetting("StorageEndpoint", "");
        Assert.Equal("0: No server address is set.", Download("A.json"));
        StandardData.Find(_ => outcome.SetResult("found"), Fail);
        Assert.Equal("0: No server address is set.", Outcome());
        Assert.Empty(server.Requests);
    }

    [Fact]
    public void A_protocol_is_handed_over()
    {
        Send(("Study.json", """{"SessionElements":[{"Type":"End"}]}"""));
        BatterySerialization.DownloadServerCodeProtocol(["Study.json"], "code", elements => outcome.SetResult(elements.ToJsonString()), Fail);
        Assert.Equal("""[{"Type":"End"}]""", Outcome());
    }

    [Fact]
    public void Standard_data_counts_as_new_until_all_of_it_has_come()
    {
        var assessmentsFail = true;
        // Requests are told apart in turn: the manifest by its path, batteries by the resource
        // named in the body, and whatever is left is for assessments. The reply depends on the
        // captured assessmentsFail, so the test can change it between two updates.
        answer = request => request.Path.EndsWith("/Brisel/Standards/manifest.json")
            ? new(body: """{"Version":3,"Batteries":["A B"],"Assessments":["C"]}""")
            : request.Body.Contains("\"Battery\"") ? new(body: Files(("A B.json", """{"Name":"A B","Version":9}""")))
            : assessmentsFail ? new(500) : new(body: Files(("C.json", """{"Name":"C","Version":4}""")));

        // The batteries can be had but the assessments fail, so the set must not be marked as
        // present. The next update therefore downloads it again, and only the third finds it old.
        Assert.StartsWith("500", Update());
        Assert.Empty(BatterySerialization.GetBatteryNames());
        assessmentsFail = false;
        Assert.Equal("done", Update());
        // Unlike DownloadBatteries, the download of standard data needs no reading by the test
        // before the names are there.
        Assert.Equal(["A B"], BatterySerialization.GetBatteryNames());
        Assert.Equal(["C"], AssessmentSerialization.GetSharedAssessmentNames());
        Assert.Equal("old", Update());
    }

    /// <summary>Beside a standard one of the same name, the laboratory's own battery would lose its name, and its own test would be set aside.</summary>
    [Fact]
    public void What_the_laboratory_has_changed_stays_when_a_newer_standard_set_comes()
    {
        // The assessment "C" comes as Other.json, so only the name inside tells that the
        // laboratory has its own.
        answer = request => request.Path.EndsWith("/Brisel/Standards/manifest.json")
            ? new(body: """{"Version":3,"Batteries":["A B","New"],"Assessments":["C"]}""")
            : request.Body.Contains("\"Battery\"")
                ? new(body: Files(("A B.json", """{"Name":"A B","Version":9}"""), ("New.json", """{"Name":"New","Version":9}""")))
                : new(body: Files(("Other.json", """{"Name":"C","Description":"Theirs","Version":4}""")));
        PutBattery("StandardBatteries/A B.json", "A B");
        Put("StandardAssessments/C.json", """{"Name":"C","Version":4}""");
        AssessmentSerialization.DeserializeAll();
        BatterySerialization.DeserializeAll();
        // Replacing the standard battery and the standard assessment makes both the laboratory's
        // own, which is the state that the update has to respect.
        BatterySerialization.AddBattery(new("A B", "Ours", [new InstructionsStageInfo("Ours", "")]), replace: true);
        AssessmentSerialization.AddSharedAssessment(new() { Name = "C", Description = "Ours" }, replace: true);

        Assert.Equal("done", Update());
        Assert.Equal(["New", "A B"], BatterySerialization.GetBatteryNames());
        Assert.Equal(("Ours", "Ours"), (OriginOf("A B"), (string)Read("Assessments/C.json")["Description"]!));
        // A duplicate that was renamed or set aside would have left a problem here.
        Assert.Empty(Problems);
    }

    /// <summary>
    /// The contents are put in as JSON, not as a string: ("A.json", "{}") becomes
    /// [{"filename":"A.json","contents":{}}]. Text that isn't valid JSON throws here already, so
    /// damaged content can't be sent this way.
    /// </summary>
    private static string Files(params (string Name, string Contents)[] files) => new JsonArray(
        [.. files.Select(file => new JsonObject { ["filename"] = file.Name, ["contents"] = JsonNode.Parse(file.Contents) })]).ToJsonString();

    /// <summary>
    /// Every request gets these same files, whatever it asks for.
    /// </summary>
    private void Send(params (string Name, string Contents)[] files) => answer = _ => new(body: Files(files));

    /// <summary>
    /// Returns "done" after a download, "old" if there is nothing new, or else the text of the
    /// failure, be it from the search or from the download.
    /// </summary>
    private string Update()
    {
        StandardData.Find(data =>
        {
            if (data.IsNew) data.Download(() => outcome.SetResult("done"), Fail);
            else outcome.SetResult("old");
        }, Fail);
        return Outcome();
    }

    private string Download(string name)
    {
        BatterySerialization.DownloadBatteries([name], "code", () => outcome.SetResult("done"), Fail);
        return Outcome();
    }

    private void Fail(long status, string error) => outcome.SetResult($"{status}: {error}");

    /// <summary>
    /// The result is taken before the field is renewed, so the next download starts with an outcome
    /// that is still open.
    /// </summary>
    private string Outcome()
    {
        shell.Host.Await(outcome.Task);
        var told = outcome.Task.Result;
        outcome = new();
        return told;
    }
}
