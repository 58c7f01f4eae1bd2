namespace Quarl.Host;

/// <summary>
/// Work that other threads do while the main thread goes on: whatever computes, or reads and writes files. A windowless host
/// finishes it before its time moves on, so a run comes out the same however busy the machine is.
/// </summary>
public static class Work
{
    public static Task Run(Action work, CancellationToken abort = default) => Ambience.Current.Workers.Take(Task.Run(work, abort));

    public static Task<T> Run<T>(Func<T> work, CancellationToken abort = default) => Ambience.Current.Workers.Take(Task.Run(work, abort));

    /// <summary>Work that awaits other work on its way.</summary>
    public static Task<T> Run<T>(Func<Task<T>> work) => Ambience.Current.Workers.Take(Task.Run(work));

    /// <summary>
    /// Starts a thread that keeps ahead of what is needed; null where time waits for work, and nobody has to be ahead of anything.
    /// </summary>
    public static Thread? RunAhead(string name, ThreadStart work)
    {
        if (Ambience.Current.Workers.HoldUpTime) return null;
        var thread = new Thread(work) { IsBackground = true, Name = name, Priority = ThreadPriority.AboveNormal };
        thread.Start();
        return thread;
    }
}

/// <summary>What a host knows of the work that goes on beside it.</summary>
internal class Workers
{
    public virtual bool HoldUpTime => false;

    public virtual T Take<T>(T work) where T : Task => work;
}

/// <summary>Workers for whom virtual time stands still: what they are given is done when they have taken it.</summary>
internal sealed class AwaitedWorkers : Workers
{
    /// <summary>Only a deadlock takes longer, however busy the machine is.</summary>
    public static readonly TimeSpan Patience = TimeSpan.FromMinutes(10);

    public override bool HoldUpTime => true;

    public override T Take<T>(T work)
    {
        // A failure is for whoever awaits the work.
        if (Task.WaitAny([work], Patience) < 0) throw new TimeoutException($"Work on another thread took longer than {Patience.TotalMinutes} minutes.");
        return work;
    }
}
