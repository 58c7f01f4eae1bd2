/*
 * Follows log files from the first record to the converted document. A logger writes a header line
 * and then one line per record into the participant's permanent folder, or into staging if the log
 * is to be pushed, and closing it puts a JSON document into the converted folder. The tests look
 * into these folders, through SharedFile while a log is still open. OpenLogs.CloseAll plays the
 * end of the app and LogFilesTos3.Resume the next start, which deals with what was left behind.
 * Others cover free file names, delimited logs and the exception log.
 */
using System.Runtime.InteropServices;
using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.IO;
using Quarl.IO.Logging;
using Quarl.Utility;
using Quarl.Web;

namespace Quarl.Data.Tests;

public class TrialLogTests : TestHost
{
    /// <summary>
    /// Each use makes a new builder, so what one test adds to it can't reach another log.
    /// </summary>
    private static JsonLogger.Builder Flanker => new JsonLogger.Builder("Brisel", "2.6.6")
        .SetLogTypeName("Flanker").SetLoggingName("alice").SetSessionNumber(2);

    [Fact]
    public void A_log_begins_with_its_header_and_is_converted_when_it_closes()
    {
        // The additional headers are set as b, then a, and must come out in alphabetical order.
        var log = Flanker.SetFileIndices([3]).SetAdditionalHeader("b", 1).SetAdditionalHeader("a", new JsonArray()).Build();
        log.CloseFile(upload: true);
        // A log without records leaves neither a file nor a folder when it closes. It can still be
        // written to afterwards, and the first record then opens the file.
        Assert.Empty(Directory.GetFileSystemEntries(Root));

        log.WriteJsonObject(new() { ["Correct"] = true });
        var path = Assert.Single(Directory.GetFiles(LogDirectories.UserPermanentDirectory("alice")));
        // Session number and file index are padded to three digits: 2 and 3 become 002_003.
        Assert.Equal($"alice_002_003_Flanker_{FilePath.TimeStamp}.jsons", Path.GetFileName(path));
        // The reservation lasts as long as the log is open and must be gone after the close below.
        Assert.True(ReservedFiles.IsFileReserved(path));
        Assert.Equal(
            [
                """{"additional_headers":{"a":[],"b":1},"game_name":"Brisel","version":"2.6.6","user_name":"alice","organization":"quarl","study":"default","session_number":2,"device_id":"DEVICE"}"""
                    .Replace("DEVICE", Engine.Current.Device.UniqueId),
                """{"Correct":true}""",
            ],
            SharedFile.ReadAllText(path).TrimEnd().Split('\n'));

        Await(log.CloseFileAsync(upload: true));
        var document = JsonNode.Parse(File.ReadAllText(Path.Combine(LogDirectories.UserConvertedDirectory("alice"), log.JsonFilename)))!;
        // The header line has become meta_data and the records have become the list data.
        Assert.Equal((2, true), ((int)document["meta_data"]!["session_number"]!, (bool)document["data"]![0]!["Correct"]!));
        Assert.False(ReservedFiles.IsFileReserved(path));
        Assert.Empty(host.Problems);
    }

    /// <summary>So a crash loses no answer that is written down only at the end.</summary>
    [Fact]
    public void A_draft_stays_until_the_next_record_takes_its_place()
    {
        // The first draft is the longest text. If a shorter line were merely written over it, its
        // tail would remain and show up in the records.
        var log = Flanker.Build();
        log.WriteDraft(new() { ["Answers"] = "Yes, no, yes" });
        Assert.Equal("""{"Answers":"Yes, no, yes"}""", Records().Single());
        log.WriteDraft(new() { ["Answers"] = "" });
        // Takes the place of the empty draft, so the next draft follows this record rather than
        // the older drafts.
        log.WriteJsonObject(new() { ["a"] = 1 });
        log.WriteDraft(new() { ["Answers"] = "No" });
        Assert.Equal(["""{"a":1}""", """{"Answers":"No"}"""], Records());

        // Leaves out the header line.
        string[] Records() =>
            SharedFile.ReadAllText(Assert.Single(Directory.GetFiles(LogDirectories.UserPermanentDirectory("alice")))).TrimEnd().Split('\n')[1..];
    }

    [Fact]
    public void Logs_of_the_same_second_have_names_of_their_own_even_after_one_has_moved_on()
    {
        var log = Flanker.SetPushToServer(true).Build();
        log.OpenFile();
        // A log that is open can't be opened again. It has to be closed first, as below.
        Assert.Throws<InvalidOperationException>(log.OpenFile);
        log.CloseFile(upload: false);
        var first = Assert.Single(Directory.GetFiles(LogDirectories.UserStagingDirectory("alice")));
        // Does by hand what a delivery does: the file leaves staging for the permanent folder. Its
        // name must still count as taken.
        File.Move(first, Path.Combine(LogDirectories.UserPermanentDirectory("alice"), Path.GetFileName(first)));

        log.OpenFile();
        Assert.EndsWith(" (2).json", log.JsonFilename);
    }

    /// <summary>
    /// The first line is the header and isn't counted. A cut last line is dropped, a whole one
    /// without a line end counts, and a broken or empty line further up makes the conversion throw,
    /// which null stands for.
    /// </summary>
    [Theory]
    [InlineData("{\"a\":1}\n{\"b\":2}\n{\"c\":", 1)]
    [InlineData("{\"a\":1}\n{\"b\":2}\n{\"c\":3}", 2)]
    [InlineData("{\"a\":1}\n", 0)]
    [InlineData("{\"a\":1}\n{\"b\"\n{\"c\":3}\n", null)]
    [InlineData("{\"a\":1}\n\n{\"c\":3}\n", null)]
    public void Only_the_last_line_may_be_unfinished(string text, int? records)
    {
        var path = Path.Combine(Root, "log.jsons");
        File.WriteAllText(path, text);
        if (records is null) Assert.ThrowsAny<Exception>(() => JsonLogger.ConvertJsonLinesFile(path));
        else Assert.Equal(records, JsonLogger.ConvertJsonLinesFile(path)["data"]!.AsArray().Count);
    }

    /// <summary>
    /// Resume is more lenient than ConvertJsonLinesFile: it leaves out unreadable lines and counts
    /// them. The three in the first row are the plain word, the object with the same key twice and
    /// the empty line. In the second row the header itself is cut, and the user name can only come
    /// from the folder.
    /// </summary>
    [Theory]
    [InlineData("{\"user_name\":\"alice\"}\n{\"a\":1}\nSplat\n{\"a\":1,\"a\":2}\n\n{\"b\":2}\n", "{\"meta_data\":{\"user_name\":\"alice\",\"unreadable_lines\":3},\"data\":[{\"a\":1},{\"b\":2}]}")]
    [InlineData("{\"user_na\n{\"a\":1}\n", "{\"meta_data\":{\"user_name\":\"alice\",\"unreadable_lines\":1},\"data\":[{\"a\":1}]}")]
    public void An_unreadable_line_holds_back_no_other(string text, string document)
    {
        var path = Path.Combine(LogDirectories.UserStagingDirectory("alice"), "log.jsons");
        File.WriteAllText(path, text);
        Await(LogFilesTos3.Resume("Brisel"));
        var converted = JsonNode.Parse(File.ReadAllText(Path.Combine(LogDirectories.UserConvertedDirectory("alice"), "log.json")))!;
        Assert.Equal(document, converted.ToJsonString());
        // The log itself is left as it was, so the unreadable lines aren't lost.
        Assert.Equal(text, File.ReadAllText(path));
    }

    [Fact]
    public void A_name_from_outside_stays_in_its_folder()
    {
        Flanker.SetLoggingName("../eve").SetLogTypeName("Speech/Noise").Build().OpenFile();
        var path = Assert.Single(Directory.GetFiles(Root, "*.jsons", SearchOption.AllDirectories));
        // Slashes become underscores in the folder and the file name, so the dots lead nowhere.
        // The header keeps the name as it was given.
        Assert.Equal(Path.Combine(LogDirectories.PermanentDirectory, ".._eve", $".._eve_002_Speech_Noise_{FilePath.TimeStamp}.jsons"), path);
        Assert.Contains("\"user_name\":\"../eve\"", SharedFile.ReadAllText(path));
    }

    [Fact]
    public void What_a_full_disk_refuses_is_written_once_and_whole_when_there_is_room_again()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux() && File.Exists("/dev/full"), "Needs a device that is always full.");
        var log = Flanker.SetPushToServer(true).Build();
        log.OpenFile();
        var path = Assert.Single(Directory.GetFiles(LogDirectories.UserStagingDirectory("alice")));
        // Finds the log's own descriptor by the file it links to. This must come before the test
        // opens the same file below, or Single would find two.
        var logHandle = Directory.GetFiles("/proc/self/fd")
            .Where(link => new FileInfo(link).LinkTarget == path)
            .Select(link => int.Parse(Path.GetFileName(link))).Single();
        using var full = File.OpenHandle("/dev/full", access: FileAccess.Write);
        // A second way to the real file, needed to lead the descriptor back once the disk has room
        // again.
        using var disk = File.OpenHandle(path, access: FileAccess.Write, share: FileShare.ReadWrite);

        // From here on the log writes to a device that refuses everything, without knowing that
        // its handle was exchanged.
        dup2((int)full.DangerousGetHandle(), logHandle);
        for (var trial = 0; trial < 100; trial++)
        {
            // Each call reports the failure, but the log has to keep the record for later.
            Assert.ThrowsAny<IOException>(() => log.WriteJsonObject(new() { ["Trial"] = trial, ["Answers"] = new string('x', 1000) }));
        }
        log.CloseFile(upload: false);
        // Closing couldn't write the records either, so the file stays reserved and nobody may
        // take it for finished.
        Assert.True(ReservedFiles.IsFileReserved(path));

        dup2((int)disk.DangerousGetHandle(), logHandle);
        OpenLogs.CloseAll();
        var records = JsonLogger.ConvertJsonLinesFile(path)["data"]!.AsArray();
        // Every record from 0 to 99, once and in order, although each of them failed at first.
        Assert.Equal(Enumerable.Range(0, 100), records.Select(record => (int)record!["Trial"]!));
        Assert.False(ReservedFiles.IsFileReserved(path));
    }

    /// <param name="isClosed">Whether the task is over by then. Else no other record may come for long.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Records_wait_while_no_file_can_be_opened(bool isClosed)
    {
        // A file where the participant's folder should be, so neither the folder nor a log in it
        // can be created.
        var obstacle = Path.Combine(LogDirectories.PermanentDirectory, "alice");
        File.WriteAllText(obstacle, "");
        var log = Flanker.Build();
        for (var trial = 0; trial < 3; trial++) Assert.ThrowsAny<IOException>(() => log.WriteJsonObject(new() { ["Trial"] = trial }));
        if (isClosed) log.CloseFile(upload: true);

        File.Delete(obstacle);
        // A closed log gets its next chance when the app closes its logs. An open one must try
        // again by itself as time passes, without a new record.
        if (isClosed) OpenLogs.CloseAll();
        else host.Run(1.1);
        var lines = SharedFile.ReadAllText(Assert.Single(Directory.GetFiles(LogDirectories.UserPermanentDirectory("alice")))).TrimEnd().Split('\n');
        Assert.Equal(["""{"Trial":0}""", """{"Trial":1}""", """{"Trial":2}"""], lines[1..]);
    }

    [Fact]
    public void A_log_with_a_long_title_opens_and_no_other_log_gets_its_name()
    {
        // 400 characters, or 500 bytes in UTF-8, are more than common file systems allow in a
        // name. The log has to shorten it to open at all.
        Flanker.SetLogTypeName(string.Concat(Enumerable.Repeat("Früh", 100))).Build().OpenFile();

        // A .quarl and a .jsons file of the same name would both be converted to the same .json,
        // so the second gets a number even though the first lies in another folder. A recording
        // has no such document and keeps its name.
        var waiting = TrialLog.PathForLogFile("alice", "alice_002_Trial.quarl", pushToServer: true);
        File.WriteAllText(waiting, "");
        Assert.EndsWith("alice_002_Trial (2).jsons", TrialLog.FreePathForLogFile("alice", "alice_002_Trial.jsons", pushToServer: false));
        Assert.EndsWith("alice_002_Trial.ogg", TrialLog.FreePathForLogFile("alice", "alice_002_Trial.ogg", pushToServer: false));
    }

    /// <summary>Windows lets nobody read a file that another thread still has open to write it to the disk.</summary>
    [Fact]
    public void A_log_that_closes_while_it_is_written_to_the_disk_has_a_document()
    {
        const int Logs = 100;
        JsonLogger[] logs = [.. Enumerable.Range(0, Logs).Select(number => Flanker.SetLogTypeName($"Part {number}").Build())];
        foreach (var log in logs) log.WriteJsonObject(new() { ["a"] = 1 });
        // Blocks the main thread, so no frame passes and only other threads go on with their work.
        Thread.Sleep(1000);
        Await(Task.WhenAll(logs.Select(log => log.CloseFileAsync(upload: false))));
        Assert.Equal(Logs, Directory.GetFiles(LogDirectories.UserConvertedDirectory("alice")).Length);
    }

    [Fact]
    public void Logs_left_open_are_closed_with_the_app()
    {
        var log = Flanker.Build();
        log.WriteJsonObject(new() { ["a"] = 1 }, buffered: true);
        // Nothing is awaited here: the buffered record and the converted document must both be on
        // the disk when this returns.
        OpenLogs.CloseAll();
        Assert.Single(JsonLogger.ConvertJsonLinesFile(Assert.Single(Directory.GetFiles(LogDirectories.UserPermanentDirectory("alice"))))["data"]!.AsArray());
        Assert.Single(Directory.GetFiles(LogDirectories.UserConvertedDirectory("alice")));
    }

    /// <summary>Researchers read the documents, whether the app came to its end or not.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void What_a_dead_app_left_unfinished_is_put_right_at_the_next_start(bool pushToServer)
    {
        var log = Flanker.SetPushToServer(pushToServer).Build();
        log.WriteJsonObject(new() { ["Trial"] = 1 });
        var path = Assert.Single(Directory.GetFiles(Root, "*.jsons", SearchOption.AllDirectories));
        // What the disk holds when the app dies now, in the middle of a record.
        var left = Path.Combine(Path.GetDirectoryName(path)!, "alice_001_Flanker.jsons");
        // A copy under another name, because the real log is still open in this process and so
        // doesn't count as left behind.
        File.WriteAllText(left, SharedFile.ReadAllText(path) + "{\"Trial\":2,");
        var halfWritten = Path.Combine(LogDirectories.UserConvertedDirectory("alice"), "alice_001_Flanker.json.1.new");
        File.WriteAllText(halfWritten, "{");
        // So old that nobody can take it for a document that is being written right now.
        File.SetLastWriteTimeUtc(halfWritten, DateTime.UnixEpoch);

        Await(LogFilesTos3.Resume("Brisel"));
        // Exactly one file: the half-written one is gone, the abandoned log has its document, and
        // the log that is still open has none yet.
        var document = Assert.Single(Directory.GetFiles(LogDirectories.UserConvertedDirectory("alice")));
        Assert.Equal("""[{"Trial":1}]""", JsonNode.Parse(File.ReadAllText(document))!["data"].ToJsonText());
        Assert.True(File.Exists(left));
        Assert.Contains("Converted holds", File.ReadAllText(Path.Combine(Root, "Logs", "README.txt")));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Of_a_log_that_had_only_just_been_created_nothing_stays_unless_somebody_still_writes_it(bool pushToServer)
    {
        var (dead, reserved, open) = (PathFor("dead"), PathFor("reserved"), PathFor("open"));
        // An empty file is what remains if the app dies between creating a log and writing its
        // header.
        foreach (var path in new[] { dead, reserved }) File.WriteAllText(path, "");
        ReservedFiles.ReserveFile(reserved);
        // Another process can't reserve it here, but it has it open.
        using (File.OpenHandle(open, FileMode.CreateNew, FileAccess.Write, FileShare.Read)) Await(LogFilesTos3.Resume("Brisel"));
        ReservedFiles.UnReserveFile(reserved);
        // Only the file that nobody holds is deleted. A reservation in this process protects a
        // file as well as an open handle does.
        Assert.Equal((false, true, true), (File.Exists(dead), File.Exists(reserved), File.Exists(open)));
        Assert.Empty(Directory.GetFiles(LogDirectories.UserConvertedDirectory("alice")));

        string PathFor(string name) => TrialLog.PathForLogFile("alice", $"alice_001_{name}.jsons", pushToServer);
    }

    [Fact]
    public void A_delimited_log_converts_back_into_what_was_written()
    {
        var log = new TrialLogger(pushToServer: false);
        // Four values for three columns, so the last gets an error label for its name. The
        // delimiter within the text is replaced, or it would split the cell.
        log.PushLine("a|b", true, 1.5, 'x');
        // JSON may contain the delimiter and line ends and still come back whole. The 7 becomes
        // "seven" through the value mapping of the second column.
        log.PushLineBuffered(Logger.JsonValueToString(new JsonObject { ["text"] = "é\n|", ["n"] = new JsonArray(1, null) }), 7, "two\nlines");
        // A raw line with a single cell. It loses its quotes, and the two missing cells are filled
        // with an error text.
        log.PushString("\"cut\"");
        Await(log.CloseFileAsync(upload: true));

        var text = File.ReadAllText(Path.Combine(LogDirectories.UserConvertedDirectory("alice"), log.JsonFilename));
        var document = JsonNode.Parse(text)!;
        Assert.Equal(
            """
            [{"first":"a(pipe)b","second":true,"third":1.5,"Error_Missing_Column_Label_0":"x"},{"first":{"text":"é\n|","n":[1,null]},"second":"seven","third":"two\nlines"},{"first":"cut","second":"Error_Missing_Data_Entry_0","third":"Error_Missing_Data_Entry_0"}]
            """,
            document["data"].ToJsonText());
        Assert.Equal("alice", (string)document["meta_data"]!["user_name"]!);
        Assert.Null(document["meta_data"]!["delimiter"]);
    }

    /// <summary>
    /// Quotes keep a number as text, a number beyond the range of a double becomes -1, and commas
    /// between thousands are dropped. A lone quote and an empty cell stay text.
    /// </summary>
    [Theory]
    [InlineData("true", "true")]
    [InlineData("\"5\"", "\"5\"")]
    [InlineData("1e400", "-1")]
    [InlineData("1,234.5", "1234.5")]
    [InlineData("\"", "\"\\\"\"")]
    [InlineData("", "\"\"")]
    public void A_cell_becomes_the_value_that_it_looks_like(string cell, string json)
    {
        // The lines end in \r\n but are split at \n, so the \r has to go too. The empty line gives
        // no record, and the last line has no end, so it counts as cut and is left out.
        var document = QuarlToJson.ConvertQuarlToJson(
            "old.quarl", """{"delimiter":"|","column_mapping":{"k":["key","value"]}}""" + $"\r\nk|{cell}\r\n\r\nk|cut", '\n');
        Assert.Equal("""[{"key":"k","value":""" + json + "}]", document["data"].ToJsonText());
    }

    [Fact]
    public void The_exception_log_keeps_the_first_errors_and_never_tells_of_itself()
    {
        var log = new ExceptionLogger("Brisel", "2.6.6", "alice", "study 1", 4);
        var path = Assert.Single(Directory.GetFiles(LogDirectories.ExceptionStagingDirectory("alice")));
        Assert.StartsWith("alice_Exception_004_", Path.GetFileName(path));
        Assert.True(log.ShouldCreateNewLogger);

        log.PushException(new IOException("first"), "while saving");
        log.PushException(new string('x', 1_000_000), "", LogType.Error);
        for (var error = 0; error < 300; error++) log.PushException("again", new string('x', 10_000), LogType.Error);
        var first = JsonNode.Parse(File.ReadAllText(path))!["Exceptions"]![0]!;
        Assert.Equal(("Exception", "first", "while saving"), ((string?)first["LogType"], (string?)first["Message"], (string?)first["Description"]));
        // Some 4 million characters were pushed, so long texts are shortened and late errors
        // dropped to keep the file near this size.
        Assert.InRange(new FileInfo(path).Length, 500_000, 600_000);
        // The huge second error must not use up the room for those after it.
        Assert.Equal("again", (string?)JsonNode.Parse(File.ReadAllText(path))!["Exceptions"]![2]!["Message"]);

        var unwritable = new ExceptionLogger("Brisel", "2.6.6", "bob");
        // The log's folder vanishes under it. Pushing must neither throw nor report a problem,
        // because a report would lead back to the exception log.
        Directory.Delete(LogDirectories.ExceptionStagingDirectory("bob"), recursive: true);
        unwritable.PushException("no folder", "", LogType.Error);
        Assert.Empty(host.Problems);
    }

    /// <summary>Lets an open handle lead to another file.</summary>
    [DllImport("libc")]
    private static extern int dup2(int from, int to);
}
