using System.Reflection;
using Quarl.Host;

namespace Quarl.Data.Tests;

/// <summary>Surroundings of its own for a test: an empty data folder and the log's lines.</summary>
public abstract class TestHost : IDisposable
{
    private readonly List<LogEntry> log = [];

    protected TestHost()
    {
        Root = Directory.CreateTempSubdirectory("brisel-data-").FullName;
        Type ambience = typeof(Folders).Assembly.GetType("Quarl.Host.Ambience")!;
        object own = Activator.CreateInstance(ambience)!;
        ambience.GetProperty("DataFolder")!.SetValue(own, Root);
        ambience.GetMethod("Enter")!.Invoke(own, null);
        Log.Written += Note;
    }

    protected string Root { get; }

    protected IEnumerable<string> Errors => Lines(LogLevel.Error);

    protected IEnumerable<string> Warnings => Lines(LogLevel.Warning);

    public virtual void Dispose()
    {
        Log.Written -= Note;
        Directory.Delete(Root, recursive: true);
        GC.SuppressFinalize(this);
    }

    /// <summary>Tests run side by side: only what was said in this one's surroundings counts.</summary>
    private void Note(LogEntry entry)
    {
        if (Folders.Data == Root)
            lock (log)
                log.Add(entry);
    }

    private IEnumerable<string> Lines(LogLevel level)
    {
        lock (log)
            return [.. log.Where(entry => entry.Level == level).Select(entry => entry.Message)];
    }
}
