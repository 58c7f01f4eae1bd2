/*
 * Plays small batteries and opens the settings to check how missing modules and files are asked
 * for, fetched, given up and tried again. The constructor hands ModuleLibrary writers that report
 * half their progress and then wait at a semaphore, so a test can hold a download open until it
 * releases permits. NeedyStageInfo asks for two of those modules and one file, and the page after
 * it shows that the battery has gone on. Tests that set StorageEndpoint take their data from a
 * LocalServer and leave the semaphore shut.
 */
using System.IO.Compression;
using System.Text;
using Brisel.Stimuli;
using Quarl.Data;
using Quarl.Data.Tests;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Shell.Tests;

public sealed class ModuleScreensTests : ScreensHost
{
    private const string Questions = "Brisel/Images/kbquestions.json";

    /// <summary>Writing waits here, so that one can look at it half done.</summary>
    private readonly SemaphoreSlim gate = new(0);

    /// <summary>
    /// Runs once for the class, while xUnit runs the constructor below before each test.
    /// </summary>
    static ModuleScreensTests() => StageKinds.Offer(StageKind.Of<NeedyStageInfo>());

    /// <summary>
    /// Each test gets a new instance, so it starts with a library set up afresh and a semaphore
    /// without permits left over from another test.
    /// </summary>
    public ModuleScreensTests()
    {
        Administrator.LogIn();
        ModuleLibrary.Initialize(new(
            new Dictionary<ModuleType, WriteModule> { [ModuleType.Digits_EN] = Write("Digit_01.wav"), [ModuleType.ER40] = Write("Happy/Happy 1.png"), [ModuleType.DichoticSentences_EN] = Write("DSI_1.wav") },
            new Dictionary<string, Func<byte[]>> { [Questions] = () => "[]"u8.ToArray() }));
    }

    [Fact]
    public void A_battery_asks_once_for_what_it_lacks()
    {
        Play(new NeedyStageInfo(), new InstructionsStageInfo("It plays", ""));
        Picture("download-asked");
        Press("Download");
        var progress = host.Find("Digits, English").Parent!.GetAll<ProgressBar>().Single();
        // Half is what the writers report just before they wait, so the download now stands still.
        host.Await(() => progress.Share == 0.5f);
        Picture("download-runs");
        // NeedyStageInfo names two modules and each writer takes one permit. With a single one the
        // battery would go on waiting.
        gate.Release(2);
        host.Await(() => host.Shows("It plays"));

        BatteryManager.AbortBattery();
        host.Run(0.5);
        var log = Directory.GetFiles(Path.Combine(Folders.Data, "Logs", "Converted"), "*_Needy_*", SearchOption.AllDirectories).Single();
        Assert.Contains("\"Digits_EN\": \"Computer voice,", File.ReadAllText(log));
        // No permits are left, so a second download would get stuck and the page would not show at
        // once.
        Play(new NeedyStageInfo(), new InstructionsStageInfo("It plays", ""));
        Assert.True(host.Shows("It plays"));
    }

    [Fact]
    public void Who_cant_wait_goes_on_without()
    {
        Play(new NeedyStageInfo(), new InstructionsStageInfo("It plays", ""));
        Press("Download", "Go on without");
        // The permit comes after the download was given up: a writer that went on regardless could
        // now finish, and its module would count as present.
        gate.Release();
        Assert.True(host.Shows("It plays"));
        var installation = ModuleLibrary.FindInstallation(ModuleLibrary.Get(ModuleType.Digits_EN))!;
        host.Await(() => installation.Task.IsCompleted);
        Assert.False(ModuleLibrary.Get(ModuleType.Digits_EN).IsPresent);
    }

    [Fact]
    public void A_download_that_broke_off_can_be_tried_again()
    {
        // Only the first answer is cut off. Then the queue is empty, TryDequeue fails and the
        // default is sent along.
        var faults = new Queue<Quarl.Data.Tests.Fault>([Quarl.Data.Tests.Fault.CutAnswer]);
        using var server = new LocalServer(_ => new(200, Archive("Digit_01.wav", "Happy/Happy 1.png"), faults.TryDequeue(out var fault) ? fault : default));
        SettingsStore.SetSetting("StorageEndpoint", server.Url);
        // Because of this file a second question follows "Download", and "Yes" answers it.
        PutOwnFile(ModuleType.Digits_EN, "Digit_02.wav");
        Play(new NeedyStageInfo(), new InstructionsStageInfo("It plays", ""));
        Press("Download", "Yes");
        host.Await(() => host.Shows("Try again"));
        Assert.True(host.Shows("The download broke off"));
        Assert.True(host.Shows("Now on this device"));
        Picture("download-failed");
        host.Press("Try again");
        host.Await(() => host.Shows("It plays"));
        // The writers got no permit here, so the module can only have come from the server's
        // archive.
        Assert.Equal(ModuleOrigins.FileStore, ModuleLibrary.Get(ModuleType.Digits_EN).FindOrigins());
    }

    [Fact]
    public void Participants_arent_asked_to_delete_a_laboratorys_files()
    {
        // Both modules that the stage names hold a laboratory's file. No permit is given, so a
        // download begun anyway would keep the next page away.
        PutOwnFile(ModuleType.Digits_EN, "Digit_02.wav");
        PutOwnFile(ModuleType.ER40, "Happy 2.png");
        Administrator.SetPassword("secret");
        Administrator.Lock();
        Play(new NeedyStageInfo(), new InstructionsStageInfo("It plays", ""));
        Assert.True(host.Shows("It plays"));
    }

    /// <summary>It may name their study.</summary>
    [Fact]
    public void Participants_dont_read_the_address_of_a_missing_file()
    {
        // Without this entry the library has nothing to give for the address, so the file stays
        // missing even after both modules are written.
        ModuleLibrary.Initialize(ModuleLibrary.Own with { Files = new Dictionary<string, Func<byte[]>>() });
        Administrator.SetPassword("secret");
        Administrator.Lock();
        Play(new NeedyStageInfo());
        Assert.Equal((true, false), (host.Shows("A file"), host.Shows(Questions)));
        gate.Release(2);
        host.Await(() => host.Shows("Something is still missing"));
        Picture("download-locked");
        Assert.False(host.Shows(Questions));
    }

    [Fact]
    public void The_settings_replace_a_laboratorys_files_only_after_a_question()
    {
        var module = PutOwnFile(ModuleType.DichoticSentences_EN, "DSI_1.wav");
        // Given in advance, so that the writer does not wait once "Yes" is pressed.
        gate.Release(2);
        Press("Settings", "Modules");
        host.Await(() => host.Shows("Your own files"));
        host.Run(0.2);
        Picture("modules");
        Press("Get again", "No");
        Assert.Equal(ModuleOrigins.Laboratory, module.FindOrigins());
        Press("Get again", "Yes");
        host.Await(() => host.Shows("Computer voice"));
        host.Run(0.2);
        Picture("modules");
        Assert.Equal(ModuleOrigins.Program, module.FindOrigins());
    }

    [Fact]
    public void A_newer_set_of_standard_batteries_is_offered()
    {
        using var server = new LocalServer(_ => new(200, """{"Version":5,"Batteries":[],"Assessments":[]}"""));
        SettingsStore.SetSetting("StorageEndpoint", server.Url);
        Press("Settings", "Modules");
        host.Await(() => host.Shows("There is a newer set."));
        host.Run(0.2);
        host.Press(host.Find("Standard data").GetAll<Button>().Single().Node);
        host.Await(() => host.Shows("Up to date"));
        Assert.Equal(5, SystemSettings.StandardDataVersion);
    }

    [Fact]
    public void A_file_that_doesnt_come_can_be_tried_again_or_done_without()
    {
        // Three fetches use the first three replies: 404 fails, "no number" arrives but makes
        // int.Parse throw, and "42" succeeds. Both kinds of failure must lead to the same page.
        var answers = new Queue<Reply>([new(404), new(200, "no number"), new(200, "42"), new(404)]);
        using var server = new LocalServer(_ => answers.Dequeue());
        // As an object the number is boxed, so null can mean that nothing has come yet.
        var file = new FetchedFile<object>(server.Url + "/answer.txt", bytes => int.Parse(Encoding.UTF8.GetString(bytes)));
        host.Show(root => root.Add(new Reader { Steps = node => file.Fetch(node) }));
        AwaitFailure();
        Picture("file");
        Press("Try again");
        AwaitFailure();
        Press("Try again");
        host.Await(() => file.Content is not null);
        Assert.Equal(42, file.Content);
    }

    private void AwaitFailure() => host.Await(() => host.Shows("A file couldn't be fetched"));

    private void Picture(string name)
    {
        // Pictures are saved only if the environment variable names a folder.
        if (Environment.GetEnvironmentVariable("PICTURES") is { } album) host.SavePicture(Path.Combine(album, $"{name}.png"));
    }

    private static Module PutOwnFile(ModuleType type, string name)
    {
        var module = ModuleLibrary.Get(type);
        Directory.CreateDirectory(module.Location);
        File.WriteAllText(Path.Combine(module.Location, name), "recorded with care");
        return module;
    }

    private static byte[] Archive(params string[] names)
    {
        var memory = new MemoryStream();
        // Disposing the archive writes its table of contents, so this has to happen before the
        // bytes are taken. The entries themselves stay empty.
        using (var archive = new ZipArchive(memory, ZipArchiveMode.Create, leaveOpen: true))
        {
            foreach (var name in names) archive.CreateEntry(name);
        }
        return memory.ToArray();
    }

    /// <summary>
    /// Reports before it waits, so that a test can see the bar at half. An abort ends the wait with
    /// an exception, and then no file is written.
    /// </summary>
    private WriteModule Write(string file) => async (folder, progress, abort) =>
    {
        progress!.Report(0.5f);
        await gate.WaitAsync(abort);
        var path = Path.Combine(folder, file);
        // The name may contain a folder, as "Happy/Happy 1.png" does, and writing a file does not
        // create that.
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        await File.WriteAllTextAsync(path, "own", abort);
    };

    /// <summary>
    /// Gives the steps of a fetch a node on the screen and runs them as soon as it starts.
    /// </summary>
    private sealed class Reader : Component
    {
        public required Func<Node, IEnumerator<Wait?>> Steps { get; init; }

        protected override void OnStarted() => Run(Steps(Node));
    }

    /// <summary>A task that isn't played, but wants to be.</summary>
    [PropertyChoiceTitle("Needy")]
    [StringFieldDisplay("StageLabel", "Stage Label", "Needy")]
    private sealed class NeedyStageInfo : GeneralBatteryStageInfo
    {
        public override string DisplayStageTypeText => "Needy";

        public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes) => moduleTypes.UnionWith([ModuleType.Digits_EN, ModuleType.ER40]);

        public override IEnumerable<string> DirectDownloadURLs() => [Questions];

        /// <summary>
        /// Leaves an empty log for the first test to find. After false the battery goes on to the
        /// next stage without a press.
        /// </summary>
        public override bool Run(BaseBatteryStageRunner runner)
        {
            LogManager.CreateGeneralLog("Needy", null, null).LogJsonObject([]);
            return false;
        }
    }
}
