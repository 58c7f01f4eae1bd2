/*
 * Checks how the files of a stimulus module get into the Modules folder: from writers that come
 * with the program, from a file store reached over HTTP, or from somebody who puts recordings
 * there. A test first sets the source, either with ModuleLibrary.Initialize and Offer or with a
 * LocalServer behind the StorageEndpoint setting. It then installs through the Install helper,
 * which waits until the task has ended, and compares what AllFiles finds with what should be
 * there. The library, the settings and the data folder are reached through static members, so the
 * setting has to be made before the installation starts.
 */
using System.IO.Compression;
using Brisel.Stimuli;
using Quarl.Data;
using Quarl.Data.Tests;
using Quarl.Host;

namespace Brisel.Tests;

public class ModuleTests : HostedTests
{
    private static readonly Module Digits = ModuleLibrary.Get(ModuleType.Digits_EN);
    private static readonly Module Sentences = ModuleLibrary.Get(ModuleType.CoordinateResponse_EN);

    /// <summary>
    /// xUnit creates a new instance for each test, so the login happens before each of them.
    /// </summary>
    public ModuleTests() => Administrator.LogIn();

    [Fact]
    public void Without_a_file_store_the_programs_own_material_comes()
    {
        // Only the digits get a writer here. The sentences have neither a writer nor a store,
        // which is why their installation fails at the end.
        ModuleLibrary.Initialize(Offer(ModuleType.Digits_EN, folder => Write(folder, "Digit_01.wav", "own")));
        // An empty folder must not count as an installed module.
        Directory.CreateDirectory(Digits.Location);
        Assert.False(Digits.IsPresent);

        Assert.Null(Install(Digits));

        Assert.True(Digits.IsPresent);
        Assert.Equal(ModuleOrigins.Program, Digits.FindOrigins());
        Assert.StartsWith("No file store is set", Install(Sentences));
    }

    [Fact]
    public void Recordings_that_somebody_puts_there_are_theirs()
    {
        ModuleLibrary.Initialize(Offer(ModuleType.Digits_EN, folder =>
        {
            // Two files make the state in between visible. After one has been overwritten both
            // flags are set, and after the second one only Laboratory is left.
            Write(folder, "Digit_01.wav", "own");
            Write(folder, "Digit_02.wav", "own");
        }));
        Install(Digits);
        Write(Digits.Location, "Digit_01.wav", "recorded with care");
        Assert.Equal(ModuleOrigins.Laboratory | ModuleOrigins.Program, Digits.FindOrigins());
        Write(Digits.Location, "Digit_02.wav", "recorded with care");
        Assert.Equal(ModuleOrigins.Laboratory, Digits.FindOrigins());
    }

    [Fact]
    public void Matrices_come_with_the_program_and_are_renewed_until_a_laboratory_puts_its_own_there()
    {
        // Counts the calls of the writer, not the files. The first preparation writes (1), the
        // second finds nothing to do (1), the changed MRVersion causes a renewal (2), and the last
        // finds a foreign picture and keeps it despite the same change of version (2).
        var written = 0;
        ModuleLibrary.Initialize(Offer(ModuleType.MatrixReasoning, folder =>
        {
            written++;
            Write(Path.Combine(folder, "MatrixReasoning"), "A.001.png", "own");
            Write(Path.Combine(folder, "MRTutorial"), "MR1.png", "own");
        }));
        // A file store is set as well, yet the counts below are reached only if the program's own
        // writer is used.
        SettingsStore.SetSetting("StorageEndpoint", "http://localhost:1");
        Assert.Equal([1, 1, 2, 2], new[]
        {
            Prepare(() => { }),
            Prepare(() => { }),
            Prepare(() => PlayerData.GlobalData.SetInt("MRVersion", 5)),
            Prepare(() =>
            {
                Write(Path.Combine(Folders.Data, "Modules", "MatrixReasoning"), "A.001.png", "drawn with care");
                PlayerData.GlobalData.SetInt("MRVersion", 5);
            }),
        });

        int Prepare(Action before)
        {
            before();
            Host.Await(MatrixLibrary.Prepare());
            return written;
        }
    }

    /// <summary>Everything that can go wrong on the way, one after the other. The old files stay as they are.</summary>
    [Fact]
    public void The_old_module_is_whole_until_the_new_one_is()
    {
        // Each request takes one answer, so the order here is the order of the attempts: not
        // found, cut off, an entry that points outside the folder, no recordings, no archive, and
        // at last a good one. An installation that asked twice would shift the rest.
        var answers = new Queue<Reply>(
        [
            new(404),
            new(200, Archive(("Digit_01.wav", "new")), Fault.CutAnswer),
            new(200, Archive(("Digit_01.wav", "new"), ("../../../outside.txt", "!"))),
            new(200, Archive(("Readme.txt", "The recordings come later."))),
            new(200, "This is no archive."),
            new(200, Archive(("Digit_01.wav", "new"))),
        ]);
        using var server = new LocalServer(_ => answers.Dequeue());
        // The placeholder in the setting becomes "quarl" in the path that is checked below. The
        // test of the talkers sets no placeholder, and its paths begin with /Brisel.
        SettingsStore.SetSetting("StorageEndpoint", server.Url + "/{0}");
        Write(Digits.Location, "Digit_01.wav", "old");
        Write(Digits.Location, "Digit_02.wav", "old");
        // The snapshot holds paths, so a working folder left over from a failed attempt would show
        // up as a difference.
        var before = AllFiles();

        // Stops when only the good answer is left in the queue.
        while (answers.Count > 1)
        {
            Assert.NotNull(Install(Digits));
            Assert.Equal(before, AllFiles());
        }

        Assert.Null(Install(Digits));
        Assert.Equal("/quarl/Brisel/Modules/Digits.zip", server.Requests.Last().Path);
        Assert.Equal("new", File.ReadAllText(Path.Combine(Digits.Location, "Digit_01.wav")));
        // Digit_02.wav was in the old module but not in the archive. It is gone because the folder
        // is exchanged as a whole and not merged.
        Assert.Equal(["Digit_01.wav", "Origin.txt"], AllFiles().Select(Path.GetFileName));
        Assert.Equal(ModuleOrigins.FileStore, Digits.FindOrigins());
    }

    [Fact]
    public void Talkers_come_one_by_one_and_are_exchanged_together()
    {
        // The server's lambda captures this variable and reads it at each request. Changing it
        // later to a word that occurs in no path makes the same server complete.
        var missing = "Talker7";
        using var server = new LocalServer(request =>
            request.Path.Contains(missing) ? new(404) : new(200, Archive(("000000.wav", request.Path))));
        SettingsStore.SetSetting("StorageEndpoint", server.Url);
        Write(Path.Combine(Sentences.Location, "Talker0"), "000000.wav", "old");
        Write(Path.Combine(Sentences.Location, "TalkerSP0"), "000000.wav", "Spanish");

        Assert.NotNull(Install(Sentences));
        // One missing talker discards those that did arrive. The contents follow the ordinal order
        // of the paths, where Talker0 comes before TalkerSP0.
        Assert.Equal(["old", "Spanish"], AllFiles().Select(File.ReadAllText));
        Assert.False(Sentences.IsPresent);

        missing = "nobody";
        Assert.Null(Install(Sentences));
        Assert.True(Sentences.IsPresent);
        // The server puts the path of the request into the recording, so the content proves which
        // archive landed in which folder.
        Assert.Equal("/Brisel/Modules/Talker3.zip", File.ReadAllText(Path.Combine(Sentences.Location, "Talker3", "000000.wav")));
        Assert.Equal("Spanish", File.ReadAllText(Path.Combine(Sentences.Location, "TalkerSP0", "000000.wav")));
    }

    [Fact]
    public void What_a_crash_has_interrupted_is_put_right_at_the_next_start()
    {
        // It came between the removal of the old files and the arrival of the new ones.
        var modules = Path.Combine(Folders.Data, "Modules");
        Write(Path.Combine(modules, "Digits_EN.old"), "Digit_01.wav", "old");
        Write(Path.Combine(modules, "Digits_EN.new"), "Digit_01.wav", "new");

        // The writer offered here belongs to another module and does nothing, so the digits can
        // come only from the folder ending in .old. The one ending in .new has to disappear.
        ModuleLibrary.Initialize(Offer(ModuleType.ER40, _ => { }));

        Assert.Equal([Path.Combine(Digits.Location, "Digit_01.wav")], AllFiles());
        Assert.Equal("old", File.ReadAllText(AllFiles()[0]));
    }

    [Fact]
    public void Who_doesnt_want_to_wait_any_longer_leaves_nothing_behind()
    {
        using var server = new LocalServer(_ => new(200, "", Fault.Silence));
        SettingsStore.SetSetting("StorageEndpoint", server.Url);
        var installation = ModuleLibrary.Install(Digits);
        // A second request for a module that is being installed joins the running installation and
        // starts no other.
        Assert.Same(installation, ModuleLibrary.Install(Digits));
        installation.Cancel();
        // Cancelling only asks the task to stop. Its final state and the folder can be judged once
        // it has ended.
        Host.Await(() => installation.Task.IsCompleted);
        Assert.True(installation.Task.IsCanceled);
        Assert.Empty(AllFiles());
    }

    /// <returns>Why it failed, or null.</returns>
    private string? Install(Module module)
    {
        var installation = ModuleLibrary.Install(module);
        Host.Await(() => installation.Task.IsCompleted);
        return installation.Failure;
    }

    /// <summary>
    /// Wraps a synchronous writer as the material of a single module. It runs to its end before the
    /// completed task is returned.
    /// </summary>
    private static OwnMaterial Offer(ModuleType type, Action<string> write) => new(
        new Dictionary<ModuleType, WriteModule>
        {
            [type] = (folder, _, _) =>
            {
                write(folder);
                return Task.CompletedTask;
            },
        },
        new Dictionary<string, Func<byte[]>>());

    private static void Write(string folder, string name, string text)
    {
        Directory.CreateDirectory(folder);
        File.WriteAllText(Path.Combine(folder, name), text);
    }

    /// <summary>
    /// Needs an existing Modules folder, since GetFiles throws without one. The ordinal order makes
    /// the results comparable on any system.
    /// </summary>
    private static string[] AllFiles() =>
        [.. Directory.GetFiles(Path.Combine(Folders.Data, "Modules"), "*", SearchOption.AllDirectories).Order(StringComparer.Ordinal)];

    private static byte[] Archive(params (string Name, string Text)[] entries)
    {
        var memory = new MemoryStream();
        // The archive writes its directory when it is disposed, so this block must end before the
        // bytes are taken. The stream has to stay open for that.
        using (var archive = new ZipArchive(memory, ZipArchiveMode.Create, leaveOpen: true))
        {
            foreach (var (name, text) in entries)
            {
                // Disposed at the end of each round, because an archive being created allows only
                // one open entry at a time.
                using var writer = new StreamWriter(archive.CreateEntry(name).Open());
                writer.Write(text);
            }
        }

        return memory.ToArray();
    }
}
