using System.Runtime.CompilerServices;
using System.Text.Json.Nodes;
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
    private const string NothingCreated =
        "No data was created on the server. This likely means log routing failed for some reason. Currently, the Corvane "
        + "integration sends this code back when corvane is not initialized. This allows Quarl Science to ignore corvane "
        + "file uploads so they can be handled by the corvane integration explicitly.";

    /// <summary>Every upload holds its whole log in memory.</summary>
    private const int MostAtOnce = 20;

    /// <summary>In bytes. Larger files go one after the other: side by side, they would fill a slow line and the memory, and none would arrive.</summary>
    private const int LargestAmongOthers = 1 << 20;

    /// <summary>In bytes a second.</summary>
    private const int SlowestLine = 10_000;

    /// <summary>How long a try may take, besides what <see cref="SlowestLine"/> needs for the file. Then it ends, before another begins.</summary>
    internal static readonly PerHost<StrongBox<TimeSpan>> Patience = new(() => new(TimeSpan.FromMinutes(10)));

    /// <summary>How many tries of a file were too short. The next one is longer, so that it arrives on any line.</summary>
    private static readonly PerHost<Dictionary<string, int>> ShortTries = new(() => []);

    private static readonly PerHost<SemaphoreSlim> TurnOfLargeFiles = new(() => new(1));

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
            if (!TryReserve(path)) return false;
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
        if (TryReserve(path)) await SendReserved(owner, path, LogDirectories.UserPermanentDirectory(owner.UserName), game, isException: false);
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
            return (files, files.Where(IsLarge).OrderBy(path => new FileInfo(path) is { Exists: true } file ? file.Length : 0).ToArray());
        });
        var remaining = files.Length;
        remainingFiles?.Report(remaining);
        if (remaining == 0) return Task.CompletedTask;

        var router = isException ? "" : AWSServer.GetLogRoutingIDForBinaryLog(owner.UserName);
        if (run.IsOver(router)) return Task.CompletedTask;
        // Logs that are delivered move on, so this comes first.
        string[] recordings = owner.Study is null && !isException ? [.. files.Where(path => !IsTrialLog(path))] : [];
        var studies = recordings.Length > 0 ? await DiskWork.Run(() => FindStudies(owner, recordings)) : [];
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
            var isMine = TryReserve(path);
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
            if (!await SendReserved(study, path, destination, game, isException, () => run.IsOver(router))) run.Missing.Add(router);
            remainingFiles?.Report(--remaining);
        }
    }

    /// <summary>
    /// Finds out for which study recordings and pictures were made. They don't say it, but the trial logs of their battery do, whose names
    /// begin alike. Where somebody's batteries were counted anew, those of about the same time are meant.
    /// </summary>
    private static Dictionary<string, MigrationData> FindStudies(MigrationData owner, string[] recordings)
    {
        var logs = new[] { LogDirectories.UserStagingDirectory(owner.UserName), LogDirectories.UserPermanentDirectory(owner.UserName) }
            .SelectMany(folder => DataManagement.Files(folder))
            .Where(IsTrialLog)
            .ToLookup(BatteryOf);
        return recordings.ToDictionary(path => path, path =>
        {
            var made = File.GetLastWriteTimeUtc(path);
            return logs[BatteryOf(path)]
                .OrderBy(log => (File.GetLastWriteTimeUtc(log) - made).Duration())
                .Select(Read)
                .FirstOrDefault(found => found.Study is not null, owner);
        });

        MigrationData Read(string log)
        {
            try
            {
                return ForStudyOf(log, owner);
            }
            catch (Exception failure) when (FileReader.IsDiskFailure(failure))
            {
                // Batteries have more than one log, and no other file should have to wait for this one.
                return owner;
            }
        }

        string BatteryOf(string path)
        {
            var name = Path.GetFileName(path);
            var number = owner.UserName.Length + 1;
            return number < name.Length && name.IndexOf('_', number) is var end and > 0 ? name[..end] : name;
        }
    }

    /// <summary>Adds the study that a trial log names, if its header can be read.</summary>
    private static MigrationData ForStudyOf(string log, MigrationData owner)
    {
        var header = ReadHeader(log);
        return owner with
        {
            Organization = owner.Organization ?? header?[LoggingKeys.Organization].ToText(), Study = header?[LoggingKeys.Study].ToText(),
        };
    }

    /// <summary>A failure goes to the log, and to those who look after the device: the next run tries again.</summary>
    /// <param name="isOver">Asked when it is the file's turn: whether it stays for another time.</param>
    /// <returns>Whether there was a server to talk to.</returns>
    private static async Task<bool> SendReserved(
        MigrationData owner, string path, string? destination, string game, bool isException, Func<bool>? isOver = null)
    {
        var turn = IsLarge(path) ? TurnOfLargeFiles.Value : null;
        if (turn is not null) await turn.WaitAsync();
        var shortTries = ShortTries.Value;
        var tries = shortTries.GetValueOrDefault(path) + 1;
        using var limit = new CancellationTokenSource();
        try
        {
            if (isOver?.Invoke() == true) return true;
            limit.CancelAfter(tries * (Patience.Value.Value + TimeSpan.FromSeconds(new FileInfo(path).Length / SlowestLine)));
            return await Deliver();
        }
        catch (Exception failure)
        {
            if (limit.IsCancellationRequested) shortTries[path] = tries;
            var reason = limit.IsCancellationRequested ? "The server doesn't answer in time. Is the connection very slow?" : failure.Message;
            if (WaitingLogs.Note(path, reason)) Log.Error($"Failed to upload \"{path}\". {reason}");
            return true;
        }
        finally
        {
            turn?.Release();
            ReservedFiles.UnReserveFile(path);
        }

        async Task<bool> Deliver()
        {
            var written = File.GetLastWriteTimeUtc(path);
            if (owner.Study is null && IsTrialLog(path)) owner = ForStudyOf(path, owner);
            var (organization, study) = (owner.Organization ?? QuarlScience.Organization, owner.Study ?? QuarlScience.Study);
            var answer = await AWSServer.PostFileToAWSAsync(owner.UserName, path, organization, study, game, isException, limit.Token);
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
    private static bool TryReserve(string path) =>
        // To look into a file that is on its way would keep it from being read.
        !ReservedFiles.IsFileReserved(path) && !IO.Utility.IsInUse(path) && ReservedFiles.ReserveFile(path);

    private static bool IsLarge(string path) => new FileInfo(path) is { Exists: true, Length: > LargestAmongOthers };

    private static bool IsTrialLog(string path) => path.HasJsonsExtension() || path.HasQuarlExtension();

    private static JsonObject? ReadHeader(string path)
    {
        // A log may still be open.
        using var file = new StreamReader(File.Open(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete));
        return FileReader.SafeReadJsonString(file.ReadLine() ?? "") as JsonObject;
    }

    /// <summary>Why the server hasn't got a log and others like it, for the person who looks after the device; null when it has.</summary>
    private static string? ProblemWith(WebRequestResponseWithHandler? answer) => answer switch
    {
        null => "The study's own server refuses them.",
        { StatusCode: 0 } or { Result: TransportResult.ConnectionError } => $"The server can't be reached: {answer.Error}",
        { StatusCode: 204 } => "They go to the study platform as soon as their participant signs in there.",
        { StatusCode: 401 or 403 } => $"The server refuses them with status {answer.StatusCode}. Is the server key right?",
        _ when answer.HasError || !AWSServer.IsLogUploadSuccess(answer.StatusCode) =>
            $"The server refuses them with status {answer.StatusCode}.",
        { IsWebPage: true } => "A web page answers in place of the server. Does this network ask you to sign in?",
        _ => null,
    };

    /// <summary>What the uploads that begin together have in common.</summary>
    private sealed class Run(Func<bool>? isHeldUp = null)
    {
        /// <summary>The log routers whose servers weren't found; "" for the study's own.</summary>
        public HashSet<string> Missing { get; } = [];

        public bool IsHeldUp => isHeldUp?.Invoke() == true;

        public bool IsOver(string router) => Missing.Contains(router) || IsHeldUp;
    }
}
