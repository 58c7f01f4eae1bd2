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

    /// <summary>What the latest sound was to be heard with, and at which volume.</summary>
    private (string? Device, float Volume) output;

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

    /// <summary>Whoever hears nothing for want of headphones would count as deaf. To look at the task is fine.</summary>
    protected IEnumerator<Wait?> CheckHeadphones()
    {
        NeedsSound = true;
        if (Engine.Sound.Present) yield break;
        yield return Wait.For(AskToGoOn(
            ModalDialog.Mode.ConfirmCancel, "Nothing can be heard",
            "This device has no sound, so the results will be worth nothing. Do you want to see the task all the same?"));
    }

    /// <summary>Waits until a sound is built and in the player. It begins with <see cref="QuarlClipPlayer.Play"/>.</summary>
    protected IEnumerator<Wait?> Prepare(Func<IQuarlStream> getSound) => PrepareBy(() =>
    {
        var sound = getSound();
        sound.Reset();
        return Player.PrepareStreamAsync(sound);
    });

    /// <summary>The same for whatever the player can make ready.</summary>
    protected IEnumerator<Wait?> PrepareBy(Func<Task> prepare)
    {
        while (!SoundsReady) yield return Wait.NextFrame;
        // Who wants the tones louder turns the volume up, also in the middle of a task.
        while (Engine.Sound.DeviceVolume > 1 || SoundLevelDialog.ShouldShow)
        {
            yield return Wait.For(AskToGoOn(
                ModalDialog.Mode.Accept, SoundLevelDialog.Advice, "At any other volume, the sounds are too loud or too soft. Then the task goes on."));
        }
        output = (Engine.Sound.DeviceName, Engine.Sound.DeviceVolume);
        var preparation = prepare();
        if (!preparation.IsCompletedSuccessfully) yield return preparation;
    }

    /// <summary>
    /// Whether the latest sound came without a gap, from the same headphones and at the same volume to its end. One that didn't is no
    /// stimulus, and to hear it twice could give the answer away: the trial, played in one go, begins anew with other material.
    /// </summary>
    protected bool WasHeardWhole()
    {
        if (output != (Engine.Sound.DeviceName, Engine.Sound.DeviceVolume))
        {
            StartOver();
            return false;
        }
        if (Gap == 0)
        {
            gaps = 0;
            return true;
        }
        if (++gaps == MostGaps)
        {
            throw new StreamCompositionException("This device is too slow or too busy to play sounds without gaps. Close other programs and begin again.");
        }
        StartOver();
        return false;
    }

    /// <summary>Waits for an answer. To cancel is to leave the battery.</summary>
    private IEnumerator<Wait?> AskToGoOn(ModalDialog.Mode mode, string title, string text) => Ask(mode, title, text, answer =>
    {
        if (answer == ModalDialog.Response.Cancel) BatteryManager.AbortBattery();
    });
}
