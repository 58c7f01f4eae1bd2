using Quarl.Audio;
using Quarl.Host;
using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>
/// The base of tasks. <see cref="Play"/> tells a task from its first page to its last record, in the order in which it happens;
/// then the battery gets the output fields of the stage's settings, and goes on.
/// </summary>
public abstract class TaskPanel<TStage> : StagePage<TStage> where TStage : BatteryStageInfo
{
    /// <summary>In seconds. Whoever misses less of a word understands it all the same.</summary>
    private const double ShortestSpeechSound = 0.05;

    private Group room = null!;
    private Headphones headphones = null!;
    private OneGo oneGo = null!;
    private bool read;
    private bool wasHidden;
    private bool begun;

    /// <summary>Where the task shows what it has to show. While a page is read, it is hidden.</summary>
    protected Node Room => room.Node;

    /// <summary>Whether somebody is asked something, or can't see the task, so that its time stands still.</summary>
    protected bool Paused { get; private set; }

    /// <summary>Whether the task asks something behind which its time runs on.</summary>
    protected bool RunsOn { get; set; }

    /// <summary>Whether there is something to hear, so that the task waits while the headphones are gone.</summary>
    protected bool NeedsSound { get; set; }

    /// <summary>Whether somebody only looks at the task, without any sound. It measures nothing then.</summary>
    protected bool IsSilent => headphones.AreForgone;

    /// <summary>Whether the levels of that matter, so that the task waits for the right volume as well.</summary>
    protected bool NeedsRightVolume { set => headphones.NeedRightVolume = value; }

    protected virtual AbsenceWords AbsenceWords => new();

    protected abstract IEnumerator<Wait?> Play();

    /// <summary>
    /// A battery may run the same stage again. Results that the task counts in its settings then begin anew. A game that no battery
    /// can hold counts none.
    /// </summary>
    public sealed override void BeginTask(TStage stageInfo, GlobalRuntimeContext scriptContext) =>
        base.BeginTask((TStage)(BatteryInfo.CreateStageClone(stageInfo) ?? stageInfo), scriptContext);

    public override void FocusLost()
    {
        StopRoutines();
        SetPaused(false);
        Engine.Display.EveryRefresh = false;
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        oneGo = new(this, () => Paused);
        room = AddRoom().Add<Group>();
        Room.Active = false;
        Room.Add<QuickPresses>();
    }

    /// <summary>Makes the room: below the bar at the top, unless the task needs another place.</summary>
    protected virtual Node AddRoom() => Page.Parent!.Add("Room").Flexible();

    protected sealed override void Begin()
    {
        Page.Active = false;
        headphones = new();
        Run(PlayAndGoOn());
    }

    protected sealed override void OnFrame()
    {
        if (!begun) return;
        if (Room.Active && !ModalDialog.IsShown)
        {
            if (Engine.Hidden) AskToGoOn(AbsenceWords.Hidden);
            else if (NeedsSound && headphones.AreMissing()) headphones.AskFor(QuitButton.Node.Active ? () => QuitWords.Ask(Quit) : null);
        }
        SetPaused(Engine.Hidden || ModalDialog.IsShown && !RunsOn);
        // A question that the task asks itself is no interruption, but it may wait for somebody who has gone.
        if (IsAsking && Engine.Hidden && !wasHidden) BatteryManager.Visit?.NoteWait();
        wasHidden = Engine.Hidden;
    }

    protected sealed override void OnStoodStill()
    {
        if (!begun || !Room.Active || ModalDialog.IsShown)
        {
            BatteryManager.Visit?.NoteWait();
            return;
        }
        if (oneGo.GoesOnAfter(Engine.LastStandstill))
        {
            BatteryManager.Visit?.NoteInterruption();
            return;
        }
        AskToGoOn(AbsenceWords.StoodStill);
        SetPaused(true);
    }

    /// <summary>Shows a page of text. The wait is over when the participant has pressed its button.</summary>
    /// <param name="addPicture">Shows something below the text.</param>
    /// <param name="seconds">How long the button can't be pressed yet, so that nobody misses what the page shows first.</param>
    protected Wait Explain(string header, string text, string button, Action<Node>? addPicture = null, double seconds = 0)
    {
        Content.DestroyChildren();
        Content.GetAbove<ScrollView>()!.Begin();
        AddTexts(header, text);
        addPicture?.Invoke(Content);
        ContinueButton.SetText(button);
        ContinueButton.Interactable = seconds <= 0;
        Turn(toPage: true);
        return Wait.For(Read());

        IEnumerator<Wait?> Read()
        {
            var end = Time.Now + seconds;
            yield return Wait.Until(() => read || Time.Now >= end);
            ContinueButton.Interactable = true;
            yield return Wait.Until(() => read);
        }
    }

    /// <summary>
    /// Keeps the results before the end of <see cref="Play"/>. The participant has done everything by now, so there is nothing left to quit.
    /// </summary>
    protected void Finish()
    {
        HandOver();
        KeepResults();
        QuitButton.Node.Active = false;
    }

    /// <summary>Shows the last page of a task, when everything is done: see <see cref="Finish"/>.</summary>
    protected Wait Conclude(string header, string text, string button, Action<Node>? addPicture = null)
    {
        Finish();
        return Explain(header, text, button, addPicture);
    }

    /// <summary>Says in every language that the task is done, as its last page.</summary>
    protected Wait ShowEnd(string button) =>
        Conclude("", "", button, page => page.Text("✓", 300, alignment: Align.Center).Tint = Theme.Success);

    /// <summary>
    /// Plays steps that must be seen or heard in one go: a trial, or a block whose trials build on each other. Whoever is asked
    /// in the middle whether to stop, and stays, gets them again from the beginning, and the next record says so. What the steps
    /// have put on the screen they take away in a <c>finally</c>.
    /// </summary>
    protected Wait InOneGo(Func<IEnumerator<Wait?>> steps) => InOneGo(_ => steps());

    /// <param name="steps">
    /// Hear whether somebody was away since the steps before began, or gets these again. Then they no longer know what those have shown.
    /// </param>
    /// <inheritdoc cref="InOneGo(Func{IEnumerator{Wait}})"/>
    protected Wait InOneGo(Func<bool, IEnumerator<Wait?>> steps) => Wait.For(oneGo.Play(steps));

    /// <inheritdoc cref="OneGo.StartOver"/>
    protected void StartOver() => oneGo.StartOver();

    /// <summary>Begins what is played in one go anew, as soon as the participant has read why.</summary>
    protected void StartOver(string title, string text)
    {
        ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, title, text);
        SetPaused(true);
    }

    /// <summary>
    /// Says that there is something to hear from here on, and waits until the headphones are there for it. Nothing is interrupted by that.
    /// </summary>
    protected IEnumerator<Wait?> AwaitSound()
    {
        NeedsSound = true;
        if (!headphones.AreMissing()) yield break;
        IsAsking = true;
        try
        {
            yield return Wait.Until(() => !ModalDialog.IsShown && !headphones.AreMissing());
        }
        finally
        {
            IsAsking = false;
        }
    }

    /// <summary>
    /// Looks after something spoken whether all of it was heard. Else what is played in one go begins anew; where there is nothing like that,
    /// the next record tells.
    /// </summary>
    protected bool WasSpokenWhole(QuarlClipPlayer player)
    {
        if (player.Gap < ShortestSpeechSound || IsSilent) return true;
        if (oneGo.IsPlaying) StartOver("A part of the sound was missing", "Press Ok, and it comes again from the beginning.");
        else BatteryManager.Visit?.NoteInterruption();
        return false;
    }

    /// <summary>Asks something that the task itself must know. That interrupts nothing.</summary>
    protected IEnumerator<Wait?> Ask(ModalDialog.Mode mode, string title, string text)
    {
        IsAsking = true;
        ModalDialog.ShowSimpleModal(mode, title, text, _ => IsAsking = false);
        yield return Wait.Until(() => !IsAsking);
    }

    /// <summary>Somebody is asked whether to stop, or can't see the task. What sounds must end here.</summary>
    protected virtual void OnPaused()
    {
    }

    /// <summary>
    /// The task is over, or ends before its time, at any moment after <see cref="Play"/> began. What still goes on ends here, before the
    /// results are written.
    /// </summary>
    protected virtual void Close()
    {
    }

    /// <summary>What follows when <see cref="Play"/> has failed.</summary>
    protected virtual void Fail(Exception failure) => BatteryManager.SkipFailedStage(failure);

    protected sealed override void Continue() => Turn(toPage: false);

    /// <summary>A task knows itself what has interrupted it.</summary>
    internal sealed override void Watch(StageVisit visit)
    {
    }

    internal sealed override void Interrupt()
    {
        if (!begun)
        {
            StopRoutines();
            return;
        }
        try
        {
            Close();
        }
        catch (Exception failure)
        {
            Log.Error($"{this} can't end what it was doing.", failure);
        }
        base.Interrupt();
    }

    private IEnumerator<Wait?> PlayAndGoOn()
    {
        var task = Run(PlayAndHandOver());
        yield return Wait.Until(() => task.Ended);
        if (task.Failure is null) GoOn();
        else Fail(task.Failure);
    }

    private IEnumerator<Wait?> PlayAndHandOver()
    {
        // While the window still appears, a stimulus would be faint, and a press would reach nothing.
        var window = Node.Scene!.Root.Need<Group>();
        if (!window.Touchable) yield return Wait.Until(() => window.Touchable);
        Turn(toPage: false);
        begun = true;
        yield return Wait.For(Play());
        Close();
        HandOver();
    }

    /// <summary>Says to whoever comes back why the task has waited.</summary>
    private void AskToGoOn(string reason) =>
        ModalDialog.ShowCustomSimpleModal(AbsenceWords.Title, reason, AbsenceWords.GoOn, buttonBLabel: null, buttonCLabel: null);

    private void SetPaused(bool paused)
    {
        if (Paused == paused) return;
        Engine.Clock.Stopped = Paused = paused;
        // A question that the task asks itself belongs to what is going on.
        if (IsAsking) return;
        room.Opacity = paused ? 0 : 1;
        if (!paused) return;
        OnPaused();
        if (oneGo.IsPlaying || Room.Active) StartOver();
        else BatteryManager.Visit?.NoteWait();
    }

    private void Turn(bool toPage)
    {
        read = !toPage;
        Page.Active = toPage;
        Room.Active = !toPage;
        // What is shown between the pages may have to last for a few refreshes only.
        Engine.Display.EveryRefresh = !toPage;
    }
}
