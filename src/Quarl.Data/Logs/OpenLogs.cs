using Quarl.Host;

namespace Quarl.IO.Logging;

/// <summary>The trial logs that are open now, so that the end of the app closes each of them properly.</summary>
public static class OpenLogs
{
    private static readonly Lock Gate = new();

    /// <summary>Each with the data folder of its host.</summary>
    private static readonly Dictionary<TrialLog, string> Logs = [];

    static OpenLogs() => AppDomain.CurrentDomain.ProcessExit += (_, _) => CloseAll();

    /// <summary>Closes the logs of the running host, and waits until they and all that belongs to them are on the disk.</summary>
    public static void CloseAll() => Close(Folders.IsData);

    /// <summary>Whether the disk refuses a part of one.</summary>
    internal static bool AreHeldUp => FindAll(Folders.Data.Equals).Any(log => !log.TryFlush());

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
        foreach (var log in FindAll(belongs)) log.CloseFile(upload: false);
        DiskWork.Finish();
        DiskWork.WriteRefused(belongs);
    }

    private static TrialLog[] FindAll(Predicate<string> belongs)
    {
        lock (Gate) return [.. Logs.Where(log => belongs(log.Value)).Select(log => log.Key)];
    }
}
