using System.Runtime.CompilerServices;
using System.Text.Json.Nodes;
using Quarl.Data;
using Quarl.Host;
using Quarl.IO;
using Quarl.IO.Logging;
using Quarl.Utility;

namespace Quarl.Web;

/// <summary>
/// Whose logs to send, and for which study: without one, each log goes to the study in its header, whatever the device takes
/// part in by now.
/// </summary>
public readonly record struct MigrationData(string UserName, string? Organization = null, string? Study = null);

/// <summary>
/// Sends the logs that wait on this device, and files each delivered one for good. Whatever can't be delivered now stays
/// and is sent by the next run; one bad log holds up no other. Where no server is found, the others aren't tried.
/// </summary>
public static class LogFilesTos3
{
    private const string NothingCreated =
        "No data was created on the server. This likely means log routing failed for some reason. Currently, the Corvane "
        + "integration sends this code back when corvane is not initialized. This allows Quarl Science to ignore corvane "
        + "file uploads so they can be handled by the corvane integration explicitly.";

    /// <summary>Every upload holds its whole log in memory, some of them sound recordings.</summary>
    private const int MostAtOnce = 20;

    /// <summary>An upload without an answer after this long holds up the others no more.</summary>
    internal static readonly PerHost<StrongBox<TimeSpan>> Patience = new(() => new(TimeSpan.FromMinutes(10)));

    private static readonly MigrationData DefaultExceptionOwner = new("Default", "quarl", "default");

    /// <summary>For the start of the app: puts right what the last run left unfinished, and then sends everything that waits.</summary>
    public static async Task Resume(string game)
    {
        var start = Time.UtcNow;
        try
        {
            await DiskWork.Run(() =>
            {
                LogDocument.KeepMissing();
                DataManagement.DeleteUnfinished(start);
                KeptFile.ForgetDeleted(DataManagement.PathForDataDirectory(ProfileData.Folder, create: true));
            });
        }
        catch (Exception failure)
        {
            Log.Error("What the last run left unfinished could not be put right.", failure);
        }

        await MigrateAll(game);
    }

    /// <summary>
    /// Sends the logs too that were filed while the study sent none. Those that the server has already go along: nothing tells them
    /// apart, and a log replaces itself there.
    /// </summary>
    public static async Task SendFiled(string game)
    {
        await DiskWork.Run(() =>
        {
            foreach (var path in DataManagement.Files(LogDirectories.PermanentDirectory, searchOption: SearchOption.AllDirectories))
            {
                if (!TryReserve(path)) continue;
                var staging = LogDirectories.UserStagingDirectory(Path.GetFileName(Path.GetDirectoryName(path)!));
                IO.Utility.SafeMove(path, Path.Combine(staging, Path.GetFileName(path)), deleteOnDuplicate: false);
                ReservedFiles.UnReserveFile(path);
            }
        });
        await MigrateAll(game);
    }

    /// <summary>
    /// Sends everything that waits, whoever it belongs to. On a device that uploads no logs, or knows no server, it does nothing.
    /// </summary>
    public static Task MigrateAll(string game, IProgress<int>? remainingFiles = null)
    {
        if (!QuarlScience.PushLogs || AWSServer.DeviceApplicationAPIEndpoint.Length == 0) return Task.CompletedTask;

        var owners = new[] { LogDirectories.StagingDirectory, LogDirectories.ExceptionStagingDirectory("") }
            .SelectMany(Directory.GetDirectories)
            .Select(folder => Path.GetFileName(folder))
            .Distinct()
            .Select(owner => new MigrationData(owner));
        return MigrateFiles([.. owners], null, remainingFiles, game);
    }

    /// <param name="userData">The users whose logs to send.</param>
    /// <param name="userName">Told each user's name when it is that user's turn.</param>
    /// <param name="remainingFiles">Told how many files of the current folder still wait for an answer.</param>
    /// <param name="game">The name of the app.</param>
    public static async Task MigrateFiles(
        IEnumerable<MigrationData> userData, IProgress<string>? userName, IProgress<int>? remainingFiles, string game)
    {
        var missing = new HashSet<string>();
        foreach (var user in userData)
        {
            userName?.Report(user.UserName);
            await MigrateUser(user, remainingFiles, game, missing);
            await MigrateExceptionLogsAsync(user, remainingFiles, game, missing);
        }

        await MigrateExceptionLogsAsync(DefaultExceptionOwner, remainingFiles, game, missing);
    }

    public static Task MigrateUser(MigrationData migrationData, IProgress<int>? remainingFiles, string game) =>
        MigrateUser(migrationData, remainingFiles, game, missing: []);

    public static Task MigrateExceptionLogsAsync(MigrationData migrationData, IProgress<int>? remainingFiles, string game) =>
        MigrateExceptionLogsAsync(migrationData, remainingFiles, game, missing: []);

    /// <summary>Sends logs that were filed for good once more. They stay where they are.</summary>
    public static async Task ReUploadFiles(
        IEnumerable<MigrationData> userData, IProgress<string>? userName, IProgress<int>? remainingFiles, string game)
    {
        foreach (var user in userData)
        {
            userName?.Report(user.UserName);
            await ReUploadUser(user, remainingFiles, game);
        }
    }

    public static Task ReUploadUser(MigrationData migrationData, IProgress<int>? remainingFiles, string game) => SendFolder(
        migrationData, LogDirectories.UserPermanentDirectory(migrationData.UserName), destination: null, remainingFiles, game, missing: []);

    public static void MigrateFiles(IEnumerable<MigrationData> userData, string game) => _ = MigrateFiles(userData, null, null, game);

    public static void MigrateUser(MigrationData migrationData, string game) => _ = MigrateUser(migrationData, null, game);

    public static void MigrateExceptionLog(MigrationData migrationData, string game) =>
        _ = MigrateExceptionLogsAsync(migrationData, null, game);

    public static void ReUploadFiles(IEnumerable<MigrationData> userData, string game) => _ = ReUploadFiles(userData, null, null, game);

    public static void ReUploadUser(MigrationData migrationData, string game) => _ = ReUploadUser(migrationData, null, game);

    /// <summary>Sends one log, unless somebody else writes or sends it, and files it for good when the server has it.</summary>
    public static async Task SendFile(MigrationData owner, string path, string game)
    {
        if (!File.Exists(path) || !TryReserve(path)) return;
        await SendReserved(owner, path, LogDirectories.UserPermanentDirectory(owner.UserName), game, isException: false);
        WaitingLogs.TellChanged();
    }

    private static Task MigrateUser(MigrationData owner, IProgress<int>? remainingFiles, string game, HashSet<string> missing) => SendFolder(
        owner,
        LogDirectories.UserStagingDirectory(owner.UserName),
        LogDirectories.UserPermanentDirectory(owner.UserName),
        remainingFiles,
        game,
        missing);

    private static Task MigrateExceptionLogsAsync(
        MigrationData owner, IProgress<int>? remainingFiles, string game, HashSet<string> missing) => SendFolder(
        owner,
        LogDirectories.ExceptionStagingDirectory(owner.UserName),
        LogDirectories.ExceptionPermanentDirectory(owner.UserName),
        remainingFiles,
        "Exceptions/" + game,
        missing,
        isException: true);

    /// <param name="missing">The log routers whose servers weren't found in this run; "" for the study's own.</param>
    private static async Task SendFolder(
        MigrationData owner, string source, string? destination, IProgress<int>? remainingFiles, string game, HashSet<string> missing,
        bool isException = false)
    {
        string[] files = [.. DataManagement.Files(source)];
        var remaining = files.Length;
        remainingFiles?.Report(remaining);
        if (remaining == 0) return;

        var router = isException ? "" : AWSServer.GetLogRoutingIDForBinaryLog(owner.UserName);
        using var places = new SemaphoreSlim(MostAtOnce);
        var uploads = new List<Task>();
        foreach (var path in files)
        {
            await places.WaitAsync();
            if (missing.Contains(router)) break;
            if (TryReserve(path)) uploads.Add(Send(path));
            else Finish();
        }

        await Task.WhenAll(uploads);
        if (uploads.Count > 0) WaitingLogs.TellChanged();

        async Task Send(string path)
        {
            if (!await SendReserved(owner, path, destination, game, isException)) missing.Add(router);
            Finish();
            remainingFiles?.Report(remaining);
        }

        void Finish()
        {
            remaining--;
            places.Release();
        }
    }

    /// <summary>A failure goes to the log, and to those who look after the device: the next run tries again.</summary>
    /// <returns>Whether there was a server to talk to.</returns>
    private static async Task<bool> SendReserved(MigrationData owner, string path, string? destination, string game, bool isException)
    {
        try
        {
            // An answer that comes after all still counts: on a slow line recordings take their time.
            return await Deliver().WaitAsync(Patience.Value.Value);
        }
        catch (Exception failure)
        {
            if (WaitingLogs.Note(path, failure.Message)) Log.Error($"Failed to upload \"{path}\". {failure.Message}");
            return true;
        }
        finally
        {
            ReservedFiles.UnReserveFile(path);
        }

        async Task<bool> Deliver()
        {
            var written = File.GetLastWriteTimeUtc(path);
            var header = owner.Study is null ? ReadHeader(path) : null;
            var organization = owner.Organization ?? header?[LoggingKeys.Organization].ToText() ?? QuarlScience.Organization;
            var study = owner.Study ?? header?[LoggingKeys.Study].ToText() ?? QuarlScience.Study;
            var answer = await AWSServer.PostFileToAWSAsync(owner.UserName, path, organization, study, game, isException);
            var problem = ProblemWith(answer);
            // A log that couldn't be converted is among the error logs by now, and an exception log may have more to tell.
            if (problem is null && destination is not null && File.GetLastWriteTimeUtc(path) == written)
            {
                IO.Utility.SafeMove(path, Path.Combine(destination, Path.GetFileName(path)), deleteOnDuplicate: true);
            }
            // Without a network a thousand logs have one problem.
            if (WaitingLogs.Note(path, problem))
            {
                Log.Error(answer?.StatusCode == 204
                    ? NothingCreated
                    : $"Failed to upload \"{path}\". Response Code: {answer?.StatusCode}, Error: {answer?.Error}");
            }

            return answer is not { FoundNoServer: true };
        }
    }

    /// <summary>Whoever writes or sends a file has reserved it, unless that is in another process.</summary>
    private static bool TryReserve(string path) => !IsInUse(path) && ReservedFiles.ReserveFile(path);

    private static bool IsInUse(string path)
    {
        try
        {
            using var alone = File.Open(path, FileMode.Open, FileAccess.Read, FileShare.None);
            return false;
        }
        catch (IOException)
        {
            return true;
        }
        catch (UnauthorizedAccessException)
        {
            // Sending it will tell what is wrong.
            return false;
        }
    }

    private static JsonObject? ReadHeader(string path) => path.HasJsonsExtension() || path.HasQuarlExtension()
        ? FileReader.SafeReadJsonString(File.ReadLines(path).FirstOrDefault("")) as JsonObject
        : null;

    /// <summary>Why the server hasn't got a log and others like it, for the person who looks after the device; null when it has.</summary>
    private static string? ProblemWith(WebRequestResponseWithHandler? answer) => answer switch
    {
        null => "The study's own server refuses them.",
        { StatusCode: 0 } or { Result: TransportResult.ConnectionError } => $"The server can't be reached: {answer.Error}",
        { StatusCode: 204 } => "They go to the study platform as soon as their participant signs in there.",
        { StatusCode: 401 or 403 } => $"The server refuses them with status {answer.StatusCode}. Is the server key right?",
        _ when answer.HasError || !AWSServer.IsLogUploadSuccess(answer.StatusCode) =>
            $"The server refuses them with status {answer.StatusCode}.",
        _ => null,
    };
}
