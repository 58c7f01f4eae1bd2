using Quarl.Data;
using Quarl.Host;
using Quarl.IO;
using Quarl.IO.Logging;
using Quarl.Utility;

namespace Quarl.Web;

/// <summary>
/// Whose logs to send, and for which study: without one, each log goes to the study that it was written for, whatever the device
/// takes part in by now.
/// </summary>
public readonly record struct MigrationData(string UserName, string? Organization = null, string? Study = null);

/// <summary>
/// Sends the logs that wait on this device, and files each delivered one for good. Whatever can't be delivered now stays
/// and is sent by the next run; one bad log holds up no other. Where no server is found, the others aren't tried.
/// </summary>
public static class LogFilesTos3
{
    /// <summary>Every upload holds its whole log in memory.</summary>
    private const int MostAtOnce = 20;

    private static readonly MigrationData DefaultExceptionOwner = new("Default", "quarl", "default");

    /// <summary>For the start of the app: puts right what the last run left unfinished, and then sends everything that waits.</summary>
    /// <inheritdoc cref="MigrateAll"/>
    public static async Task Resume(string game, Func<bool>? isHeldUp = null)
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

        await MigrateAll(game, isHeldUp);
    }

    /// <summary>
    /// Sends the logs too that were filed while the study sent none. Those that the server has already go along: nothing tells them
    /// apart, and a log replaces itself there.
    /// </summary>
    /// <inheritdoc cref="MigrateAll"/>
    /// <returns>Whether all of them could go, and none was open somewhere.</returns>
    public static async Task<bool> SendFiled(string game, Func<bool>? isHeldUp = null)
    {
        var couldGo = await DiskWork.Run(() =>
        {
            var all = true;
            foreach (var path in DataManagement.Files(LogDirectories.PermanentDirectory, searchOption: SearchOption.AllDirectories))
            {
                all &= TryMove(path);
            }
            return all;
        });
        await MigrateAll(game, isHeldUp);
        return couldGo;

        static bool TryMove(string path)
        {
            if (!LogUpload.TryReserve(path)) return false;
            try
            {
                var staging = LogDirectories.UserStagingDirectory(Path.GetFileName(Path.GetDirectoryName(path)!));
                IO.Utility.SafeMove(path, Path.Combine(staging, Path.GetFileName(path)), deleteOnDuplicate: false);
                return !File.Exists(path);
            }
            catch (Exception failure) when (FileReader.IsDiskFailure(failure))
            {
                Log.Error($"\"{path}\" could not be sent once more.", failure);
                return false;
            }
            finally
            {
                ReservedFiles.UnReserveFile(path);
            }
        }
    }

    /// <summary>
    /// Sends everything that waits, whoever it belongs to. On a device that uploads no logs, or knows no server, it does nothing. Large files
    /// can keep a slow line busy for hours, so it doesn't wait for their answers.
    /// </summary>
    /// <param name="isHeldUp">Once this is so, what isn't on its way yet stays for another time.</param>
    public static async Task MigrateAll(string game, Func<bool>? isHeldUp = null)
    {
        if (!QuarlScience.PushLogs || AWSServer.DeviceApplicationAPIEndpoint.Length == 0) return;

        var owners = await DiskWork.Run(() => new[] { LogDirectories.StagingDirectory, LogDirectories.ExceptionStagingDirectory("") }
            .SelectMany(Directory.GetDirectories)
            .Where(folder => Directory.EnumerateFiles(folder).Any())
            .Select(folder => Path.GetFileName(folder))
            .Distinct()
            .Select(owner => new MigrationData(owner))
            .ToArray());
        _ = await MigrateFiles(owners, null, null, game, new(isHeldUp));
    }

    /// <param name="userData">The users whose logs to send.</param>
    /// <param name="userName">Told each user's name when it is that user's turn.</param>
    /// <param name="remainingFiles">Told how many files of the current folder still wait for an answer.</param>
    /// <param name="game">The name of the app.</param>
    public static Task MigrateFiles(
        IEnumerable<MigrationData> userData, IProgress<string>? userName, IProgress<int>? remainingFiles, string game) =>
        MigrateFiles(userData, userName, remainingFiles, game, new()).Unwrap();

    public static Task MigrateUser(MigrationData migrationData, IProgress<int>? remainingFiles, string game) =>
        Begin(() => MigrateUser(migrationData, remainingFiles, game, new())).Unwrap();

    public static Task MigrateExceptionLogsAsync(MigrationData migrationData, IProgress<int>? remainingFiles, string game) =>
        Begin(() => MigrateExceptionLogsAsync(migrationData, remainingFiles, game, new())).Unwrap();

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

    public static Task ReUploadUser(MigrationData migrationData, IProgress<int>? remainingFiles, string game) => Begin(() => SendFolder(
        migrationData, LogDirectories.UserPermanentDirectory(migrationData.UserName), destination: null, remainingFiles, game, new())).Unwrap();

    public static void MigrateFiles(IEnumerable<MigrationData> userData, string game) => _ = MigrateFiles(userData, null, null, game);

    public static void MigrateUser(MigrationData migrationData, string game) => _ = MigrateUser(migrationData, null, game);

    public static void MigrateExceptionLog(MigrationData migrationData, string game) =>
        _ = MigrateExceptionLogsAsync(migrationData, null, game);

    public static void ReUploadFiles(IEnumerable<MigrationData> userData, string game) => _ = ReUploadFiles(userData, null, null, game);

    public static void ReUploadUser(MigrationData migrationData, string game) => _ = ReUploadUser(migrationData, null, game);

    /// <summary>Sends one log, unless somebody else writes or sends it, and files it for good when the server has it.</summary>
    public static async Task SendFile(MigrationData owner, string path, string game)
    {
        if (!File.Exists(path)) return;
        if (LogUpload.TryReserve(path))
        {
            await LogUpload.Send(owner, path, LogDirectories.UserPermanentDirectory(owner.UserName), game, isException: false);
        }
        // Another program may have it open just now, such as a backup. Then it waits, and is offered again.
        WaitingLogs.TellChanged();
    }

    /// <summary>Sends folder after folder. Between two of them no log is on its way, and yet all are.</summary>
    /// <inheritdoc cref="SendFolder"/>
    private static async Task<Task> Begin(Func<Task<Task>> send)
    {
        WaitingLogs.Runs++;
        try
        {
            return await send();
        }
        finally
        {
            WaitingLogs.Runs--;
            WaitingLogs.TellChanged();
        }
    }

    /// <inheritdoc cref="SendFolder"/>
    private static Task<Task> MigrateFiles(
        IEnumerable<MigrationData> userData, IProgress<string>? userName, IProgress<int>? remainingFiles, string game, Run run) => Begin(async () =>
    {
        var largeFiles = new List<Task>();
        foreach (var user in userData)
        {
            if (run.IsHeldUp) break;
            userName?.Report(user.UserName);
            largeFiles.Add(await MigrateUser(user, remainingFiles, game, run));
            largeFiles.Add(await MigrateExceptionLogsAsync(user, remainingFiles, game, run));
        }

        largeFiles.Add(await MigrateExceptionLogsAsync(DefaultExceptionOwner, remainingFiles, game, run));
        return Task.WhenAll(largeFiles);
    });

    private static Task<Task> MigrateUser(MigrationData owner, IProgress<int>? remainingFiles, string game, Run run) => SendFolder(
        owner,
        LogDirectories.UserStagingDirectory(owner.UserName),
        LogDirectories.UserPermanentDirectory(owner.UserName),
        remainingFiles,
        game,
        run);

    private static Task<Task> MigrateExceptionLogsAsync(
        MigrationData owner, IProgress<int>? remainingFiles, string game, Run run) => SendFolder(
        owner,
        LogDirectories.ExceptionStagingDirectory(owner.UserName),
        LogDirectories.ExceptionPermanentDirectory(owner.UserName),
        remainingFiles,
        "Exceptions/" + game,
        run,
        isException: true);

    /// <returns>Ends with the small files, and returns the sending of the large ones, for which no other folder has to wait.</returns>
    private static async Task<Task> SendFolder(
        MigrationData owner, string source, string? destination, IProgress<int>? remainingFiles, string game, Run run,
        bool isException = false)
    {
        if (isException && run.IsOver("")) return Task.CompletedTask;
        // After years without a network there are thousands. Each folder is read in a frame of its own.
        var (files, large) = await DiskWork.Run(() =>
        {
            string[] files = [.. DataManagement.Files(source)];
            // The smallest first: one that never arrives holds up no more than it must. A file that has moved on meanwhile has no length.
            return (files, files.Where(LogUpload.IsLarge).OrderBy(path => new FileInfo(path) is { Exists: true } file ? file.Length : 0).ToArray());
        });
        var remaining = files.Length;
        remainingFiles?.Report(remaining);
        if (remaining == 0) return Task.CompletedTask;

        var router = isException ? "" : AWSServer.GetLogRoutingIDForBinaryLog(owner.UserName);
        if (run.IsOver(router)) return Task.CompletedTask;
        // Logs that are delivered move on, so this comes first.
        string[] recordings = owner.Study is null && !isException ? [.. files.Where(StudyOfLog.IsRecording)] : [];
        var studies = recordings.Length > 0 ? await DiskWork.Run(() => StudyOfLog.FindForRecordings(owner, recordings)) : [];
        var hasArrived = false;
        var sendingLarge = SendLarge();
        using var places = new SemaphoreSlim(MostAtOnce);
        var uploads = new List<Task>();
        foreach (var path in files.Except(large))
        {
            await places.WaitAsync();
            if (run.IsOver(router)) break;
            if (Reserve(path)) uploads.Add(SendSmall(path));
            else places.Release();
        }

        await Task.WhenAll(uploads);
        // Where nothing arrives, the end of all tries is soon enough: each piece of news may take a button away that somebody presses just then.
        if (hasArrived) WaitingLogs.TellChanged();
        return sendingLarge;

        bool Reserve(string path)
        {
            var isMine = LogUpload.TryReserve(path);
            if (!isMine) remaining--;
            return isMine;
        }

        async Task SendLarge()
        {
            string[] reserved = [.. large.Where(Reserve)];
            foreach (var path in reserved)
            {
                await Send(path);
                // What follows may take hours, unless it stays for another time.
                if (path == reserved[^1] || !run.IsOver(router)) WaitingLogs.TellChanged();
            }
        }

        async Task SendSmall(string path)
        {
            await Send(path);
            hasArrived |= !File.Exists(path);
            places.Release();
        }

        async Task Send(string path)
        {
            var study = studies.GetValueOrDefault(path, owner);
            if (!await LogUpload.Send(study, path, destination, game, isException, () => run.IsOver(router))) run.Missing.Add(router);
            remainingFiles?.Report(--remaining);
        }
    }

    /// <summary>What the uploads that begin together have in common.</summary>
    private sealed class Run(Func<bool>? isHeldUp = null)
    {
        /// <summary>The log routers whose servers weren't found; "" for the study's own.</summary>
        public HashSet<string> Missing { get; } = [];

        public bool IsHeldUp => isHeldUp?.Invoke() == true;

        public bool IsOver(string router) => Missing.Contains(router) || IsHeldUp;
    }
}
