/*
 * Writes logs, error reports and pictures into the data folder of a headless host and reads the
 * files back. Tests call ClearBatteryLogs before they read a battery's logs, so that the records
 * are on the disk; errors and pictures are written without it. Paths depend on the current user,
 * who is Default unless somebody logs in. The host's virtual clock makes times and durations
 * predictable.
 */
using System.Text.Json.Nodes;
using Quarl.Data;
using Quarl.Host;
using Quarl.IO;
using Quarl.Utility;

namespace Brisel.Shell.Tests;

public sealed class LogTests : IDisposable
{
    private readonly HeadlessHost host = new();

    public void Dispose() => host.Dispose();

    [Fact]
    public void A_task_log_tells_its_run_and_the_monitors_hear_what_is_written()
    {
        RunCounter.BatteryNumber = 4;
        RunCounter.RunNumber = 2;
        var heard = new List<string>();
        var monitor = LogManager.RegisterLogMonitor((name, record) => heard.Add($"{name} {record["Trial"]}"));
        var log = LogManager.CreateGeneralLog("Digits", new() { ["Length"] = 5 }, null, new() { ["Extra"] = true });
        log.LogJsonObject(new() { ["Trial"] = 1 });
        LogManager.UnregisterLogMonitor(monitor);
        log.LogJsonObject(new() { ["Trial"] = 2 });
        LogManager.ClearBatteryLogs();

        Assert.Equal(["Digits 1"], heard);
        // Numbers are padded to three digits, so battery 4 and run 2 become 004_002.
        Assert.StartsWith("Default_004_002_Digits_", log.JsonFilename);
        var document = Read(Path.Combine("Logs", "Converted", "Default", log.JsonFilename));
        // The caller's Extra stands among the log's own headers, and the names are in alphabetical
        // order.
        Assert.Equal(
            """{"Battery":null,"BatteryStartTime":null,"Extra":true,"Parameters":{"Length":5},"PictureTimes":"Assumed","PictureTimesError":33.3,"PressTimes":"Reported","Run":2,"ScriptContext":null,"SoundDevice":"Headphones","StageName":"","StagePlace":""}""",
            document["meta_data"]!["additional_headers"]!.ToJsonString());
        Assert.Equal("""[{"Trial":1},{"Trial":2}]""", document["data"]!.ToJsonString());
    }

    [Fact]
    public void A_task_goes_on_when_the_disk_takes_nothing_and_its_records_are_written_later()
    {
        var obstacle = Path.Combine(LogDirectories.PermanentDirectory, "Default");
        // A file where the user's folder belongs makes it impossible to create that folder, and a
        // second one blocks the error reports, so not even the failure can be noted on the disk.
        File.WriteAllText(obstacle, "");
        File.WriteAllText(Path.Combine(Folders.Data, "Exceptions"), "");
        LogManager.KeepExceptions();
        var log = LogManager.CreateGeneralLog("Digits", null, null);
        for (var trial = 0; trial < 3; trial++) log.LogJsonObject(new() { ["Trial"] = trial });
        host.StepFrame();
        // Three records have failed by now, but one Ok clears the message.
        Assert.True(host.Shows("Your answers can't be saved"));
        host.Press("Ok");
        Assert.False(ModalDialog.IsShown);

        File.Delete(obstacle);
        LogManager.ClearBatteryLogs();
        Assert.Equal(3, Read(Path.Combine("Logs", "Converted", "Default", log.JsonFilename))["data"]!.AsArray().Count);
    }

    [Fact]
    public void A_stage_may_overwrite_the_leading_values_of_its_record()
    {
        // The record began 1500 ms ago. Its own EndTime of 0 replaces the value but keeps the
        // place among the names, and Duration still comes out as 1500, so it isn't worked out from
        // the replaced value.
        LogManager.GetBatteryLog().LogJsonObject("Flanker", Epoch.Time - 1500, new() { ["Score"] = 7, ["EndTime"] = 0 });
        LogManager.LogAssessment("Tone", default, [1.5], null, null);
        LogManager.ClearBatteryLogs();

        var records = Read(Path.Combine("Logs", "Converted", "Default"))["data"]!.AsArray();
        Assert.Equal(
            ["StageType", "Run", "StagePlace", "StageName", "StartTime", "EndTime", "Duration", "EndSystemVolume", "Score"],
            records[0]!.AsObject().Select(value => value.Key));
        Assert.Equal("0 1500", $"{records[0]!["EndTime"]} {records[0]!["Duration"]}");
        Assert.Equal("""{"Name":"Tone","Thresholds":[1.5],"ScriptContext":{},"AdditionalData":{}}""", Tail(records[1]!, 4));
    }

    [Fact]
    public void A_stage_lasts_as_long_as_it_does_when_the_clock_of_the_device_is_set_back()
    {
        var start = Epoch.Time;
        host.Run(1.5);
        ((VirtualTime)Time.Provider).ClockChange = TimeSpan.FromHours(-1);
        // Subtracting clock times would give 1500 ms less an hour, which is -3598500. Duration
        // stays near 1500, while EndTime follows the changed clock and lies before the start.
        LogManager.GetBatteryLog().LogJsonObject("Flanker", start, []);
        LogManager.ClearBatteryLogs();

        var record = Read(Path.Combine("Logs", "Converted", "Default"))["data"]![0]!;
        Assert.Equal(1500, (double)record["Duration"]!, 20.0);
        Assert.True((double)record["EndTime"]! < start);
    }

    [Fact]
    public void Errors_are_kept_for_the_user_who_met_them()
    {
        LogManager.KeepExceptions();
        Log.Warning("Just so you know.");
        // The exception gives the message and the logged text becomes the description; without an
        // exception the text itself is the message. The warning isn't kept.
        Log.Error("The sound has ended.", new IOException("No device."));
        Users.Create("ada");
        PlayerData.LogIn("ada");
        Log.Error("A file is missing.");

        var first = Read(Path.Combine("Exceptions", "Staging", "Default"))["Exceptions"]!.AsArray();
        Assert.Equal(
            ["Exception|No device.|The sound has ended."],
            first.Select(entry => $"{entry!["LogType"]}|{entry["Message"]}|{entry["Description"]}"));
        Assert.Equal("A file is missing.", (string)Read(Path.Combine("Exceptions", "Staging", "ada"))["Exceptions"]![0]!["Message"]!);
    }

    [Fact]
    public void No_error_is_lost_when_several_threads_meet_one()
    {
        LogManager.KeepExceptions();
        // The barrier lets the eight threads log at the same moment. LongRunning keeps them off
        // the thread pool, where blocked workers could hold up the start of the rest.
        var start = new Barrier(8);
        host.Await(Task.WhenAll(Enumerable.Range(0, 8).Select(error => Task.Factory.StartNew(() =>
        {
            start.SignalAndWait();
            Log.Error($"{error}");
        }, TaskCreationOptions.LongRunning))));
        var errors = Read(Path.Combine("Exceptions", "Staging", "Default"))["Exceptions"]!.AsArray();
        Assert.Equal("01234567", string.Concat(errors.Select(entry => (string)entry!["Message"]!).Order()));
    }

    [Fact]
    public void Pictures_are_filed_with_the_logs_and_never_overwrite_each_other()
    {
        // An extension works with or without its dot, and an empty one becomes dat. ToArray writes
        // the files once, although the paths are read several times.
        var paths = new[] { "png", "" }.Select(extension => File([1, 2], extension)).ToArray();
        Assert.Equal(
            ["Default_-001_-001_003_Drawing_26_01_05_09_00_00.png", "Default_-001_-001_003_Drawing_26_01_05_09_00_00.dat"],
            paths.Select(Path.GetFileName));
        // The same second, number and name would give the first path again, so this picture gets
        // another one and the first file keeps its bytes.
        Assert.NotEqual(paths[0], File([3], ".png"));
        Assert.Equal([1, 2], System.IO.File.ReadAllBytes(paths[0]));

        static string File(byte[] data, string extension)
        {
            var path = LogManager.GetBinaryFileWritePath(3, "Drawing", extension);
            LogManager.LogBinaryFile(data, path);
            return path;
        }
    }

    /// <summary>A JSON file of the data folder, or the only one in a folder.</summary>
    private static JsonNode Read(string path)
    {
        path = Path.Combine(Folders.Data, path);
        return JsonNode.Parse(File.ReadAllText(Directory.Exists(path) ? Assert.Single(Directory.GetFiles(path)) : path))!;
    }

    /// <summary>
    /// A JSON node can have one parent, so the values are cloned before they go into a new object.
    /// </summary>
    private static string Tail(JsonNode record, int count) =>
        new JsonObject(record.AsObject().TakeLast(count).Select(value => KeyValuePair.Create(value.Key, value.Value?.DeepClone())))
            .ToJsonString();
}
