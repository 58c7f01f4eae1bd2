using System.Collections.Concurrent;
using System.Globalization;
using Quarl.Data;
using Quarl.Host;
using Quarl.IO;
using Quarl.Utility;

namespace Quarl.Web;

/// <summary>The logs that the study's server should have and hasn't, for those who look after the device.</summary>
/// <param name="Count">Those that are on their way, too: only an answer of the server says that it has them.</param>
/// <param name="Since">When the oldest of them was last written.</param>
/// <param name="Reason">What keeps logs here, as far as it is known.</param>
public sealed record WaitingLogs(int Count, DateTimeOffset Since, string Reason)
{
    private static readonly PerHost<State> Current = new(() => new());

    /// <summary>Raised on the main thread when uploads have ended, well or not.</summary>
    public static event Action Changed
    {
        add => Current.Value.Changed += value;
        remove => Current.Value.Changed -= value;
    }

    /// <summary>How many runs of uploads go on now.</summary>
    internal static int Runs
    {
        get => Current.Value.Runs;
        set => Current.Value.Runs = value;
    }

    /// <summary>What one of them is called.</summary>
    public string Kind { get; init; } = "record";

    /// <summary>Whether some are on their way now.</summary>
    public bool IsMoving { get; init; }

    public string CountText => Count == 1 ? $"1 {Kind} waits to be uploaded" : $"{Count} {Kind}s wait to be uploaded";

    public string MovingText => $"{char.ToUpperInvariant(Kind[0])}{Kind[1..]}s are on their way. Keep Brisel open.";

    public string SinceText => Since.ToLocalTime().ToString("d MMMM yyyy, HH:mm", CultureInfo.InvariantCulture);

    /// <summary>What waits now.</summary>
    public static async Task<WaitingLogs> FindAsync()
    {
        var obstacle = !QuarlScience.PushLogs ? "Uploads are switched off."
            : ServerAddress.FindFault(ServerSettings.DeviceApplicationAPIEndpoint) is { Length: > 0 } fault ? $"The upload server isn't asked. {fault}"
            : AWSServer.DeviceApplicationAPIEndpoint.Length == 0 ? "No upload server is set."
            : "";
        var logs = await Work.Run(() => Among(DataManagement.Files(LogDirectories.StagingDirectory, searchOption: SearchOption.AllDirectories)));
        return obstacle.Length > 0 ? logs with { Reason = obstacle, IsMoving = false }
            : logs with { IsMoving = logs.IsMoving || logs.Count > 0 && Runs > 0 };
    }

    /// <summary>What waits among some files.</summary>
    internal static WaitingLogs Among(IEnumerable<string> paths)
    {
        FileInfo[] files = [.. paths.Select(path => new FileInfo(path)).Where(file => file.Exists)];
        var reasons = files.Select(file => Current.Value.Reasons.GetValueOrDefault(file.FullName)).OfType<string>().Distinct();
        return new(
            files.Length,
            files.Select(file => new DateTimeOffset(file.LastWriteTimeUtc)).DefaultIfEmpty().Min(),
            string.Join('\n', reasons))
        {
            IsMoving = files.Any(file => ReservedFiles.IsFileReserved(file.FullName)),
        };
    }

    /// <summary>Keeps in mind why a log couldn't be uploaded, or that it was, when there is no reason.</summary>
    /// <returns>Whether this is a reason that kept no other log here.</returns>
    internal static bool Note(string path, string? reason)
    {
        var reasons = Current.Value.Reasons;
        var isNew = reason is not null && !reasons.Values.Contains(reason);
        if (reason is null) reasons.TryRemove(path, out _);
        else reasons[path] = reason;
        return isNew;
    }

    internal static void TellChanged() => Current.Value.TellChanged();

    private sealed class State
    {
        public event Action? Changed;

        public int Runs { get; set; }

        /// <summary>By the path of the log.</summary>
        public ConcurrentDictionary<string, string> Reasons { get; } = new();

        public void TellChanged() => Changed?.Invoke();
    }
}
