/*
 * Edits one TaskDraft on up to four pages, with the tabs and messages in a side column and the
 * page itself in the room. Open shows the panel and passes the draft to Load, which fits the tabs
 * to it and draws the first page. A change of page goes through ShowPage, which rebuilds the room
 * from the draft. An edit goes through UpdateState, which refreshes title, saved mark and fault
 * text and restarts the delayed check of the sounds.
 */
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Laboratory;

/// <summary>
/// The editor of what doesn't fit one form: assessments, and tasks whose values follow the answers. It works on a copy until
/// somebody saves.
/// </summary>
public sealed class AssessmentSettingsUI : ModePanel
{
    private enum Page { General, Stimulus, Transforms, Algorithm }

    /// <summary>Whoever pauses for so many seconds has mostly typed what they wanted to.</summary>
    private const double PauseAfterEdit = 1;

    private readonly Dictionary<Page, Button> tabs = [];
    private TaskDraft draft = null!;
    private Page current;
    private Node room = null!;
    private Label title = null!;
    private Label faultText = null!;
    private Label resultText = null!;
    private SavedMark savedMark = null!;
    private Button exportButton = null!;
    private Button visualizeButton = null!;
    private Routine? rehearsal;

    /// <summary>What the latest rehearsal has found.</summary>
    private SettingsFault? soundFault;

    public override IEnumerable<UnsavedWork> Unsaved => draft.IsSaved ? [] : [Saving.Unsaved("assessment", Save)];

    public static void Open(TaskDraft draft)
    {
        MenuManager.PushCurrentWindowState();
        MenuManager.Show<AssessmentSettingsUI>("Assessments", panel => panel.Load(draft));
    }

    public override void FocusAcquired()
    {
        // The draft is null until Load has run, and focus may come earlier. On a later return this
        // also restarts the rehearsal that FocusLost has stopped.
        if (draft is not null) UpdateState();
    }

    /// <summary>Whoever begins a test has all of the device.</summary>
    public override void FocusLost()
    {
        // The routine is stopped before the rehearsals are forgotten. Left running, it could go on
        // to ask for the sounds again.
        rehearsal?.Stop();
        Rehearsals.Forget();
    }

    public void Load(TaskDraft opened)
    {
        draft = opened;
        // The pages Stimulus and Transforms read draft.Assessment without a null check, so their
        // tabs are hidden where there is none. Export also needs a StageDraft, so it isn't offered
        // for a shared assessment.
        var hasSounds = draft.Assessment is not null;
        exportButton.Node.Active = hasSounds && draft is StageDraft;
        visualizeButton.Node.Active = tabs[Page.Stimulus].Node.Active = tabs[Page.Transforms].Node.Active = hasSounds;
        ShowPage();
    }

    /// <summary>Draws the page anew, and the part of it that somebody wants to see.</summary>
    internal void ShowPage(IPropertyGroup? wanted = null)
    {
        foreach (var (page, button) in tabs) button.SetButtonState(page == current);
        // Nothing inside the room outlives a redraw. The fault and result texts do, because they
        // hang in the side column.
        room.DestroyChildren();
        var content = room.Add("Settings").Fill().Scroll(WidgetFactory.RowGap);
        // The callbacks jump to another page and pass on the group to be shown there. On the
        // algorithm page the jump to a procedure would lead nowhere new, so that callback is null.
        var form = content.Add(new SettingsForm
        {
            Settings = draft.Task,
            Variables = draft.Variables,
            ShowProcedure = current == Page.Algorithm ? null : parameter => Show(Page.Algorithm, parameter),
            ShowElement = stimulus => Show(Page.Stimulus, stimulus),
        });
        content.Add(new ResultRemark { Label = resultText });
        switch (current)
        {
            case Page.General: TaskPages.VisualizeTask(draft.Task, content); break;
            case Page.Stimulus: TaskPages.VisualizeStimuli(draft.Assessment!.StimulusCollection, content, () => ShowPage(), wanted); break;
            case Page.Transforms: TaskPages.VisualizeTransforms(draft.Assessment!.StimulusCollection, content); break;
            case Page.Algorithm: TaskPages.VisualizeAlgorithm(draft.Task, content, wanted); break;
        }
        // The first check runs before Edited is subscribed, and UpdateState is then called by
        // hand. So a redraw updates the state once, whether or not the check raises the event.
        form.Check();
        form.Edited += UpdateState;
        UpdateState();
    }

    /// <summary>
    /// Has to run before Load, which uses the tabs and buttons made here. The lambdas read the
    /// draft only when they are pressed, so it may still be null now.
    /// </summary>
    protected override void OnCreated()
    {
        var screen = Node.AddDesk(() => Saving.Leave(Unsaved.FirstOrDefault(), MenuManager.PopWindowState));
        var top = screen.Find("Top")!;
        title = top.Text("", Theme.TextSize, bold: true);
        title.Plain = true;
        title.Node.Flexible();
        savedMark = top.Column("Saved").Sized(width: 320).Add<SavedMark>();
        exportButton = top.Tool("Export", () => SharedAssessmentDraft.Export(draft.Assessment!, () => ModalDialog.ShowSimpleModal(
            ModalDialog.Mode.Accept, "Assessment Saved", "Your assessment has been successfully saved.\n\nOther batteries can use it now. This battery keeps its own.")));
        visualizeButton = top.Tool("See sounds", () => BatteryManager.VisualizeAssessment(draft.Assessment!));
        top.Tool("Test", () => BatteryManager.RunTestBatteryStage([.. draft.Before, draft.Stage]));
        top.Tool("Save", () => Save(), ButtonStyle.Primary);

        var middle = screen.Row("Middle", Theme.Gap).Flexible().Stretched();
        var side = middle.Column("Pages", Theme.SmallGap).Sized(width: 330).Stretched();
        foreach (var page in Enum.GetValues<Page>())
        {
            tabs[page] = side.Tool($"{page}", () => Show(page));
            tabs[page].Label!.Alignment = Align.MiddleLeft;
        }
        side.Text(FormView.VariableHint, 28).Tint = Theme.Muted;
        faultText = side.Text("", 28);
        (faultText.Tint, faultText.Plain) = (Theme.Danger, true);
        resultText = side.Text("", 28);
        resultText.Tint = Theme.Muted;
        var card = middle.Add("Card").AsCard().Flexible();
        room = card.Add("Page").Fill(Theme.Gap);
    }

    private void Show(Page page, IPropertyGroup? wanted = null)
    {
        current = page;
        ShowPage(wanted);
    }

    private void UpdateState()
    {
        title.Text = draft.Stage.DisplayName is { Length: > 0 } name ? name : "New assessment";
        savedMark.Show(draft.IsSaved, draft.SavedText);
        // False sorts before true, so a fault that prevents running is shown ahead of one that
        // doesn't, even if it was found later.
        var fault = draft.Task.FindFaults().OrderBy(fault => fault.LetsRun).FirstOrDefault();
        ShowFault(fault ?? soundFault);
        rehearsal?.Stop();
        // Nobody waits for what was set before.
        if (Rehearsals.AreUnderWay) Rehearsals.Forget();
        // Even a fault that lets the task run keeps the sounds from being rehearsed. Each edit
        // replaces the waiting routine: edits at 0, 0.5 and 0.9 seconds lead to one rehearsal, at
        // about 1.9 seconds.
        rehearsal = fault is null ? Run(Rehearse()) : null;
    }

    /// <summary>Where nothing else is wrong, the sounds may still be.</summary>
    private IEnumerator<Wait?> Rehearse()
    {
        yield return Wait.Seconds(PauseAfterEdit);
        // The result of this call is dropped. The one that counts is read by the second call, once
        // no rehearsal is under way.
        Rehearsals.FindFault(draft.Stage);
        yield return Wait.Until(() => !Rehearsals.AreUnderWay);
        ShowFault(soundFault = Rehearsals.FindFault(draft.Stage));
    }

    /// <summary>
    /// Null empties and hides the text. Only a fault that prevents running gets the extra first
    /// line.
    /// </summary>
    private void ShowFault(SettingsFault? fault)
    {
        faultText.Text = fault is null ? "" : fault.LetsRun ? fault.Message : $"This can't run yet.\n{fault.Message}";
        faultText.Node.Active = faultText.Text != "";
    }

    private void Save(Action? saved = null) => draft.Save(UpdateState, saved);
}
