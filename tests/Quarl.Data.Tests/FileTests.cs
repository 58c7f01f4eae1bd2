/*
 * Checks reading and writing of data files, and above all what remains on disk after a failure.
 * The tests work on real files below the test's own root folder. A file with bad content moves to
 * an error folder along with a note, while one that can't be opened stays in place. The later
 * tests cover the choice of file and folder names, the full disk and the stream window.
 */
using System.Text.Json.Nodes;
using Quarl.IO;

namespace Quarl.Data.Tests;

public class FileTests : TestHost
{
    private string Profile => DataManagement.PathForDataFile("SaveData", "bob.json", create: true);

    [Fact]
    public void A_malformed_file_is_set_aside_with_a_note_and_never_replaces_an_earlier_one()
    {
        for (var copy = 0; copy < 2; copy++)
        {
            File.WriteAllText(Profile, "{\n\"a\" 1}");
            Assert.False(FileReader.ReadJsonFile(Profile, _ => Assert.Fail("There is nothing to read.")));
            Assert.False(File.Exists(Profile));
        }

        // The first bad copy keeps its name and the second becomes bob (2), so neither overwrites
        // the other.
        Assert.True(File.Exists(Path.Combine(Root, "ErrorSaveData", "bob.json")));
        var note = File.ReadAllLines(Path.Combine(Root, "ErrorSaveData", "bob (2).json_error.txt"));
        // Both numbers count from one: after "a" and a space, the unexpected 1 is the fifth
        // character of the second line.
        Assert.Equal(["Error Location:", "Line 2, Column 5"], note[^2..]);
    }

    [Fact]
    public void A_file_that_its_owner_refuses_is_set_aside_with_the_corrective_action()
    {
        File.WriteAllText(Profile, "{}");
        Assert.False(FileReader.ReadJsonFile(Profile, _ => throw new ParsingException("No name", "Give it a name")));
        Assert.Equal(
            ["Internal parsing error.", "", "No name", "", "Suggested corrective action:", "Give it a name"],
            File.ReadAllLines(Path.Combine(Root, "ErrorSaveData", "bob.json_error.txt")));
    }

    [Fact]
    public void A_file_that_the_disk_refuses_stays_where_it_is()
    {
        File.WriteAllText(Profile, "{}");
        // The exclusive handle makes opening fail, which says nothing about the content. Setting
        // the file aside would lose a good profile, and the read after the handle closes shows
        // that it's still there.
        using (File.Open(Profile, FileMode.Open, FileAccess.ReadWrite, FileShare.None))
        {
            Assert.False(FileReader.ReadJsonFile(Profile, _ => { }));
        }
        Assert.True(FileReader.ReadJsonFile(Profile, _ => { }));
    }

    [Fact]
    public void A_failed_write_leaves_the_old_file()
    {
        Assert.True(FileWriter.WriteJson(Profile, () => new() { ["level"] = 3 }));
        Assert.False(FileWriter.WriteJson(Profile, () => throw new InvalidOperationException("Half way")));
        Assert.Equal("""{"level":3}""", File.ReadAllText(Profile));
        // The profile must be the only file left, so a failed write may not leave a partial one
        // beside it.
        Assert.Equal([Profile], DataManagement.GetDataFiles("SaveData"));
    }

    [Fact]
    public void A_measurement_that_is_no_number_keeps_its_record()
    {
        // By default System.Text.Json throws on NaN and escapes the accent and the apostrophe;
        // here the number becomes a text and the letters stay readable.
        Assert.Equal("""{"threshold":"NaN","name":"José's \"best\""}""", new JsonObject { ["threshold"] = double.NaN, ["name"] = "José's \"best\"" }.ToJsonText());
    }

    /// <summary>
    /// Only a number in brackets that can be a copy number is counted up, so 4 leads to 5. Zero, a
    /// letter or nothing belongs to the name, which then gets its own (2).
    /// </summary>
    [Theory]
    [InlineData("scores", "scores (2)")]
    [InlineData("scores (4)", "scores (5)")]
    [InlineData("scores (x)", "scores (x) (2)")]
    [InlineData("scores (0)", "scores (0) (2)")]
    [InlineData("scores ()", "scores () (2)")]
    public void A_taken_name_gets_the_next_copy_number(string taken, string next)
    {
        var path = Path.Combine(Root, taken + ".json");
        Assert.Equal(path, FilePath.NextAvailableFilePath(path));
        File.WriteAllText(path, "");
        Assert.Equal(Path.Combine(Root, next + ".json"), FilePath.NextAvailableFilePath(path));
    }

    /// <summary>
    /// Separators become underscores. Dots are replaced only where they are the whole name, since
    /// .._.._etc is a single folder name and leads nowhere else.
    /// </summary>
    [Theory]
    [InlineData("", "Staging")]
    [InlineData("alice", "Staging/alice")]
    [InlineData("..", "Staging/__")]
    [InlineData("../../etc", "Staging/.._.._etc")]
    [InlineData("a\\b", "Staging/a_b")]
    public void No_user_name_leads_out_of_the_log_folder(string user, string folder)
    {
        Assert.Equal(Path.Combine([Root, "Logs", .. folder.Split('/')]), LogDirectories.UserStagingDirectory(user));
    }

    [Fact]
    public void A_full_disk_is_told_from_other_failures()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux() && File.Exists("/dev/full"), "Needs a device that is always full.");
        // Each write to this device fails for lack of space. The other exception is an IOException
        // too, so the type alone can't tell them apart.
        var failure = Assert.ThrowsAny<IOException>(() => File.WriteAllText("/dev/full", "text"));
        Assert.True(IO.Utility.IsDiskFullException(failure));
        Assert.False(IO.Utility.IsDiskFullException(new FileNotFoundException()));
    }

    [Fact]
    public void A_window_on_a_stream_ends_where_it_should()
    {
        using var stream = new MemoryStream([.. Enumerable.Range(0, 30).Select(number => (byte)number)]);
        stream.Position = 5;
        using (var window = new SubStream(stream, 10))
        {
            Assert.Equal(5, window.ReadByte());
            window.Seek(-2, SeekOrigin.End);
            Assert.Equal([13, 14], window.ReadRemainder());
            Assert.Equal(-1, window.ReadByte());
            window.Position = 3;
        }

        // Disposing the window leaves the stream open and moves it to the window's end, 5 + 10,
        // even though the window was last at 3. What follows can then be read at once.
        Assert.Equal(15, stream.Position);
    }
}
