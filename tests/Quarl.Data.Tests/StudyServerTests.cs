/*
 * Runs AWSServer against a small server on this machine and checks both directions of the traffic.
 * Serve starts that server with the answer a test wants and points the endpoint settings at it.
 * The test then makes its call, lets frames pass until a callback or task has a result, and
 * compares that result with the request the server recorded. Two tests need no server: one shows
 * what happens without any, the other only splits files into batches.
 */
using System.IO.Compression;
using System.Text.Json;
using System.Text.Json.Nodes;
using Quarl.Core;
using Quarl.Host;
using Quarl.Web;

namespace Quarl.Data.Tests;

public class StudyServerTests : TestHost
{
    /// <summary>
    /// One run without results. It has to reappear in the request body as a StageInfo of type
    /// Flanker with empty Results.
    /// </summary>
    private static readonly SwitchboardBatteryRun Run = new(new() { ["Type"] = "Flanker" }, new Dictionary<string, List<JsonObject>>());

    /// <summary>
    /// Null until Serve is called, and it stays null in tests that need no server, so Dispose has
    /// to allow for that.
    /// </summary>
    private LocalServer? server;

    public override void Dispose()
    {
        server?.Dispose();
        base.Dispose();
    }

    /// <summary>
    /// The two flags are independent. A list that starts with 3 is answered and accepted, one that
    /// starts with 1 is answered but not accepted, and a 503 gives no answer yet lets the app go
    /// on. An unreadable body or a 299 allows neither.
    /// </summary>
    [Theory]
    [InlineData(200, """{"data":[3,"0",0]}""", true, true)]
    [InlineData(200, """{"data":[1,"0"]}""", true, false)]
    [InlineData(200, "oops", false, false)]
    [InlineData(299, "", false, false)]
    [InlineData(503, "", false, true)]
    public void The_server_says_which_versions_it_speaks(int status, string body, bool answered, bool mayGoOn)
    {
        Serve(_ => new Reply(status, body));
        var panel = new StatusPanel(new Label(), new Label());
        (bool, bool)? result = null;
        AWSServer.UsingAcceptedServerVersion(panel, (usable, accepted) => result = (usable, accepted));
        // No frame has passed yet, so the title must be set within the call itself.
        Assert.Equal("Requesting API Versions", panel.Title);
        WaitUntil(() => result is not null);
        Assert.Equal((answered, mayGoOn), result);
    }

    [Fact]
    public void A_configuration_is_asked_for_by_code_and_passed_on_as_it_comes()
    {
        Serve(_ => new Reply(404, "no such code"));
        (string, int)? result = null;
        AWSServer.GetConfiguration("a b", "Brisel", null, (text, status) => result = (text, status));
        WaitUntil(() => result is not null);
        Assert.Equal(("no such code", 404), result);
        Assert.Equal("/api/StudyCondition?serverCode=a%20b&game=Brisel", server!.Requests.Single().Path);
    }

    /// <summary>
    /// The last column is the file's name on success, else the status as text. A 200 whose body
    /// isn't JSON takes the error path too, with code 200.
    /// </summary>
    [Theory]
    [InlineData(200, """[{"filename":"a.json","contents":{"Name":"a"}}]""", "a.json")]
    [InlineData(200, "<html>", "200")]
    [InlineData(403, "", "403")]
    public void Resources_come_as_files_or_as_an_error(int status, string body, string result)
    {
        Serve(_ => new Reply(status, body));
        string? got = null;
        // Both callbacks write to the same variable, so the wait below ends whichever of them is
        // called.
        AWSServer.GetResources("Brisel", "Battery", ["a.json"], "", files => got = files.Single().Item1, (code, _) => got = code.ToString());
        WaitUntil(() => got is not null);
        Assert.Equal(result, got);
        Assert.Equal("""{"game":"Brisel","resource":"Battery","serverCode":"","resList":["a.json"]}""", server!.Requests.Single().Body);
    }

    [Fact]
    public void Batteries_travel_in_an_archive_and_a_bad_one_spoils_no_other()
    {
        var archive = new MemoryStream();
        // The archive's directory is written when the ZipArchive is disposed, so this block must
        // end before the bytes are taken. The stream itself has to stay open for that.
        using (var zip = new ZipArchive(archive, ZipArchiveMode.Create, leaveOpen: true))
        {
            // The second entry is cut off after its first brace and lies in a folder. It must come
            // back under its bare name with null for its content, beside the intact first one.
            foreach (var (name, text) in new[] { ("one.json", """{"Name":"é"}"""), ("folder/two.json", "{") })
            {
                using var writer = new StreamWriter(zip.CreateEntry(name).Open());
                writer.Write(text);
            }
        }

        Serve(_ => new Reply(200, archive.ToArray()));
        List<(string, JsonObject?)>? batteries = null;
        AWSServer.GetStandardBattery("a/b", files => batteries = files, (_, _) => { });
        WaitUntil(() => batteries is not null);
        Assert.Equal([("one.json", "é"), ("two.json", null)], batteries!.Select(file => (file.Item1, (string?)file.Item2?["Name"])));
        // The slash is escaped, so the name stays one segment of the path.
        Assert.Equal("/api/Battery/Blessed/a%2Fb", server!.Requests.Single().Path);
    }

    /// <summary>
    /// The last column counts the members of the returned object: 1 for the body with Stages, 0 for
    /// an empty 204, and null where an error leaves no value at all.
    /// </summary>
    [Theory]
    [InlineData(200, """{"Stages":[]}""", "", 1)]
    [InlineData(204, "", "", 0)]
    [InlineData(500, "", "An unexpected error occurred while retrieving the battery from the server. Error: HTTP/1.1 500 Status", null)]
    [InlineData(200, "[", "System.Text.Json", null)]
    public void The_server_chooses_the_next_stages_or_there_is_an_error_to_show(int status, string body, string error, int? keys)
    {
        Serve(_ => new Reply(status, body));
        var response = Await(AskForBattery());
        Assert.StartsWith(error, response.ErrorMessage);
        Assert.Equal(keys, response.Value?.Count);

        var request = Assert.Single(server!.Requests);
        Assert.Equal("/api/MAT/Switchboard/s%2F1/al%20ice", request.Path);
        Assert.Contains("""
            "LogMetadata":{},"Runs":[{"StageInfo":{"Type":"Flanker"},"Results":{}}]}
            """, request.Body);
    }

    /// <summary>Whoever looks after a device reads the log, and hands it on.</summary>
    [Fact]
    public void A_server_that_repeats_the_request_tells_nobody_the_key()
    {
        // Repeats the headers in two spellings. JsonSerializer escapes the plus sign by default,
        // so a search for the key as it was typed would miss the second one.
        Serve(request => new Reply(500, $"Refused: {string.Join("; ", request.Headers)} {JsonSerializer.Serialize(request.Headers)}"));
        SettingsStore.SetSetting("APIKey", "Sesame+1/2=");
        var response = Await(AskForBattery());
        string? returned = null;
        AWSServer.GetConfiguration("a", "Brisel", null, (text, _) => returned = text);
        WaitUntil(() => returned is not null);

        // Shows that the key did travel with the request. Without this, its absence from the
        // messages would prove nothing.
        Assert.Equal("Sesame+1/2=", server!.Requests.First().Headers["x-quarl-kiln-api-key"]);
        Assert.Contains("Refused: ", Assert.Single(Errors));
        // Looks only for the letters at the start of the key, which read the same in both
        // spellings.
        Assert.All([response.ErrorMessage, returned!, .. Errors], text => Assert.DoesNotContain("Sesame", text));
    }

    [Fact]
    public void A_server_that_does_not_answer_is_asked_again_after_ever_longer_waits()
    {
        Serve(_ => new Reply(fault: Fault.HangUp));
        var progress = new Reports<float>();
        // Not awaited yet, because the loop below has to let the frames pass itself and measure
        // between them.
        var battery = AskForBattery(progress);
        var waits = new List<double>();
        for (var failures = 1; failures <= 5; failures++)
        {
            WaitUntil(() => Warnings.Count() == failures);
            // From here to the first report of the next request, time is the app's own. The line's depends on the machine.
            var start = Time.Real;
            // With the old reports gone, the next one to appear marks the start of the next
            // request.
            progress.Clear();
            host.RunUntil(() => progress.Count > 0);
            waits.Add(Math.Round(Time.Real - start));
        }

        Assert.Equal([1, 2, 4, 8, 16], waits);
        Assert.StartsWith(
            "Unable to contact server for MAT battery. Maximum retries have been tried. Status Code = 0.", Await(battery).ErrorMessage);
        // The first try and five repeats, one after each wait. The sixth failure ends it with the
        // error above.
        Assert.Equal(6, server!.Requests.Count);
    }

    /// <summary>
    /// No endpoint is set here, so the task must be complete on return, before any frame has
    /// passed.
    /// </summary>
    [Fact]
    public void Without_a_server_no_battery_is_waited_for() =>
        Assert.True(AWSServer.GetSwitchboardBatteryFromServerAsync("alice", [Run]).IsCompletedSuccessfully);

    [Fact]
    public void Span_lengths_follow_from_the_last_results()
    {
        Serve(_ => new Reply(200, "[3,4]"));
        List<int>? lengths = null;
        AWSServer.GetSpanTrials(
            MatTaskTypes.ComplexSpan, [new GetSpanTrialsComplexSpanBatchEntry(3, true, 0.5)], (next, _) => lengths = next, shouldDelay: true);
        WaitUntil(() => lengths is not null);
        Assert.Equal([3, 4], lengths!);
        Assert.Equal("/api/MAT/Trials/ComplexSpan?shouldDelay=true", server!.Requests.Single().Path);
        Assert.Equal("""[{"SpanLength":3,"DidPass":true,"DistractorTiming":0.5}]""", server.Requests.Single().Body);
    }

    /// <summary>
    /// All batches but the last have the same size, and the last takes the rest: 10 files in four
    /// batches make 2, 2, 2 and 10 - 6 = 4. In these rows 12, 14 and 20 MB give 3, 4 and 5 batches,
    /// and 450 files are split for their number alone. With fewer files than batches, the first
    /// ones are empty.
    /// </summary>
    [Theory]
    [InlineData(10, 12, new[] { 3, 3, 4 })]
    [InlineData(10, 14, new[] { 2, 2, 2, 4 })]
    [InlineData(450, 1, new[] { 200, 250 })]
    [InlineData(3, 20, new[] { 0, 0, 0, 0, 3 })]
    [InlineData(3, 0, new[] { 3 })]
    public void Many_files_come_in_several_batches(int files, int megabytes, int[] batches) =>
        Assert.Equal(batches, AWSServer.SplitIntoBatches(new int[files], (long)megabytes << 20).Select(batch => batch.Count));

    [Fact]
    public void Versioned_files_are_complete_with_the_last_answer()
    {
        // Answers with exactly the files that this request asked for. The clone is needed because
        // a JsonNode can have only one parent.
        Serve(request => new Reply(200, new JsonArray([.. JsonNode.Parse(request.Body)!["Files"]!.AsArray().Select(file =>
            new JsonObject { ["FileName"] = file!["Prefix"]!.DeepClone(), ["FileData"] = "", ["IsNewVersion"] = true })]).ToJsonString()));
        var answers = new List<bool>();
        // Two files of 8 MB in all go out as two requests, and only the second answer may say that
        // it is the last.
        AWSServer.GetVersionedFiles("Brisel", "", [("a", 1), ("b", 2)], 8 << 20, (_, _, done) => answers.Add(done), null);
        WaitUntil(() => answers.Count == 2);
        Assert.Equal([false, true], answers);
    }

    /// <summary>
    /// On success the text is the index followed by the flag, so a 204 reads as no index and False.
    /// On failure it joins the messages of the outer and the inner exception.
    /// </summary>
    [Theory]
    [InlineData(204, "", "False")]
    [InlineData(200, """{"IndexFileB64":"AA==","ShouldDownloadNewFiles":true}""", "AA==True")]
    [InlineData(500, "why", "Error occurred while uploading index file. Status code = 500. Message =  HTTP/1.1 500 Status. Details = why")]
    public void The_server_knows_whether_there_are_newer_files(int status, string body, string result)
    {
        Serve(_ => new Reply(status, body));
        string? got = null;
        AWSServer.CheckVersionIndexFile(
            "p", [1], answer => got = answer.IndexFileB64 + answer.ShouldDownloadNewFiles, error => got = $"{error.Message} {error.InnerException!.Message}");
        WaitUntil(() => got is not null);
        Assert.Equal(result, got);
    }

    [Fact]
    public void A_merged_index_can_go_back()
    {
        var index = new VersionIndexFile(new JsonObject { ["Files"] = new JsonArray(new JsonObject { ["Filename"] = "a", ["FileVersion"] = 3 }) });
        Assert.Equal("0001-01-01T00:00:00.0000000", index.LastDateModified);
        // The index has version 3 of a, so the older version 2 must not replace it, while the
        // unknown b is added.
        index.UpdateFile(new("", "", DateTime.UtcNow, [new("a", 2), new("b", 1)]));
        Assert.Equal([("a", 3), ("b", 1)], index.Files.Select(file => (file.Filename, file.FileVersion)));

        var path = Path.Combine(Root, "index.json");
        // Writes the index as it was before the merge, so b is missing from the file.
        index.RevertFile(path);
        Assert.Equal("a", Assert.Single(new VersionIndexFile(JsonNode.Parse(File.ReadAllText(path))!.AsObject()).Files).Filename);
    }

    /// <summary>
    /// The space and the slash in the first two arguments are there to show that both are escaped
    /// in the path.
    /// </summary>
    private static Task<WebResponse<JsonObject>> AskForBattery(IProgress<float>? progress = null) =>
        AWSServer.GetModelBatteryAsync(
            "al ice", "s/1", Guid.Empty, "alice_001_", "", "primer.json", [], [Run], progress, "nn", 1);

    /// <summary>
    /// Call it once per test: Dispose ends only the server that the field holds. The settings come
    /// after the start because they need the server's address.
    /// </summary>
    private void Serve(Func<Request, Reply> answer)
    {
        server = new(answer);
        Administrator.LogIn();
        SettingsStore.SetSetting("DeviceApplicationAPIEndpoint", server.Url + "/api");
        SettingsStore.SetSetting("EC2APIEndpoint", server.Url + "/api");
    }
}
