using Quarl.Host;

namespace Brisel.Shell;

/// <summary>
/// Lets what a task plays in one go begin anew after an interruption: see <see cref="TaskPanel{TStage}.InOneGo(Func{IEnumerator{Wait}})"/>.
/// </summary>
internal sealed class OneGo(Component task, Func<bool> isPaused)
{
    /// <summary>Whoever stands still more often in the same steps is a slow device, and would never get on.</summary>
    private const int MostStandstills = 2;

    /// <summary>In seconds. So long no device is slow: it has slept, and whoever wakes it has forgotten what was shown.</summary>
    private const double ShortestSleep = 30;

    private Routine? playing;
    private bool wasAway;
    private int standstills;

    public bool IsPlaying => playing is { Ended: false };

    public IEnumerator<Wait?> Play(Func<bool, IEnumerator<Wait?>> getSteps)
    {
        standstills = 0;
        BatteryManager.Visit?.NoteBeginning();
        try
        {
            do
            {
                // A question may have come up in the very frame in which the steps are due.
                if (playing is not null || isPaused()) yield return Wait.Until(() => !isPaused());
                Engine.Current.Input.AskAnew();
                var steps = getSteps(wasAway);
                wasAway = false;
                playing = task.Run(steps);
                yield return playing;
            }
            while (playing.Stopped);
        }
        finally
        {
            // Whoever stops the task's steps in the middle stops these as well.
            playing?.Stop();
            playing = null;
        }
    }

    /// <summary>
    /// Ends the steps that are played in one go, and begins them anew. Who calls this from within them ends there, by a
    /// <c>yield break</c>. Where none are played, the next hear of it.
    /// </summary>
    public void StartOver()
    {
        wasAway = true;
        playing?.Stop();
        BatteryManager.Visit?.NoteInterruption();
    }

    /// <summary>Notes that the app stood still for a while.</summary>
    /// <param name="seconds">How long.</param>
    /// <returns>Whether the steps go on, since this device does so again and again.</returns>
    public bool GoesOnAfter(double seconds) => seconds < ShortestSleep && ++standstills > MostStandstills;
}
