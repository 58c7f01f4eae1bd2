using System.Runtime.CompilerServices;
using Quarl.Data;
using Quarl.Host;
using Quarl.Utility;

namespace Quarl.Web;

/// <summary>Brings one file among the logs to the server, and files it for good when that has it.</summary>
internal static class LogUpload
{
    private const string NothingCreated =
        "No data was created on the server. This likely means log routing failed for some reason. Currently, the Corvane "
        + "integration sends this code back when corvane is not initialized. This allows Quarl Science to ignore corvane "
        + "file uploads so they can be handled by the corvane integration explicitly.";

    /// <summary>In bytes. Larger files go one after the other: side by side, they would fill a slow line and the memory, and none would arrive.</summary>
    private const int LargestAmongOthers = 1 << 20;

    /// <summary>In bytes a second.</summary>
    private const int SlowestLine = 10_000;

    /// <summary>How long a try may take, besides what <see cref="SlowestLine"/> needs for the file. Then it ends, before another begins.</summary>
    public static readonly PerHost<StrongBox<TimeSpan>> Patience = new(() => new(TimeSpan.FromMinutes(10)));

    /// <summary>How many tries of a file were too short. The next one is longer, so that it arrives on any line.</summary>
    private static readonly PerHost<Dictionary<string, int>> ShortTries = new(() => []);

    private static readonly PerHost<SemaphoreSlim> TurnOfLargeFiles = new(() => new(1));

    /// <summary>Whoever writes or sends a file has reserved it, unless that is in another process.</summary>
    public static bool TryReserve(string path) =>
        // To look into a file that is on its way would keep it from being read.
        !ReservedFiles.IsFileReserved(path) && !IO.Utility.IsInUse(path) && ReservedFiles.ReserveFile(path);

    public static bool IsLarge(string path) => new FileInfo(path) is { Exists: true, Length: > LargestAmongOthers };

    /// <summary>A failure goes to the log, and to those who look after the device: the next run tries again.</summary>
    /// <param name="isOver">Asked when it is the file's turn: whether it stays for another time.</param>
    /// <returns>Whether there was a server to talk to.</returns>
    public static async Task<bool> Send(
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
            owner = StudyOfLog.Read(path, owner);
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
}
