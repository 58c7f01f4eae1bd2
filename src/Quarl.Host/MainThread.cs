using System.Collections.Concurrent;

namespace Quarl.Host;

/// <summary>Brings what follows an <c>await</c> on the main thread back to the main thread.</summary>
internal sealed class MainThread : SynchronizationContext
{
    private readonly ConcurrentQueue<(SendOrPostCallback Callback, object? State)> queue = new();

    public override void Post(SendOrPostCallback callback, object? state) => queue.Enqueue((callback, state));

    /// <summary>Refused: a thread that waits for the main thread could wait for ever, because the main thread may wait for it.</summary>
    public override void Send(SendOrPostCallback callback, object? state) => throw new NotSupportedException("Post it instead.");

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
                Log.Error("What followed an await failed on the main thread and was broken off.", exception);
            }
        }
    }
}
