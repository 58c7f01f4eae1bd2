using Brisel.Shell;
using Quarl.Audio;
using Quarl.Host;
using Quarl.Parameters.Exceptions;
using Quarl.Scripting;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>
/// The base of hearing tasks. Beside what all tasks share, it makes the sounds of the trials, plays them as they should be played
/// or ends the battery, and knows the assessment's log and results.
/// </summary>
/// <typeparam name="TTask">What the engine asks of the assessment's task.</typeparam>
public abstract class AssessmentEngine<TTask> : TaskPanel<LocalAssessmentStageInfo> where TTask : class
{
    /// <summary>How often a sound is played when it comes with gaps.</summary>
    private const int MostAttempts = 3;

    private Label parameters = null!;

    protected TTask Task { get; private set; } = null!;

    protected Measurement Measurement { get; private set; } = null!;

    protected PodAwareClipPlayer Player { get; private set; } = null!;

    /// <summary>The most sounds that a trial has.</summary>
    protected virtual int SoundsInTrial => 1;

    public override void FocusLost()
    {
        base.FocusLost();
        Player.Clear();
        Measurement?.End();
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        Player = Node.Add<PodAwareClipPlayer>();
        parameters = Node.AddParameterDisplay();
    }

    /// <summary>Plays trials until the procedure is done.</summary>
    protected abstract IEnumerator<Wait?> PlayTrials();

    protected sealed override IEnumerator<Wait?> Play()
    {
        var assessment = StageInfo.AssessmentInfo!;
        Task = (TTask)assessment.TaskConfiguration;
        Measurement = new(assessment, ScriptContext, SoundsInTrial);
        parameters.Node.Active = assessment.TestingFeatures.GetDisplayParameters();
        // Whoever hears nothing for want of headphones would count as deaf. To look at the task is fine.
        if (!Engine.Sound.Present)
        {
            yield return Wait.For(AskToGoOn(
                ModalDialog.Mode.ConfirmCancel, "Nothing can be heard",
                "This device has no sound, so the results will be worth nothing. Do you want to see the task all the same?"));
        }
        yield return Wait.For(PlayTrials());
    }

    protected sealed override void HandOver() => Measurement.Finish();

    protected sealed override void OnPaused() => Player.Clear();

    /// <summary>A sound that can't be played as it should ends the battery: what came after it would rest on nothing.</summary>
    protected sealed override void Fail(Exception failure)
    {
        var error = Measurement?.ErrorReport ?? "";
        if (failure is StreamCompositionException or ParameterizedCompositionException or ScriptRuntimeException && error == "") error = failure.Message;
        if (error == "")
        {
            base.Fail(failure);
            return;
        }
        BatteryManager.AbortBattery();
        Fault.Show("Stimulus Error", error, "The sounds of this task can't be played as they should.");
    }

    /// <summary>Begins to build the sounds of a trial, while the participant still waits for it.</summary>
    /// <param name="isTarget">For each sound, whether it is the target.</param>
    protected void BeginTrial(params IEnumerable<bool> isTarget)
    {
        Measurement.BuildSounds(isTarget);
        if (parameters.Node.Active) parameters.Text = Measurement.DescribeParameters();
    }

    /// <summary>
    /// Plays a sound of the trial to its end, as soon as it is built. One that was heard with a gap is no stimulus: it is played
    /// again, from its beginning.
    /// </summary>
    /// <param name="begins">Called each time when the sound begins.</param>
    protected IEnumerator<Wait?> PlaySound(int index, Action begins)
    {
        for (var attempt = 1; ; attempt++)
        {
            yield return Wait.For(PrepareSound(index));
            begins();
            Player.Play();
            yield return Wait.Until(() => !Player.IsPlaying);
            if (Player.Gap == 0) yield break;
            if (attempt == MostAttempts)
            {
                throw new StreamCompositionException("This device is too slow or too busy to play sounds without gaps. Close other programs and begin again.");
            }
        }
    }

    /// <summary>Waits until a sound of the trial is built and in the player. It begins with <see cref="QuarlClipPlayer.Play"/>.</summary>
    protected IEnumerator<Wait?> PrepareSound(int index)
    {
        while (!Measurement.SoundsReady) yield return Wait.NextFrame;
        // Who wants the tones louder turns the volume up, also in the middle of a task.
        while (Engine.Sound.DeviceVolume > 1 || SoundLevelDialog.ShouldShow)
        {
            yield return Wait.For(AskToGoOn(
                ModalDialog.Mode.Accept, SoundLevelDialog.Advice, "At any other volume, the sounds are too loud or too soft. Then the task goes on."));
        }
        var sound = Measurement.GetSound(index);
        sound.Reset();
        var preparation = Player.PrepareStreamAsync(sound);
        if (!preparation.IsCompletedSuccessfully) yield return preparation;
    }

    /// <summary>Waits for an answer. To cancel is to leave the battery.</summary>
    private IEnumerator<Wait?> AskToGoOn(ModalDialog.Mode mode, string title, string text) => Ask(mode, title, text, answer =>
    {
        if (answer == ModalDialog.Response.Cancel) BatteryManager.AbortBattery();
    });
}
