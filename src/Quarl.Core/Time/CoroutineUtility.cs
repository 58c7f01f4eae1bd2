using Quarl.Core;
using Quarl.Host;

namespace Quarl.Utility;

/// <summary>Timed steps for code that has no component of its own to run them on.</summary>
public static class CoroutineUtility
{
    private static readonly PerHost<Component> Runner = new(CreateMono);

    /// <summary>
    /// Runs the steps that belong to nobody. It lives in the active scene and ends with it, steps and all; the next use
    /// makes a new one.
    /// </summary>
    public static Component Mono => Runner.Value.Exists ? Runner.Value : Runner.Value = CreateMono();

    /// <summary>Calls back in the first later frame that is at least this many seconds away.</summary>
    public static void RunFunctionAfterTime(float timeInSeconds, Action callback) => Mono.Run(TimedCoroutine(timeInSeconds, callback));

    /// <summary>Steps that call back after so many seconds. The caller starts them, and may stop them.</summary>
    public static IEnumerator<Wait?> TimedCoroutine(float timeInSeconds, Action callback)
    {
        yield return Wait.Seconds(timeInSeconds);
        callback();
    }

    /// <summary>Tells the remaining seconds in each frame. The last may be below 0.</summary>
    public static IEnumerator<Wait?> TimedCoroutineBackwardsTime(
        float timeInSeconds, Action<float> callbackOnTick, Action completedCallback)
    {
        double remaining = timeInSeconds;
        do
        {
            yield return null;
            remaining -= Time.Delta;
            callbackOnTick((float)remaining);
        }
        while (remaining > 0);
        completedCallback();
    }

    /// <summary>Tells the elapsed seconds in each frame. The last may be above the whole time.</summary>
    public static IEnumerator<Wait?> TimedCoroutineForwardTime(
        float timeInSeconds, Action<float> callbackOnTick, Action completedCallback)
    {
        var elapsed = 0.0;
        do
        {
            yield return null;
            elapsed += Time.Delta;
            callbackOnTick((float)elapsed);
        }
        while (elapsed < timeInSeconds);
        completedCallback();
    }

    /// <summary>Runs steps all at once, or one after another, and calls back when all have ended.</summary>
    public static IEnumerator<Wait?> RunRoutines(IEnumerable<IEnumerator<Wait?>> routines, bool startRoutines, Action? callback = null)
    {
        if (startRoutines)
        {
            var running = routines.Select(Mono.Run).ToArray();
            yield return Wait.Until(() => running.All(routine => routine.Ended));
        }
        else
        {
            yield return null;
            foreach (var steps in routines) yield return Wait.For(steps);
        }
        callback?.Invoke();
    }

    private static DestroyOnDestroy CreateMono()
    {
        var scenes = Engine.Current.Scenes;
        var node = (scenes.Active ?? scenes.Lasting).Root.Add("Timed steps");
        node.Add<LeaveInPlace>();
        return node.Add<DestroyOnDestroy>();
    }
}
