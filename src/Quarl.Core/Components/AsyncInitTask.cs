using Quarl.Host;

namespace Quarl.Core;

/// <summary>Work that is done once, off the main thread, when its object starts.</summary>
public abstract class AsyncInitTask : Component
{
    /// <summary>Gets ready, on the main thread. False when there is nothing to do.</summary>
    protected abstract bool PrepareRun();

    /// <summary>Begins the work, which must leave scene objects alone.</summary>
    protected abstract Task<bool> ExecuteTask();

    /// <summary>Takes over what came out of it, on the main thread.</summary>
    protected abstract void FinishedRunning(bool runSuccessful);

    protected sealed override async void OnStarted()
    {
        try
        {
            if (PrepareRun()) FinishedRunning(await ExecuteTask());
        }
        catch (Exception exception)
        {
            Log.Error($"{this} failed to start up.", exception);
        }
    }
}
