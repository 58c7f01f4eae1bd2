using Quarl.Host;

namespace Quarl.IO.Logging;

/// <summary>The trial logs that are open now, so that the end of the app closes each of them properly.</summary>
public static class OpenLogs
{
    private static readonly Lock Gate = new();
    private static readonly HashSet<TrialLog> Logs = [];

    static OpenLogs() => AppDomain.CurrentDomain.ProcessExit += (_, _) => Close(_ => true);

    /// <summary>Closes the logs of the running host.</summary>
    public static void CloseAll()
    {
        string folder = Folders.Data + Path.DirectorySeparatorChar;
        Close(log => log.CurrentPath.StartsWith(folder, StringComparison.Ordinal));
    }

    internal static void Add(TrialLog log)
    {
        lock (Gate)
            Logs.Add(log);
    }

    internal static void Remove(TrialLog log)
    {
        lock (Gate)
            Logs.Remove(log);
    }

    private static void Close(Predicate<TrialLog> belongs)
    {
        TrialLog[] closing;
        lock (Gate)
            closing = [.. Logs.Where(log => belongs(log))];
        foreach (TrialLog log in closing)
            log.CloseFile(upload: false);
    }
}
