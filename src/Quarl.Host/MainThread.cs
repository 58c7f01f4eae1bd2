using System.Collections.Concurrent;

namespace Quarl.Host;

/// <summary>Brings what follows an <c>await</c> on the main thread back to the main thread.</summary>
internal sealed class MainThread : SynchronizationContext
{
    private readonly ConcurrentQueue<(SendOrPostCallback Callback, object? State)> queue = new();
    private readonly int thread = Environment.CurrentManagedThreadId;

    public override void Post(SendOrPostCallback callback, object? state) => queue.Enqueue((callback, state));

    public override void Send(SendOrPostCallback callback, object? state)
    {
        if (Environment.CurrentManagedThreadId == thread)
        {
            callback(state);
            return;
        }
        using var done = new ManualResetEventSlim();
        Exception? failure = null;
        Post(_ =>
        {
            try
            {
                callback(state);
            }
            catch (Exception exception)
            {
                failure = exception;
            }
            done.Set();
        }, null);
        done.Wait();
        if (failure is not null) throw new InvalidOperationException("The main thread failed at what it was sent.", failure);
    }

    public override SynchronizationContext CreateCopy() => this;

    /// <summary>Runs what has been waiting; what comes in meanwhile waits for the next call.</summary>
    public void Run()
    {
        for (var left = queue.Count; left > 0 && queue.TryDequeue(out var work); left--)
        {
            try
            {
                work.Callback(work.State);
            }
            catch (Exception exception)
            {
                Log.Error("Work on the main thread failed.", exception);
            }
        }
    }
}
