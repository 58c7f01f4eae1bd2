using Quarl.Host;

namespace Quarl.Scripting;

/// <summary>
/// What one run of a script may use up. Timers say when to look closer, so that asking costs a pass of a loop next to nothing.
/// </summary>
internal sealed class RunLimits : IDisposable
{
    private static readonly TimeSpan Interval = TimeSpan.FromMilliseconds(50);

    private readonly GlobalRuntimeContext budget;
    private readonly CancellationTokenSource end;
    private readonly long memory = GC.GetTotalMemory(forceFullCollection: false);
    private readonly long allocated = GC.GetAllocatedBytesForCurrentThread();
    private readonly long written = DurableFile.BytesWritten;
    private CancellationTokenSource look;

    public RunLimits(GlobalRuntimeContext budget, TimeSpan time)
    {
        this.budget = budget;
        end = new(time);
        look = NextLook();
    }

    public static ScriptRuntimeException TooMuchMemory() => new("The script takes too much memory. Does it fill a list or a text in an endless loop?");

    /// <summary>Called on the thread of the script.</summary>
    public void Check()
    {
        if (look.IsCancellationRequested) LookCloser();
    }

    public void Dispose()
    {
        look.Dispose();
        end.Dispose();
    }

    private void LookCloser()
    {
        if (DurableFile.BytesWritten - written > budget.WritingBudget)
        {
            throw new ScriptRuntimeException("The script writes too much to the disk. Does it save in an endless loop?");
        }
        if (GC.GetAllocatedBytesForCurrentThread() - allocated > budget.MemoryBudget
            && GetGrowth(exactly: false) > budget.MemoryBudget && GetGrowth(exactly: true) > budget.MemoryBudget)
        {
            throw TooMuchMemory();
        }
        if (end.IsCancellationRequested) throw new ScriptRuntimeException("The script ran out of time. Does it contain an endless loop?");

        look.Dispose();
        look = NextLook();
    }

    /// <param name="exactly">Without what nobody uses any more, which takes a while to find out.</param>
    private long GetGrowth(bool exactly) => GC.GetTotalMemory(exactly) - memory;

    private CancellationTokenSource NextLook()
    {
        var next = CancellationTokenSource.CreateLinkedTokenSource(end.Token);
        next.CancelAfter(Interval);
        return next;
    }
}
