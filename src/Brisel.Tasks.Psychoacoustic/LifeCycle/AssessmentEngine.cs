using System.Text.Json.Nodes;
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
    /// <summary>How many sounds in a row may come with gaps.</summary>
    private const int MostGaps = 3;

    private int gaps;

    protected TTask Task { get; private set; } = null!;

    protected Measurement Measurement { get; private set; } = null!;

    protected QuarlClipPlayer Player { get; private set; } = null!;

    /// <summary>Where the values of a trial stand for somebody who tries the task out.</summary>
    protected Label Parameters { get; private set; } = null!;

    /// <summary>Counts the trials, from 0.</summary>
    protected int TrialNum { get; set; }

    /// <summary>Whether the participant learns after each trial what was right.</summary>
    protected bool ShowsFeedback => Measurement.ShowsFeedback;

    /// <summary>The most sounds that a trial has.</summary>
    protected virtual int SoundsInTrial => 1;

    /// <summary>Whether the program answers in place of a participant.</summary>
    protected virtual bool Automated => false;

    /// <summary>How many seconds were missing in the latest sound.</summary>
    protected virtual double Gap => Player.Gap;

    /// <summary>For how many seconds the screen stays after the results are written.</summary>
    protected virtual double PauseAtEnd => 0;

    /// <summary>What the task has to add to its results.</summary>
    protected virtual JsonObject? AdditionalResults => null;

    public override void FocusLost()
    {
        base.FocusLost();
        Player.Clear();
        Measurement?.End();
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        Player = Node.Add<QuarlClipPlayer>();
        Parameters = Node.Add("Parameters").Anchor(new(0, 1), new(0, 1), new(Theme.Edge, -464), new(964, -Theme.Edge))
            .Add(new Label { Size = Theme.SmallSize, Tint = Theme.Muted, Alignment = Align.UpperLeft, CatchesPointer = false });
    }

    /// <summary>Plays trials until the procedure is done.</summary>
    protected abstract IEnumerator<Wait?> PlayTrials();

    protected sealed override IEnumerator<Wait?> Play()
    {
        Task = (TTask)StageInfo.AssessmentInfo!.TaskConfiguration;
        Measurement = new(StageInfo.AssessmentInfo, ScriptContext, SoundsInTrial, Automated);
        Parameters.Node.Active = Measurement.ShowsParameters;
        // Whoever hears nothing for want of headphones would count as deaf. To look at the task is fine.
        if (!Engine.Sound.Present)
        {
            yield return Wait.For(AskToGoOn(
                ModalDialog.Mode.ConfirmCancel, "Nothing can be heard",
                "This device has no sound, so the results will be worth nothing. Do you want to see the task all the same?"));
        }
        yield return Wait.For(PlayTrials());
        Measurement.Finish(AdditionalResults);
        yield return Wait.Seconds(PauseAtEnd);
    }

    protected sealed override void HandOver()
    {
        // Done before the pause, so that the times in the battery's log are right.
    }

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
        ShowParameters();
    }

    protected void ShowParameters()
    {
        if (Parameters.Node.Active) Parameters.Text = Measurement.DescribeParameters();
    }

    /// <summary>Plays a sound of the trial to its end, as soon as it is built.</summary>
    /// <param name="begins">Called when the sound begins.</param>
    protected IEnumerator<Wait?> PlaySound(int index, Action begins)
    {
        yield return Wait.For(PrepareSound(index));
        begins();
        Player.Play();
        yield return Wait.Until(() => !Player.IsPlaying);
        WasHeardWhole();
    }

    /// <summary>
    /// Whether the latest sound came without a gap. One that didn't is no stimulus, and to hear it twice could give the answer away:
    /// the trial, played in one go, begins anew with other material.
    /// </summary>
    protected bool WasHeardWhole()
    {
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

    /// <summary>Waits until a sound of the trial is built and in the player. It begins with <see cref="QuarlClipPlayer.Play"/>.</summary>
    protected IEnumerator<Wait?> PrepareSound(int index) => Prepare(() => Measurement.GetSound(index));

    /// <summary>The same for a sound that is made of those of the trial.</summary>
    protected IEnumerator<Wait?> Prepare(Func<IQuarlStream> getSound)
    {
        while (!Measurement.SoundsReady) yield return Wait.NextFrame;
        // Who wants the tones louder turns the volume up, also in the middle of a task.
        while (Engine.Sound.DeviceVolume > 1 || SoundLevelDialog.ShouldShow)
        {
            yield return Wait.For(AskToGoOn(
                ModalDialog.Mode.Accept, SoundLevelDialog.Advice, "At any other volume, the sounds are too loud or too soft. Then the task goes on."));
        }
        var sound = getSound();
        sound.Reset();
        var preparation = Player.PrepareStreamAsync(sound);
        if (!preparation.IsCompletedSuccessfully) yield return preparation;
    }

    /// <summary>Lets a wait begin now, while the steps that call this go on.</summary>
    protected Routine RunBeside(Wait wait)
    {
        return Run(Steps());

        IEnumerator<Wait?> Steps()
        {
            yield return wait;
        }
    }

    /// <summary>Waits for an answer. To cancel is to leave the battery.</summary>
    private IEnumerator<Wait?> AskToGoOn(ModalDialog.Mode mode, string title, string text) => Ask(mode, title, text, answer =>
    {
        if (answer == ModalDialog.Response.Cancel) BatteryManager.AbortBattery();
    });
}
