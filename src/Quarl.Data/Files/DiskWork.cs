using System.Collections.Concurrent;
using Quarl.Host;

namespace Quarl.IO;

/// <summary>
/// What is read and written beside the main thread, which a slow disk or a large log would hold up. The work mustn't need the main
/// thread, as the end of the app waits for it there.
/// </summary>
public static class DiskWork
{
    /// <summary>How long what the disk has refused waits until it is tried again.</summary>
    internal static readonly TimeSpan Patience = TimeSpan.FromSeconds(1);

    private static readonly ConcurrentDictionary<Task, bool> Running = new();

    /// <summary>What the disk must still take, with the data folder of its host, and whether the disk has refused it.</summary>
    private static readonly ConcurrentDictionary<Action, (string Folder, bool IsRefused)> Unwritten = new();

    /// <summary>Whether something waits that the disk has refused.</summary>
    internal static bool IsHeldUp => Unwritten.Values.Contains((Folders.Data, true));

    /// <summary>Whether something is still on its way to the disk.</summary>
    internal static bool IsWriting => Unwritten.Values.Any(waiting => waiting.Folder == Folders.Data);

    public static Task Run(Action work) => Watch(Work.Run(work));

    public static Task<T> Run<T>(Func<T> work) => Watch(Work.Run(work));

    /// <summary>Writes something, and tries again until the disk takes it. The end of the app is the last try.</summary>
    /// <param name="write">Can be called many times. It keeps what it couldn't write.</param>
    /// <param name="refused">Told each time that the disk doesn't take it.</param>
    public static async Task Write(Action write, Action<Exception>? refused = null)
    {
        Unwritten.TryAdd(write, (Folders.Data, false));
        while (await Run(() => Try(write)) is { } failure)
        {
            refused?.Invoke(failure);
            await Task.Delay(Patience, Time.Provider);
        }
    }

    /// <summary>Waits until all that has begun is on the disk, or has failed.</summary>
    public static void Finish() => Task.WhenAll(Running.Keys).ContinueWith(_ => { }, TaskScheduler.Default).Wait();

    /// <summary>Tries once more to write what the disk has refused.</summary>
    /// <param name="belongs">Tells by the data folder whose work is meant.</param>
    internal static void WriteRefused(Predicate<string> belongs)
    {
        foreach (var (write, (folder, isRefused)) in Unwritten)
            if (isRefused && belongs(folder)) Try(write);
    }

    /// <returns>Why the disk hasn't taken it.</returns>
    private static Exception? Try(Action write)
    {
        try
        {
            write();
            Unwritten.TryRemove(write, out _);
            return null;
        }
        catch (Exception failure) when (FileReader.IsDiskFailure(failure))
        {
            Unwritten[write] = (Folders.Data, true);
            return failure;
        }
    }

    private static T Watch<T>(T work) where T : Task
    {
        Running[work] = true;
        work.ContinueWith(ended => Running.TryRemove(ended, out _), TaskScheduler.Default);
        return work;
    }
}
