using System.Collections.Concurrent;
using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.IO;
using Quarl.IO.Logging;
using Quarl.Web;

namespace Quarl.Data.Tests;

/// <summary>
/// Kills processes that write trial records, then sends what they left to a server that fails as often as it works.
/// </summary>
public class CrashTests : TestHost
{
    private const int Crashes = 20;
    private const int AtOnce = 5;
    private const string FolderVariable = "BRISEL_TEST_WRITER_FOLDER";
    private const string UserVariable = "BRISEL_TEST_WRITER_USER";

    /// <summary>Turns this program into a writer when it is started as one.</summary>
    [ModuleInitializer]
    internal static void WriteIfAsked()
    {
        if (Environment.GetEnvironmentVariable(FolderVariable) is not { } folder) return;
        WriteUntilKilled(folder, Environment.GetEnvironmentVariable(UserVariable)!);
        Environment.Exit(0);
    }

    [Fact]
    public void No_record_is_lost_when_the_process_dies_and_the_server_fails()
    {
        var confirmed = new ConcurrentBag<string>();
        // Threads of their own: waiting for the writers would leave the pool none for the other tests.
        Await(Task.WhenAll(Enumerable.Range(0, AtOnce).Select(first => Task.Factory.StartNew(() =>
        {
            // Every hundred records a writer changes to another log, so some die in the middle of that.
            for (var crash = first; crash < Crashes; crash += AtOnce)
            {
                WriteAndKill($"user{crash}", records: 1 + crash * 11).ForEach(confirmed.Add);
            }
        }, TaskCreationOptions.LongRunning))));

        // A writer that died at the very beginning leaves an empty file, which the next start deletes.
        string[] logs =
        [
            .. Directory.GetFiles(LogDirectories.StagingDirectory, "*.jsons", SearchOption.AllDirectories).Where(path => new FileInfo(path).Length > 0),
        ];
        var documents = logs.ToDictionary(
            path => Path.ChangeExtension(Path.GetFileName(path), ".json"), JsonLogger.ConvertJsonLinesFile);
        var records = documents.SelectMany(log => log.Value["data"]!.AsArray().Select(record => $"{log.Key} {record!["Trial"]}")).ToHashSet();
        Assert.Empty(confirmed.Except(records));
        foreach (var folder in new[] { "SaveData", "Logs/Converted" })
        {
            Assert.All(DataManagement.GetDataFiles(folder, "*.json", SearchOption.AllDirectories), path => JsonNode.Parse(File.ReadAllText(path)));
        }

        // The next start writes the documents that the writers never came to, also while uploads are off.
        Await(LogFilesTos3.Resume("Brisel"));
        Assert.Equal(
            documents.Keys.Order(),
            Directory.GetFiles(LogDirectories.ConvertedDirectory, "*.json", SearchOption.AllDirectories).Select(path => Path.GetFileName(path)!).Order());

        var uploads = 0;
        var received = new ConcurrentDictionary<string, string>();
        using var server = new LocalServer(request =>
        {
            var upload = Interlocked.Increment(ref uploads);
            var fault = (upload % 20) switch
            {
                < 4 => Fault.HangUp,
                < 8 => Fault.CutAnswer,
                8 => Fault.Silence,
                _ => Fault.None,
            };
            if (fault != Fault.HangUp)
            {
                var body = JsonNode.Parse(request.Body)!;
                received[(string)body["file_name"]!] = (string)body["content"]!;
            }

            return new Reply(upload % 4 == 0 ? 500 : 200, "ok", fault);
        });
        Administrator.LogIn();
        SettingsStore.SetSetting("PushLogs", true);
        SettingsStore.SetSetting("DeviceApplicationAPIEndpoint", server.Url);
        for (var start = 1; start <= 100 && Directory.GetFiles(LogDirectories.StagingDirectory, "*", SearchOption.AllDirectories).Length > 0; start++)
        {
            // On a busy machine even a good answer can take long.
            LogUpload.Patience.Value.Value = TimeSpan.FromMilliseconds(100 * start);
            Await(LogFilesTos3.MigrateAll("Brisel"));
        }

        Assert.Equal(logs.Length, Directory.GetFiles(LogDirectories.PermanentDirectory, "*", SearchOption.AllDirectories).Length);
        Assert.Equal(documents.Keys.Order(), received.Keys.Order());
        Assert.All(received, log => Assert.Equal(documents[log.Key].ToJsonText(), log.Value));
    }

    /// <summary>Kills a writer once it has confirmed some records, and returns all that it confirmed before its end.</summary>
    private static List<string> WriteAndKill(string user, int records)
    {
        using var writer = Process.Start(new ProcessStartInfo(Environment.ProcessPath!)
        {
            Environment = { [FolderVariable] = Root, [UserVariable] = user },
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        })!;
        writer.ErrorDataReceived += (_, _) => { };
        writer.BeginErrorReadLine();
        var confirmed = new List<string>();
        while (confirmed.Count < records)
        {
            confirmed.Add(writer.StandardOutput.ReadLine() ?? throw new InvalidOperationException("The writer ended by itself."));
        }
        writer.Kill();
        while (writer.StandardOutput.ReadLine() is { } line) confirmed.Add(line);
        writer.WaitForExit();
        return confirmed;
    }

    /// <summary>Nobody reads as many records. A writer whose killer is gone must not fill the disk.</summary>
    private static void WriteUntilKilled(string folder, string user)
    {
        using var host = new HeadlessHost(dataFolder: folder);
        Users.Create(user);
        PlayerData.LogIn(user);
        for (var trial = 0; trial < 10_000;)
        {
            using var log = new JsonLogger.Builder("Brisel", "1").SetLoggingName(user).SetPushToServer(true).Build();
            for (var record = 0; record < 100; record++, trial++)
            {
                log.WriteJsonObject(new() { ["Trial"] = trial, ["Answers"] = new string('x', trial % 1000) });
                Console.Out.WriteLine($"{log.JsonFilename} {trial}");
                Console.Out.Flush();
            }

            PlayerData.SetInt("Trial", trial);
            PlayerData.Save();
        }
    }
}
