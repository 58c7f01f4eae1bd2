using System.Runtime.ExceptionServices;

namespace Quarl.Host;

/// <summary>Steps that run one after another, with waits in between. Another routine can wait for it by yielding it.</summary>
public sealed class Routine : Wait
{
    private readonly Stack<IEnumerator<Wait?>> running = new();
    private readonly Component? owner;
    private Wait waitingFor = NextFrame;
    private bool failureSeen;

    /// <summary>Whether the innermost steps are just taking one.</summary>
    private bool isStepping;

    /// <summary>Steps that run apart from the frames: the caller takes them one by one with <see cref="Advance"/>.</summary>
    public Routine(IEnumerator<Wait?> steps) => running.Push(steps);

    internal Routine(IEnumerator<Wait?> steps, Component owner) : this(steps) => this.owner = owner;

    public bool Ended { get; private set; }

    /// <summary>True when the routine was stopped before its own end.</summary>
    public bool Stopped { get; private set; }

    /// <summary>What <see cref="Wait.Return"/> left.</summary>
    public object? Result { get; private set; }

    /// <summary>What ended the routine before its time.</summary>
    public Exception? Failure { get; private set; }

    internal RoutinePhase WaitsIn => waitingFor.Phase;

    internal bool WaitsFor(Wait other) => !Ended && waitingFor == other;

    /// <summary>The frame in which the current wait began.</summary>
    internal long WaitsSince { get; private set; }

    /// <summary>
    /// Takes the next step if its wait is over. False when there are no more steps. A failure is kept for whoever waits
    /// for this routine.
    /// </summary>
    public bool Advance()
    {
        if (Ended) return false;
        try
        {
            if (waitingFor.IsOver()) Step();
        }
        catch (Exception exception)
        {
            Failure = exception;
            End();
        }
        return !Ended;
    }

    public void Stop()
    {
        if (Ended) return;
        Stopped = true;
        End();
    }

    internal override bool IsOver()
    {
        if (!Ended) return false;
        if (Failure is not null)
        {
            failureSeen = true;
            ExceptionDispatchInfo.Throw(Failure);
        }
        return true;
    }

    /// <summary>Logs a failure that nobody waited for.</summary>
    internal void ReportFailure()
    {
        if (Failure is not null && !failureSeen) Log.Error($"A routine of {owner?.ToString() ?? "nobody"} failed and has ended.", Failure);
    }

    private void Step()
    {
        while (running.TryPeek(out var steps))
        {
            var goesOn = MoveNext(steps);
            if (Ended) return;
            if (!goesOn)
            {
                running.Pop().Dispose();
                continue;
            }
            waitingFor = steps.Current ?? NextFrame;
            WaitsSince = Time.Frame;
            if (waitingFor is ReturnValue returned)
            {
                Result = returned.Value;
                break;
            }
            if (waitingFor is not Nested nested) return;
            running.Push(nested.Steps);
        }
        End();
    }

    private bool MoveNext(IEnumerator<Wait?> steps)
    {
        isStepping = true;
        try
        {
            return steps.MoveNext();
        }
        finally
        {
            isStepping = false;
            if (Ended) CleanUp();
        }
    }

    private void End()
    {
        if (Ended) return;
        Ended = true;
        // Steps that end the routine themselves still need what they clean up after themselves.
        if (!isStepping) CleanUp();
        owner?.Forget(this);
    }

    private void CleanUp()
    {
        while (running.TryPop(out var steps)) CleanUp(steps);
    }

    /// <summary>Runs what steps that didn't come to their end have in their finally blocks. Whoever stops them goes on in any case.</summary>
    private void CleanUp(IEnumerator<Wait?> steps)
    {
        try
        {
            steps.Dispose();
        }
        catch (Exception exception)
        {
            Log.Error($"A routine of {owner?.ToString() ?? "nobody"} failed to clean up after itself.", exception);
        }
    }
}
