using Quarl.Host;

namespace Quarl.Core;

/// <summary>What a <see cref="LerpChannel{T}"/> does with its target as its time goes by.</summary>
public interface ILerpAction<in T>
{
    void Initialize(T target);

    /// <param name="t">The elapsed fraction: 0 at first, and 1 or more at last.</param>
    void CallAction(float t);
}

/// <summary>What a <see cref="LerpChannel{T}"/> does with its target in each frame.</summary>
public interface IContinuousAction<in T>
{
    /// <param name="target">What the action works on.</param>
    /// <param name="time">The frame's time in seconds since the app started.</param>
    void Initialize(T target, double time);

    void CallAction(double time);
}

/// <summary>
/// Runs one timed action at a time on its target. A new run takes the place of the last, which is told so. Without any
/// action it is a timer.
/// </summary>
public abstract class LerpChannel<T> : Component
{
    private float duration;
    private ILerpAction<T>? lerpAction;
    private IContinuousAction<T>? continuousAction;
    private Action<T>? finishedCallback;

    /// <summary>Kept until the run has ended, so whoever began it hears of every end.</summary>
    private Action<T>? interruptedCallback;

    /// <summary>False once the run has been asked to end.</summary>
    private bool running;
    private int recurrentInterruptIdentifier;
    private Routine? lerpCoroutine;

    protected abstract T Target { get; }

    /// <summary>Seconds since the run began.</summary>
    public float ElapsedTime { get; private set; }

    /// <summary>Begins a run. Just one of the callbacks will be called, unless the channel itself ends before.</summary>
    public void Activate(
        float duration,
        ILerpAction<T>? lerpAction = null,
        IContinuousAction<T>? continuousAction = null,
        Action<T>? finishedCallback = null,
        Action<T>? interruptedCallback = null)
    {
        if (this.interruptedCallback is { } interrupted)
        {
            if (recurrentInterruptIdentifier > 2) Log.Error("Identified potentially recursive interrupt callbacks");
            this.interruptedCallback = interruptedCallback;
            Interrupt(interrupted);
        }
        // A step that is still under way goes on with the new settings, even if its run had been asked to end.
        var underWay = lerpCoroutine is { Ended: false };
        if (!underWay) lerpCoroutine = Run(Steps());
        ElapsedTime = 0;
        this.duration = duration;
        this.lerpAction = lerpAction;
        this.continuousAction = continuousAction;
        this.finishedCallback = finishedCallback;
        this.interruptedCallback = interruptedCallback;
        running = true;
        lerpAction?.Initialize(Target);
        continuousAction?.Initialize(Target, Time.Now);
        if (underWay) return;
        lerpAction?.CallAction(0);
        continuousAction?.CallAction(Time.Now);
    }

    /// <summary>Ends the run in the next frame.</summary>
    public void Kill() => running = false;

    /// <summary>Ends the run now.</summary>
    public void HardKill()
    {
        if (lerpCoroutine is not { Ended: false }) return;
        lerpCoroutine.Stop();
        running = false;
        Step();
    }

    private IEnumerator<Wait?> Steps()
    {
        do yield return null;
        while (Step());
    }

    /// <summary>Does one frame's part of the run, and tells whether there are more.</summary>
    private bool Step()
    {
        ElapsedTime += (float)Time.Delta;
        lerpAction?.CallAction(ElapsedTime / duration);
        continuousAction?.CallAction(Time.Now);
        var finished = !(ElapsedTime < duration);
        if (running && !finished) return true;
        End(finished);
        return false;
    }

    /// <summary>Forgets the run before it tells of its end, so that the callback may begin the next.</summary>
    private void End(bool finished)
    {
        var (finish, interruption) = (finishedCallback, interruptedCallback);
        Forget();
        if (finished) finish?.Invoke(Target);
        else if (interruption is not null) Interrupt(interruption);
    }

    private void Forget()
    {
        running = false;
        lerpCoroutine = null;
        (lerpAction, continuousAction, finishedCallback, interruptedCallback) = (null, null, null, null);
    }

    private void Interrupt(Action<T> callback)
    {
        recurrentInterruptIdentifier++;
        try
        {
            callback(Target);
        }
        finally
        {
            recurrentInterruptIdentifier--;
        }
    }
}
