using Quarl.Host;

namespace Quarl.Web;

internal static class Deferred
{
    /// <summary>
    /// Hands a result over when it is there, on the thread that calls this. What has failed already throws here and now;
    /// later failures, also those of the callback, go to the log.
    /// </summary>
    public static void Deliver<T>(this Task<T> task, Action<T> callBack)
    {
        if (task.IsFaulted) task.GetAwaiter().GetResult();
        Wait(task, callBack);
    }

    private static async void Wait<T>(Task<T> task, Action<T> callBack)
    {
        try
        {
            callBack(await task);
        }
        catch (Exception failure)
        {
            Log.Error("The answer to a request could not be handled.", failure);
        }
    }
}
