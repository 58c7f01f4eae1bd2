namespace Quarl.Web;

public static class MultithreadingHelpers
{
    /// <summary>As many tasks as are given, in the order in which those end: the first to end comes first.</summary>
    public static Task<Task<T>>[] Interleaved<T>(IEnumerable<Task<T>> tasks)
    {
        Task<T>[] inputs = [.. tasks];
        TaskCompletionSource<Task<T>>[] buckets = [.. inputs.Select(_ => new TaskCompletionSource<Task<T>>())];
        var nextTaskIndex = -1;
        foreach (var input in inputs)
        {
            input.ContinueWith(
                ended => buckets[Interlocked.Increment(ref nextTaskIndex)].SetResult(ended),
                CancellationToken.None,
                TaskContinuationOptions.ExecuteSynchronously,
                TaskScheduler.Default);
        }

        return [.. buckets.Select(bucket => bucket.Task)];
    }
}
