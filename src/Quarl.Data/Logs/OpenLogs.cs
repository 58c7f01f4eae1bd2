using Quarl.Host;

namespace Quarl.IO.Logging;

/// <summary>The trial logs that are open now, so that the end of the app closes each of them properly.</summary>
public static class OpenLogs
{
    private static readonly Lock Gate = new();

    /// <summary>Each with the data folder of its host.</summary>
    private static readonly Dictionary<TrialLog, string> Logs = [];

    static OpenLogs() => AppDomain.CurrentDomain.ProcessExit += (_, _) => Close(_ => true);

    /// <summary>Closes the logs of the running host, and waits until they are on the disk.</summary>
    public static void CloseAll()
    {
        var own = Folders.Data;
        Close(folder => folder == own);
    }

    internal static void Add(TrialLog log)
    {
        lock (Gate) Logs[log] = Folders.Data;
    }

    internal static void Remove(TrialLog log)
    {
        lock (Gate) Logs.Remove(log);
    }

    private static void Close(Predicate<string> belongs)
    {
        TrialLog[] closing;
        lock (Gate) closing = [.. Logs.Where(log => belongs(log.Value)).Select(log => log.Key)];
        foreach (var log in closing) log.CloseFile(upload: false);
        DiskWork.Finish();
    }
}
