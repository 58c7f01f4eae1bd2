using System.Collections.Concurrent;
using Quarl.Host;

namespace Quarl.IO;

/// <summary>
/// What is read and written beside the main thread, which a slow disk or a large log would hold up. The work mustn't need the main
/// thread, as the end of the app waits for it there.
/// </summary>
public static class DiskWork
{
    private static readonly ConcurrentDictionary<Task, bool> Running = new();

    public static Task Run(Action work) => Watch(Work.Run(work));

    public static Task<T> Run<T>(Func<T> work) => Watch(Work.Run(work));

    /// <summary>Waits until all that has begun is on the disk, or has failed.</summary>
    public static void Finish() => Task.WhenAll(Running.Keys).ContinueWith(_ => { }, TaskScheduler.Default).Wait();

    private static T Watch<T>(T work) where T : Task
    {
        Running[work] = true;
        work.ContinueWith(ended => Running.TryRemove(ended, out _), TaskScheduler.Default);
        return work;
    }
}
