/*
 * Checks Zip on real archives, which Archive builds under Root and the tests unpack into Target
 * from a file, from memory or asynchronously. Archive uses the same path each time, so an archive
 * has to be unpacked before the next one is built. Failures are expected as a false result, not as
 * an exception.
 */
using System.IO.Compression;
using Quarl.IO.Compression;

namespace Quarl.Data.Tests;

public class ZipTests : TestHost
{
    private string Target => Path.Combine(Root, "Modules", "Digits");

    /// <summary>
    /// The third name resolves to Modules/Digits2, whose path begins with the same characters as
    /// Target, so comparing the bare beginnings would let it pass.
    /// </summary>
    [Theory]
    [InlineData("../outside.txt")]
    [InlineData("/tmp/brisel-outside.txt")]
    [InlineData("sub/../../Digits2/outside.txt")]
    public void An_archive_that_leads_out_of_its_folder_writes_nothing(string name)
    {
        // The good entry comes first, so it would be left on disk if names were checked only as
        // their turn came.
        var path = Archive(("good.txt", "1"), (name, "2"));
        Assert.False(Zip.DecompressFile(path, Target));
        Assert.False(Zip.DecompressMemory(File.ReadAllBytes(path), Target));
        Assert.False(Await(Zip.DecompressFileAsync(path, Target)));
        Assert.Equal([path], Directory.GetFiles(Root, "*", SearchOption.AllDirectories));
        Assert.False(File.Exists("/tmp/brisel-outside.txt"));
    }

    [Fact]
    public void Unpacking_again_replaces_the_files()
    {
        Assert.True(Zip.DecompressFile(Archive(("words/", ""), ("words/a.txt", "old")), Target));
        Assert.True(Zip.DecompressFile(Archive(("words/a.txt", "new")), Target));
        Assert.Equal("new", File.ReadAllText(Path.Combine(Target, "words", "a.txt")));

        var packed = Path.Combine(Root, "packed.zip");
        // The packed file lies outside Target, so it can't become part of itself.
        Assert.True(Zip.CompressDirectory(Target, packed));
        Assert.True(Zip.DecompressMemory(File.ReadAllBytes(packed), Path.Combine(Root, "Copy")));
        Assert.Equal("new", File.ReadAllText(Path.Combine(Root, "Copy", "words", "a.txt")));
        Assert.Empty(Warnings);
    }

    [Fact]
    public void A_missing_archive_creates_no_folder()
    {
        Assert.False(Zip.DecompressFile(Path.Combine(Root, "none.zip"), Target));
        Assert.False(Directory.Exists(Target));
    }

    [Fact]
    public void Progress_counts_every_entry()
    {
        var progress = new Reports<float>();
        Assert.True(Await(Zip.DecompressFileAsync(Archive(("a/", ""), ("a/1.txt", "1"), ("a/2.txt", "2"), ("b/3.txt", "3")), Target, progress)));
        // The folder entry counts too, so four entries give steps of 1/4; without it they would be
        // thirds. The final 1 is not reported.
        Assert.Equal([0.25f, 0.5f, 0.75f], progress);
        Assert.Equal("3", File.ReadAllText(Path.Combine(Target, "b", "3.txt")));
    }

    [Fact]
    public void A_failed_write_is_a_failure()
    {
        // A folder where the file should go makes the write fail.
        Directory.CreateDirectory(Path.Combine(Target, "a.txt"));
        Assert.False(Await(Zip.DecompressFileAsync(Archive(("a.txt", "1")), Target)));
    }

    private string Archive(params (string Name, string Text)[] entries)
    {
        var path = Path.Combine(Root, "module.zip");
        // ZipArchiveMode.Create refuses a file that exists; Delete does nothing if there is none.
        File.Delete(path);
        using var archive = ZipFile.Open(path, ZipArchiveMode.Create);
        foreach (var (name, text) in entries)
        {
            // An entry must be closed before the next is created, hence a writer for each round.
            // The archive itself is complete only when it is disposed, on return.
            using var writer = new StreamWriter(archive.CreateEntry(name).Open());
            writer.Write(text);
        }

        return path;
    }
}
