/*
 * Checks that tables (`DataFile`) and reports (`ReportElement`) come back from the disk as they
 * were written, and that records survive while the disk refuses them. The tests build an object,
 * save it, and then compare the exact text of the file or open it again under the same name. Where
 * a write has to fail, a folder, a lock or a broken link stands in the way. `DiskRoom` then tells
 * whether something waits, and waiting for it comes only after the obstacle is gone, or it could
 * not end.
 */
using System.Text;
using System.Text.Json.Nodes;
using Quarl.IO;
using Quarl.Reports;
using Quarl.Scripting;

namespace Quarl.Data.Tests;

public class ReportTests : TestHost
{
    [Fact]
    public void A_table_reads_back_and_goes_on_with_a_new_record()
    {
        var table = new DataFile("results", ["a", "b"], ",", "\n", append: true);
        // Records count from 0, so this leaves record 0 empty, and the file gets a line with only
        // the separator for it.
        table.SetRecordNumber(1);
        Assert.True(table.AddValue("b", "2"));
        // A heading with the separator in it would read back as two fields, so it is turned down
        // and the header stays "a,b".
        Assert.False(table.AddField("c,d"));
        // One unknown name makes the whole call fail. Field "a" is still in the file below,
        // although it was named first.
        Assert.False(table.RemoveFields(["a", "unknown"]));
        table.Save();
        Assert.Equal("a,b\n,\n,2\n", File.ReadAllText(Path.Combine(DataFile.DataFileDirectory, "results.csv")));

        var again = new DataFile("results");
        // A table that is opened again stands behind its last record: two records have the numbers
        // 0 and 1, and the next value goes to 2.
        Assert.Equal((2, 2), (again.TotalRecordCount, again.CurrentRecordNumber));
        again.SetRecordNumber(1);
        // A number picks the field by its place, from 0, so 1 is "b".
        Assert.Equal("2", again.GetValue(1));
        Assert.Equal("", again.GetValue("a"));
        Assert.Throws<ScriptRuntimeException>(() => again.SetRecordNumber(1_234_567_890));
    }

    /// <summary>A participant's number in the place of a record's would fill the memory.</summary>
    [Theory]
    [InlineData("CurrentRecordNumber")]
    [InlineData("TotalRecordCount")]
    public void A_script_that_writes_a_number_beyond_all_records_fails(string number)
    {
        // The script names `DataFile`, so the class has to be registered before the script runs.
        ClassRegistrar.TryRegisterClass<DataFile>();
        var script = ScriptParser.LexAndParseScript(
            $$"""void Run() { DataFile table = new DataFile("results"); table.{{number}} = 2000000000; table.AddValue("a", "1"); table.Save(); }""");
        var failure = Assert.Throws<ScriptRuntimeException>(() => script.ExecuteFunction("Run", script.PrepareScript(new())));
        // The message names the number itself, so the failure comes from a check of the range and
        // not from memory running out.
        Assert.StartsWith("2000000000 is no record number", failure.Message);
    }

    /// <summary>Somebody has written notes beside it, in a spreadsheet that knows no UTF-8.</summary>
    [Fact]
    public void A_table_with_empty_and_equal_headings_loses_nothing()
    {
        var path = Path.Combine(DataFile.DataFileDirectory, "groups.csv");
        // In code page 1252 the umlaut and the quotation marks are single bytes that are not valid
        // UTF-8, so the reader has to notice that and decode them otherwise. The lone carriage
        // returns are a second oddity to cope with. .NET offers this code page only through the
        // provider.
        File.WriteAllText(path, "name,group,,,group\rJürgen,A,„late“,,B\r", CodePagesEncodingProvider.Instance.GetEncoding(1252)!);
        var table = new DataFile("groups");
        // The first empty heading keeps its empty name. The second empty one and the second
        // "group" would clash with earlier names, so they get numbered ones.
        Assert.Equal(["name", "group", "", "AnonField1", "AnonField2"], table.fieldNames);
        table.AddValue("name", "Zoë");
        table.AddValue("group", "B");
        table.Save();
        // The made-up names don't reach the file: the headings go back as they were, the repeated
        // "group" included. The text is now UTF-8 with plain line feeds, and the new record is
        // filled up to five cells.
        Assert.Equal("name,group,,,group\nJürgen,A,„late“,,B\nZoë,B,,,\n", File.ReadAllText(path));
        Assert.Equal("B", new DataFile("groups").values["AnonField2"][0]);
    }

    /// <summary>
    /// In a test run the records add up on top of the real ones, as "Ada", "Test", "More" shows.
    /// They are gone when the run ends, so the second run starts from "Ada" alone, and "Ben"
    /// follows her directly.
    /// </summary>
    [Fact]
    public void Whoever_tries_a_study_out_reads_its_table_and_leaves_it_as_it_is()
    {
        Write("Ada");
        PlayerData.BeginTestRun();
        Write("Test");
        Assert.Equal(["Ada", "Test", "More"], Write("More"));
        PlayerData.EndTestRun();
        PlayerData.BeginTestRun();
        Assert.Equal(["Ada", "Again"], Write("Again"));
        PlayerData.EndTestRun();
        Assert.Equal(["Ada", "Ben"], Write("Ben"));

        static IEnumerable<string> Write(string name)
        {
            // The table is opened anew for each name, so the result shows what the last save left
            // and not what an object still remembers.
            var table = new DataFile("visits");
            table.AddValue("Name", name);
            table.Save();
            return table.values["Name"];
        }
    }

    /// <summary>Some spreadsheets keep a file to themselves while it is open in them.</summary>
    [Fact]
    public void Nobodys_record_is_lost_while_a_table_cant_be_written()
    {
        var path = Path.Combine(DataFile.DataFileDirectory, "results.csv");
        // A folder with the name of the file makes the write fail on all systems.
        var obstacle = Directory.CreateDirectory(path);
        foreach (var name in (string[])["Anna", "Bert"])
        {
            // The second table has to find Anna among the records that still wait, as the disk
            // doesn't hold her. Otherwise its save would replace her with Bert.
            var table = new DataFile("results");
            table.AddValue("name", name);
            table.Save();
        }
        Assert.True(DiskRoom.IsAwaited);

        obstacle.Delete();
        Await(DiskRoom.WaitUntilSaved());
        Assert.Equal("name\nAnna\nBert\n", File.ReadAllText(path));
    }

    [Fact]
    public void What_somebody_changes_in_a_table_while_a_record_waits_is_kept_beside_it()
    {
        var path = Path.Combine(DataFile.DataFileDirectory, "results.csv");
        var obstacle = Directory.CreateDirectory(path);
        var table = new DataFile("results");
        table.AddValue("name", "Anna");
        table.Save();
        obstacle.Delete();
        File.WriteAllText(path, "name\nAnne\n");
        // The old time shows that a foreign change is noticed even when the file doesn't look
        // newer than the waiting record.
        File.SetLastWriteTimeUtc(path, DateTime.UnixEpoch);
        // While the file is locked it can neither be replaced nor set aside, so the record has to
        // go on waiting.
        using (File.Open(path, FileMode.Open, FileAccess.Read, FileShare.None))
        {
            // It may change again.
            host.Run(3);
            Assert.True(DiskRoom.IsAwaited);
            // Only the locked file is there, so no copy or half-written table is left behind by
            // the attempts.
            Assert.Single(Directory.GetFiles(DataFile.DataFileDirectory));
        }

        Await(DiskRoom.WaitUntilSaved());
        Assert.Equal("name\nAnna\n", File.ReadAllText(path));
        // The waiting table takes the name, and the other version moves aside with a number before
        // its extension. The one error that is told names that file, so that somebody can find it.
        Assert.Equal("name\nAnne\n", File.ReadAllText(Path.Combine(DataFile.DataFileDirectory, "results (2).csv")));
        Assert.Contains("results (2).csv", Assert.Single(Errors));
    }

    /// <summary>Nobody knows then what the file holds by the time that it is there again.</summary>
    [Fact]
    public void A_table_whose_folder_is_out_of_reach_waits_and_leaves_the_old_file_beside_it()
    {
        Assert.SkipWhen(OperatingSystem.IsWindows(), "Not everybody may make links there.");
        var folder = DataFile.DataFileDirectory;
        File.WriteAllText(Path.Combine(folder, "results.csv"), "name\nAnna\n");
        // The table reads Anna while the folder is still in place, so what waits later holds both
        // records.
        var table = new DataFile("results");
        table.AddValue("name", "Bert");
        Directory.Move(folder, folder + " away");
        // A link to itself leads nowhere, but isn't missing.
        File.CreateSymbolicLink(folder, folder);
        // The save must not throw, nor take the folder for missing and start a new one.
        table.Save();
        host.Run(3);
        Assert.True(DiskRoom.IsAwaited);

        // This removes only the link, which makes room for the real folder to move back.
        File.Delete(folder);
        Directory.Move(folder + " away", folder);
        Await(DiskRoom.WaitUntilSaved());
        Assert.Equal("name\nAnna\nBert\n", File.ReadAllText(Path.Combine(folder, "results.csv")));
        // The old file is kept although all its records are in the new one, as it may have changed
        // while it was out of reach.
        Assert.Equal("name\nAnna\n", File.ReadAllText(Path.Combine(folder, "results (2).csv")));
    }

    /// <summary>No waiting helps here.</summary>
    [Theory]
    [InlineData(230)]
    [InlineData(300)]
    public void A_table_whose_name_no_file_can_have_fails(int length)
    {
        // With its extension the shorter name has 234 characters. Common file systems would take
        // that, as they allow 255, so the limit for tables is tighter than theirs.
        var table = new DataFile(new string('x', length));
        table.AddValue("name", "Anna");
        // The name is judged when the table is saved; creating it and adding values still work.
        Assert.Contains("too long", Assert.Throws<ScriptRuntimeException>(table.Save).Message);
        host.Run(3);
        Assert.False(DiskRoom.IsAwaited);
        // Opening the same name again gives an empty table and doesn't throw, so nothing of the
        // failed save is kept in memory either.
        Assert.Empty(new DataFile(new string('x', length)).fieldNames);
    }

    [Theory]
    [InlineData("\n")]
    [InlineData("\r\n")]
    public void Cells_beyond_the_header_get_fields_of_their_own(string lineEnd)
    {
        // The record has two cells more than the header. Their names count on from the highest
        // number in use, 7, so they become 8 and 9 and can't clash with a heading from the file.
        File.WriteAllText(Path.Combine(DataFile.DataFileDirectory, "old.csv"), $"x,AnonField7{lineEnd}1,2,3,4{lineEnd}");
        Assert.Equal(["x", "AnonField7", "AnonField8", "AnonField9"], new DataFile("old").fieldNames);
    }

    /// <summary>
    /// Characters that a file name can't have are dropped, and an extension in capitals counts as
    /// one, so no second is added. When nothing is left, a default name steps in.
    /// </summary>
    [Theory]
    [InlineData("a/b.CSV", "ab.CSV")]
    [InlineData("/", "NewDataFile.csv")]
    public void A_table_has_a_name_that_a_file_can_have(string name, string expected) =>
        Assert.Equal(expected, DataFile.PrepareFileName(name));

    [Fact]
    public void A_report_of_a_battery_with_a_very_long_name_is_saved()
    {
        // Each "é" takes two bytes in UTF-8, so the battery's name alone has 600, more than a file
        // name may have on common systems. It has to be cut between characters, and the time at
        // the end must stay whole, as it tells reports apart.
        var report = new ReportElement(new string('a', 100), new string('é', 300), new DateTime(2026, 12, 25, 13, 40, 2));
        report.AddData("Score", "7 of 10");
        report.SaveIfNecessary();
        Assert.True(File.Exists(report.filePath));
        Assert.EndsWith("é_26_12_25_13_40_02.json", report.fileName);
    }

    [Fact]
    public void A_report_is_saved_when_it_has_something_new()
    {
        var report = new ReportElement("alice", "  ", new DateTime(2026, 12, 25, 13, 40, 2));
        // Without data there is nothing to save, so no file appears.
        report.SaveIfNecessary();
        Assert.False(File.Exists(report.filePath));

        // What the disk doesn't take is still to be saved.
        report.AddData("Score", "7 of 10");
        Directory.CreateDirectory(report.filePath);
        // The folder in the way makes this save fail without an exception. The report must still
        // count as unsaved, or the next call would skip it.
        report.SaveIfNecessary();
        Directory.Delete(report.filePath);
        report.SaveIfNecessary();
        // A battery name of blanks counts as none and is replaced.
        Assert.Equal("alice_CustomBattery_26_12_25_13_40_02.json", report.fileName);

        var again = new ReportElement(JsonNode.Parse(File.ReadAllText(report.filePath))!.AsObject());
        // A report read from its own JSON arrives at the same path, so saving it again would go to
        // the same file.
        Assert.Equal((report.filePath, report.startTime, "7 of 10"), (again.filePath, again.startTime, again.data["Score"]));
    }
}
