using Quarl.Host;

namespace Quarl.Data.Tests;

/// <summary>A host without a window for each test, with an empty data folder. The test runs on its main thread.</summary>
public abstract class TestHost : IDisposable
{
    protected readonly HeadlessHost host = new();

    protected static string Root => Folders.Data;

    protected IEnumerable<string> Errors => Lines(LogLevel.Error);

    protected IEnumerable<string> Warnings => Lines(LogLevel.Warning);

    public virtual void Dispose()
    {
        host.Dispose();
        GC.SuppressFinalize(this);
    }

    protected void Await(Task task) => host.Await(task);

    protected T Await<T>(Task<T> task)
    {
        Await((Task)task);
        return task.Result;
    }

    /// <summary>Lets frames pass until something is so that depends on other threads.</summary>
    protected void WaitUntil(Func<bool> condition) => host.Await(condition);

    private IEnumerable<string> Lines(LogLevel level) => host.Problems.ToArray().Where(entry => entry.Level == level).Select(entry => entry.Message);
}
