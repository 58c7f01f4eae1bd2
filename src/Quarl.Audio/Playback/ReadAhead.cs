namespace Quarl.Audio;

/// <summary>
/// Fills a buffer on a worker thread. It can be asked from the sound thread: asking allocates nothing, and waiting takes
/// time only when the worker has fallen behind what is being heard.
/// </summary>
internal sealed class ReadAhead(IQuarlStream stream) : IThreadPoolWorkItem
{
    private readonly ManualResetEventSlim done = new(true);

    /// <summary>What reads on a worker should see the same clock, luck and folders as its maker.</summary>
    private readonly ExecutionContext? context = ExecutionContext.Capture();

    private SampleBuffer? target;
    private Exception? failure;

    public void Begin(SampleBuffer buffer)
    {
        target = buffer;
        done.Reset();
        ThreadPool.UnsafeQueueUserWorkItem(this, preferLocal: false);
    }

    public void Wait() => done.Wait();

    /// <summary>What went wrong with the stream, told once. The stream is not read any further.</summary>
    public Exception? TakeFailure() => Interlocked.Exchange(ref failure, null);

    void IThreadPoolWorkItem.Execute()
    {
        try
        {
            if (context is null) target!.Fill(stream);
            else ExecutionContext.Run(context, static reader => ((ReadAhead)reader!).Fill(), this);
        }
        catch (Exception failure)
        {
            target!.Clear();
            this.failure = failure;
        }

        done.Set();
    }

    private void Fill() => target!.Fill(stream);
}
