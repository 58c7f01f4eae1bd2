using Brisel.Shell;
using Quarl.Audio;
using Quarl.Host;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>The base of tasks with something to hear. It plays sounds as they should be played, or not at all.</summary>
public abstract class ListeningPanel<TStage> : TaskPanel<TStage> where TStage : BatteryStageInfo
{
    /// <summary>How many sounds in a row may come with gaps.</summary>
    private const int MostGaps = 3;

    private int gaps;

    /// <summary>How loud the device was when the latest sound was prepared, and whether it has changed since.</summary>
    private float volume;
    private bool volumeChanged;

    protected QuarlClipPlayer Player { get; private set; } = null!;

    /// <summary>How many seconds were missing in the latest sound.</summary>
    protected virtual double Gap => Player.Gap;

    /// <summary>Whether the sounds of the trial are built, or have failed to.</summary>
    protected virtual bool SoundsReady => true;

    public override void FocusLost()
    {
        base.FocusLost();
        Player.Clear();
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        Player = Node.Add<QuarlClipPlayer>();
    }

    protected sealed override void OnPaused() => Player.Clear();

    /// <summary>Waits until sounds can be heard at their levels.</summary>
    protected IEnumerator<Wait?> AwaitLevels()
    {
        NeedsRightVolume = true;
        Run(WatchVolume());
        return AwaitSound();
    }

    /// <summary>Waits until a sound is built and in the player. It begins with <see cref="QuarlClipPlayer.Play"/>.</summary>
    protected IEnumerator<Wait?> Prepare(Func<IQuarlStream> getSound) => PrepareBy(() =>
    {
        var sound = getSound();
        sound.Reset();
        return Player.PrepareStreamAsync(sound);
    });

    /// <summary>Waits until the player is ready for what doesn't come as a stream. It begins with <see cref="QuarlClipPlayer.Play"/>.</summary>
    protected IEnumerator<Wait?> PrepareBy(Func<Task> prepare)
    {
        while (!SoundsReady) yield return Wait.NextFrame;
        (volume, volumeChanged) = (Engine.Sound.DeviceVolume, false);
        var preparation = prepare();
        if (!preparation.IsCompletedSuccessfully) yield return preparation;
    }

    /// <summary>
    /// Whether the latest sound came without a gap, and at the same volume to its end. One that didn't is no stimulus, and to hear it twice
    /// could give the answer away: the trial, played in one go, begins anew with other material.
    /// </summary>
    protected bool WasHeardWhole()
    {
        if (IsSilent) return true;
        if (Gap == 0) gaps = 0;
        if (Gap == 0 && !volumeChanged) return true;
        if (Gap == 0 || ++gaps % MostGaps != 0)
        {
            StartOver();
        }
        else
        {
            StartOver(
                "There were gaps in the sounds",
                "This device is too slow or too busy. Please close other programs. Then press Ok, and the task goes on.");
        }
        return false;
    }

    private IEnumerator<Wait?> WatchVolume()
    {
        for (; ; volumeChanged |= Engine.Sound.DeviceVolume != volume) yield return Wait.NextFrame;
    }
}
