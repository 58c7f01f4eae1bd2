using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Scripting;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>
/// The base of hearing tasks. <see cref="Play"/> tells a task from its first trial to its last, in the order in which it happens;
/// everything before and after is the same for all of them.
/// </summary>
/// <typeparam name="TTask">What the engine asks of the assessment's task.</typeparam>
public abstract class AssessmentEngine<TTask> : AssessmentPanel where TTask : class
{
    /// <summary>How often a sound is played when it comes with gaps.</summary>
    private const int MostAttempts = 3;

    private Label parameters = null!;

    protected TTask Task { get; private set; } = null!;

    protected Measurement Measurement { get; private set; } = null!;

    protected PodAwareClipPlayer Player { get; private set; } = null!;

    /// <summary>Where the task shows what it has to show.</summary>
    protected Node Room { get; private set; } = null!;

    protected Button QuitButton { get; private set; } = null!;

    /// <summary>The task's name in the message for an assessment of another kind.</summary>
    protected abstract string TaskName { get; }

    /// <summary>The most sounds that a trial has.</summary>
    protected virtual int SoundsInTrial => 1;

    public override void FocusAcquired()
    {
    }

    public override void FocusLost()
    {
        StopRoutines();
        Player.Clear();
        Measurement?.End();
    }

    public sealed override void BeginTask(AssessmentInfo assessmentInfo, GlobalRuntimeContext scriptContext)
    {
        var assessment = assessmentInfo.Clone();
        assessment.InitializeParameters(scriptContext);
        Node.GetAll<ProgressBarUI>(inactive: true).Single().ApplyConfiguration(scriptContext);
        if (assessment.TaskConfiguration is not TTask task)
        {
            ModalDialog.ShowSimpleModal(
                ModalDialog.Mode.Accept, "Unknown Failure", $"{TaskName} received inappropriate Stimulus type.  Report to developer.",
                _ => BatteryManager.AdvanceBatteryStage());
            return;
        }

        Task = task;
        Measurement = new(assessment, scriptContext, SoundsInTrial);
        parameters.Node.Active = assessment.TestingFeatures.GetDisplayParameters();
        Run(PlayAndGoOn());
    }

    protected override void OnCreated()
    {
        Player = Node.Add<PodAwareClipPlayer>();
        Room = Node.AddStageFrame(out var quitButton).Add("Room").Flexible();
        QuitButton = quitButton;
        parameters = Node.Add("Parameters").Anchor(new(0, 1), new(0, 1), new(Theme.Edge, -464), new(964, -Theme.Edge))
            .Add(new Label { Size = Theme.SmallSize, Tint = Theme.Muted, Alignment = Align.UpperLeft, CatchesPointer = false });
    }

    /// <summary>Plays trials until the procedure is done.</summary>
    protected abstract IEnumerator<Wait?> Play();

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
            yield return Wait.For(Ask(
                ModalDialog.Mode.Accept, SoundLevelDialog.Advice, "At any other volume, the sounds are too loud or too soft. Then the task goes on."));
        }
        var sound = Measurement.GetSound(index);
        sound.Reset();
        var preparation = Player.PrepareStreamAsync(sound);
        if (!preparation.IsCompletedSuccessfully) yield return preparation;
    }

    private IEnumerator<Wait?> PlayAndGoOn()
    {
        var task = Run(PlayAndFinish());
        yield return Wait.Until(() => task.Ended);
        if (task.Failure is null) BatteryManager.AdvanceBatteryStage();
        else if (Measurement.DescribeStimulusError(task.Failure) is { } error) GiveUp(error);
        else BatteryManager.SkipFailedStage();
    }

    private IEnumerator<Wait?> PlayAndFinish()
    {
        // Whoever hears nothing for want of headphones would count as deaf. To look at the task is fine.
        if (!Engine.Sound.Present)
        {
            yield return Wait.For(Ask(
                ModalDialog.Mode.ConfirmCancel, "Nothing can be heard",
                "This device has no sound, so the results will be worth nothing. Do you want to see the task all the same?"));
        }
        yield return Wait.For(Play());
        Measurement.Finish();
    }

    /// <summary>Waits for an answer. To cancel is to leave the battery.</summary>
    private static IEnumerator<Wait?> Ask(ModalDialog.Mode mode, string title, string text)
    {
        var answered = false;
        ModalDialog.ShowSimpleModal(mode, title, text, answer =>
        {
            if (answer == ModalDialog.Response.Cancel) BatteryManager.AbortBattery();
            answered = true;
        });
        yield return Wait.Until(() => answered);
    }

    /// <summary>A sound that can't be played as it should ends the battery: what came after it would rest on nothing.</summary>
    private static void GiveUp(string error)
    {
        BatteryManager.AbortBattery();
        ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, "Stimulus Error", error);
    }
}
