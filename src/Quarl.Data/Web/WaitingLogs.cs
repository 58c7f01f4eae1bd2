using System.Collections.Concurrent;
using Quarl.Data;
using Quarl.Host;
using Quarl.IO;
using Quarl.Utility;

namespace Quarl.Web;

/// <summary>The logs that the study's server should have and hasn't, for those who look after the device.</summary>
/// <param name="Since">When the oldest of them was last written.</param>
/// <param name="Reason">What keeps them here; empty when that will show with the next upload.</param>
public sealed record WaitingLogs(int Count, DateTimeOffset Since, string Reason)
{
    private static readonly PerHost<State> Current = new(() => new());

    /// <summary>Raised on the main thread when uploads begin to fail, fail for another reason, or no longer fail.</summary>
    public static event Action Changed
    {
        add => Current.Value.Changed += value;
        remove => Current.Value.Changed -= value;
    }

    /// <summary>Null when nothing waits.</summary>
    public static Task<WaitingLogs?> FindAsync()
    {
        var obstacle = !QuarlScience.PushLogs ? "Uploads are switched off."
            : AWSServer.DeviceApplicationAPIEndpoint.Length == 0 ? "No upload server is set."
            : "";
        return Task.Run(() =>
        {
            FileInfo[] files =
            [
                .. DataManagement.Files(LogDirectories.StagingDirectory, searchOption: SearchOption.AllDirectories)
                    .Where(path => !ReservedFiles.IsFileReserved(path))
                    .Select(path => new FileInfo(path)),
            ];
            if (files.Length == 0) return null;
            var reasons = files.Select(file => Current.Value.Reasons.GetValueOrDefault(file.FullName)).OfType<string>().Distinct();
            return new WaitingLogs(
                files.Length, files.Min(file => file.LastWriteTimeUtc), obstacle.Length > 0 ? obstacle : string.Join('\n', reasons));
        });
    }

    /// <summary>Keeps in mind why a log couldn't be uploaded, or that it was, when there is no reason.</summary>
    /// <returns>Whether this is a reason that kept no other log here.</returns>
    internal static bool Note(string path, string? reason)
    {
        var state = Current.Value;
        var isNew = reason is not null && !state.Reasons.Values.Contains(reason);
        if (reason is not null) state.Reasons[path] = reason;
        var isSolved = reason is null && state.Reasons.TryRemove(path, out _) && state.Reasons.IsEmpty;
        if (isNew || isSolved) state.TellChanged();
        return isNew;
    }

    private sealed class State
    {
        public event Action? Changed;

        /// <summary>By the path of the log.</summary>
        public ConcurrentDictionary<string, string> Reasons { get; } = new();

        public void TellChanged() => Changed?.Invoke();
    }
}
