using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Data;
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Parameters.Exceptions;
using Quarl.Scripting;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>
/// The base of hearing tasks. Beside what all tasks share, it makes the sounds of the trials, plays them as they should be played
/// or ends the battery, and knows the log and the results. It plays assessments, and the stages of the sound box.
/// </summary>
/// <typeparam name="TTask">What the panel asks of the assessment's task.</typeparam>
public abstract class AssessmentPanel<TTask> : ListeningPanel<BatteryStageInfo> where TTask : class
{
    private bool isComplete;

    protected TTask Task { get; private set; } = null!;

    /// <summary>What is played; none for a stage of the sound box.</summary>
    protected AssessmentInfo? Assessment => (StageInfo as LocalAssessmentStageInfo)?.AssessmentInfo;

    protected Measurement Measurement { get; private set; } = null!;

    /// <summary>Where the values of a trial stand for somebody who tries the task out.</summary>
    protected Label Parameters { get; private set; } = null!;

    /// <summary>Counts the trials, from 0.</summary>
    protected int TrialNum { get; set; }

    /// <summary>Whether the participant learns after each trial what was right.</summary>
    protected bool ShowsFeedback => Measurement.ShowsFeedback;

    /// <summary>The most sounds that a trial has.</summary>
    protected virtual int SoundsInTrial => 1;

    /// <summary>Whether the program answers in place of a participant. With the sound box, each task knows how to.</summary>
    protected virtual bool Automated => StageInfo is PodStageInfo && StandardSettings.Automation.IsOn;

    /// <summary>For how many seconds the screen stays after the results are written.</summary>
    protected virtual double PauseAtEnd => 0;

    protected sealed override bool SoundsReady => Measurement.SoundsReady;

    /// <summary>Whether the procedure was done at the end of the latest pause.</summary>
    protected bool IsDone { get; private set; }

    /// <summary>Whether there are results by now. A procedure that was broken off has found nothing.</summary>
    protected virtual bool HasResults => isComplete;

    /// <summary>What the task has to add to its results.</summary>
    protected virtual JsonObject? AdditionalResults => null;

    protected override QuitWords QuitWords => QuitWords.OfBattery;

    public override void FocusLost()
    {
        base.FocusLost();
        Measurement?.End();
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        Parameters = Node.AddParameterDisplay();
    }

    /// <summary>Plays trials until the procedure is done.</summary>
    protected abstract IEnumerator<Wait?> PlayTrials();

    /// <summary>Called at the end, with what each controlled parameter arrived at.</summary>
    protected virtual void TakeThresholds(JsonArray thresholds)
    {
    }

    protected sealed override IEnumerator<Wait?> Play()
    {
        Task = (TTask)(Assessment?.TaskConfiguration ?? (object)StageInfo);
        yield return Wait.For(AwaitLevels());
        Measurement = Assessment is { } assessment
            ? new AssessmentMeasurement(assessment, ScriptContext, SoundsInTrial, Automated)
            : new PodMeasurement((PodStageInfo)StageInfo, ScriptContext, SoundsInTrial, Automated);
        if (IsSilent) Measurement.GoUnheard();
        Parameters.Node.Active = Measurement.ShowsParameters;
        yield return Wait.For(PlayTrials());
        Complete();
        yield return Wait.Seconds(PauseAtEnd);
    }

    /// <summary>Everything is done. A task calls this itself before it shows how it went.</summary>
    protected void Complete()
    {
        isComplete = true;
        Finish();
    }

    protected override void WriteResults()
    {
        if (HasResults) TakeThresholds(Measurement.Finish(AdditionalResults, isBrokenOff: !isComplete));
    }

    protected sealed override void HandOver()
    {
        // Done before the pause, so that the times in the battery's log are right.
    }

    /// <summary>
    /// A sound that can't be played as it should ends the battery: what came after it would rest on nothing. What is known before any
    /// sound, as steps that a variable makes impossible, leaves out this test alone. So does a first trial that can't be played where variables
    /// supply settings: nobody could try out all that they bring.
    /// </summary>
    protected sealed override void Fail(Exception failure)
    {
        var error = Measurement?.ErrorReport ?? "";
        var isOfSounds = failure is StreamCompositionException or ParameterizedCompositionException or ScriptRuntimeException;
        if (Measurement is not null && isOfSounds && error == "") error = failure.Message;
        if (error == "")
        {
            base.Fail(failure);
            return;
        }
        var advice = SoundAdvice.AddTo(error);
        if (!Measurement!.HasTrials && StageInfo.GetKeyInfos().Any())
        {
            BatteryManager.SkipFailedStage(error, advice);
            return;
        }
        BatteryManager.AbortFailedBattery(error);
        Fault.Show("Stimulus Error", advice, "The sounds of this task can't be played as they should.");
    }

    /// <summary>
    /// Asks the procedure whether it is done, at the end of the pause before a trial, and only there. So the answer during which the time
    /// runs out still counts, and so does a script that counts how often it is asked.
    /// </summary>
    protected bool AskWhetherDone(IAlgorithm procedure) => IsDone = procedure.IsDone();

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

    /// <summary>Waits until a sound of the trial is built and in the player. It begins with <see cref="QuarlClipPlayer.Play"/>.</summary>
    protected IEnumerator<Wait?> PrepareSound(int index) => PrepareBy(() => Measurement.PrepareSound(Player, index));

    /// <summary>Lets a wait begin now, while the steps that call this go on.</summary>
    protected Routine RunBeside(Wait wait)
    {
        return Run(Steps());

        IEnumerator<Wait?> Steps()
        {
            yield return wait;
        }
    }
}
