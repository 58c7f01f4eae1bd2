/*
 * Leads from a list of stage kinds to a form for the chosen one, or straight to the form of an
 * existing stage. OpenToAdd shows the kinds, a card passes its object to Open, and ShowSettings
 * builds the form; OpenToEdit skips the list and works on a clone. Submit checks the edited
 * object, then either copies it into the original or hands a new stage to Add, and closes. Whether
 * original is null tells the two ways apart throughout. Each screen replaces the children of Node,
 * and the owner hears of start and end through Opened and Closed.
 */
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Scripting;

namespace Brisel.Laboratory;

/// <summary>The part of the battery editor in which a new stage is chosen and set up, or an existing one is changed.</summary>
internal sealed class AddBatteryStagePanelControl : Component
{
    private const string ReadyTests = "Hearing tests that are ready to use";
    private const string ReadyBatteries = "Batteries to play as a part of this one";

    /// <summary>
    /// The battery's own stage while it is being changed, null while a new one is made. It decides
    /// the caption of the button, the variables on offer and what Submit does.
    /// </summary>
    private BatteryStageInfo? original;

    /// <summary>A stage, or what makes one.</summary>
    private CommonPropertyGroup edited = null!;

    /// <summary>
    /// Set by the first edit in the form, and cleared when the kinds are shown or the panel closes.
    /// Unsaved rests on it.
    /// </summary>
    private bool isChanged;

    /// <summary>The name of the battery that is edited.</summary>
    public required Func<string> GetBatteryName { get; init; }

    /// <summary>The variables that are there before the stage, told whether it is a new one.</summary>
    public required Func<bool, IReadOnlyList<KeyInfo>> FindVariables { get; init; }

    /// <summary>Takes a new stage.</summary>
    public required Action<BatteryStageInfo> Add { get; init; }

    /// <summary>Opens the editor of the stage that was just added.</summary>
    public required Action Fill { get; init; }

    /// <summary>
    /// Called before the first screen is built, both for adding and for editing.
    /// </summary>
    public required Action Opened { get; init; }

    /// <summary>
    /// Called last in Close, when the panel is already empty and has no unsaved change.
    /// </summary>
    public required Action Closed { get; init; }

    /// <summary>The stage, if somebody has changed it since it was opened.</summary>
    public UnsavedWork? Unsaved => isChanged ? new("Shall the battery keep what you have changed in this stage?", Submit) : null;

    public void OpenToAdd()
    {
        Opened();
        ShowKinds();
    }

    /// <summary>
    /// The form gets a clone, so that leaving without submitting keeps the battery's stage as it
    /// was.
    /// </summary>
    public void OpenToEdit(BatteryStageInfo stage)
    {
        Opened();
        (original, edited) = (stage, BatteryInfo.CreateStageClone(stage)!);
        // There is no list of kinds to return to here, so going back closes the panel.
        ShowSettings(Close);
    }

    private void ShowKinds()
    {
        (original, isChanged) = (null, false);
        // This is also the way back from the form of a new stage, whose widgets must go first.
        Node.DestroyChildren();
        var screen = Node.AddDesk(Close);
        var top = screen.Find("Top")!;
        top.Text("What comes next?", Theme.TextSize, bold: true).Node.Flexible();
        var search = top.ToolField("Find");
        var kinds = screen.Add("Kinds").Flexible().Scroll(Theme.Gap, new(0, 0, Theme.Gap, 0));
        search.Changed += text => KindPicker.Show(kinds, () => ListKinds(kinds, text.Trim()));
        ListKinds(kinds, "");
    }

    /// <summary>
    /// Fills the place with one group per purpose. The ready tests come just before the purpose
    /// that holds the shared assessment kind, and batteries appear at the end of a search.
    /// </summary>
    private void ListKinds(Node place, string wanted)
    {
        foreach (var purpose in StageKinds.New)
        {
            if (purpose.Kinds.Any(kind => kind.Settings == typeof(AddSharedAssessmentStageInfo)))
            {
                ListCards(place, ReadyTests, FindAssessments(wanted));
            }
            ListCards(
                place, purpose.Title,
                from kind in purpose.Kinds.Select(kind => kind.Settings)
                let card = KindCard.Of(kind, Choose)
                where (card with { Words = $"{purpose.Title} {card.Words}" }).IsFoundBy(wanted)
                select card);
        }
        // Batteries are left out until something is searched for, unlike the other groups.
        if (wanted != "") ListCards(place, ReadyBatteries, FindBatteries(wanted));
    }

    private static void ListCards(Node place, string title, IEnumerable<KindCard> cards)
    {
        // Runs the query once and keeps the outcome, since a title without any card below it must
        // not be drawn.
        KindCard[] found = [.. cards];
        if (found.Length == 0) return;
        var group = place.Column("Group", Theme.SmallGap).Stretched();
        group.Text(title, Theme.TextSize, bold: true).Tint = Theme.Accent;
        KindPicker.List(group, found);
    }

    /// <summary>The shared assessments, also by what is done in them. Without a search, those that came with the program are enough.</summary>
    private IEnumerable<KindCard> FindAssessments(string wanted) =>
        from name in AssessmentSerialization.GetSharedAssessmentNames()
        let assessment = AssessmentSerialization.GetSharedAssessment(name)
        let task = assessment.TaskConfiguration
        let card = new KindCard(
            name, assessment.Description,
            $"{ReadyTests} {task.GetSelectionTitle()} {KindCard.FindWords(task.GetType())} {task.GetAlgorithm().GetSelectionTitle()}",
            () => Open(new AddSharedAssessmentStageInfo { AssessmentName = name }))
        where wanted == "" ? assessment.Standard : card.IsFoundBy(wanted)
        select card;

    /// <summary>The batteries of such a name. None plays itself.</summary>
    private IEnumerable<KindCard> FindBatteries(string wanted) =>
        from name in BatterySerialization.GetBatteryNames()
        let card = new KindCard(name, "", "", () => Open(new SubBatteryStageInfo { BatteryName = name }))
        where name != GetBatteryName() && card.IsFoundBy(wanted)
        select card with { Purpose = BatterySerialization.GetBattery(name)?.Description ?? "" };

    private void Choose(Type kind) => Open((CommonPropertyGroup)PropertyGroupExtensions.Build(kind));

    /// <summary>
    /// Takes a stage, or an object that will make one, and prepares it for the form. Going back
    /// leads to the kinds again, where another can be chosen.
    /// </summary>
    private void Open(CommonPropertyGroup created)
    {
        edited = created;
        edited.BuildPartialPropertyGroup();
        ShowSettings(ShowKinds);
    }

    private void ShowSettings(Action goBack)
    {
        Node.DestroyChildren();
        // Unsaved is read when the operator goes back, not when the screen is built, so it knows
        // of edits made in between.
        var screen = Node.AddDesk(() => Saving.Leave(Unsaved, goBack));
        var top = screen.Find("Top")!;
        top.Text(edited.GetSelectionTitle(), Theme.TextSize, bold: true).Node.Flexible();
        top.Tool(original is null ? "Add to battery" : "Done", () => Submit(), ButtonStyle.Primary);

        var page = screen.Column("Page", Theme.SmallGap, Margins.All(Theme.Gap)).AsCard().Flexible().Stretched();
        var info = page.Text("", KindPicker.PurposeSize);
        var results = page.Text("", KindPicker.PurposeSize);
        info.Tint = results.Tint = Theme.Muted;
        var settings = page.Add("Settings").Flexible().Scroll(WidgetFactory.RowGap);
        settings.Get<FitContent>()!.FillsParent = true;
        // The flag is true for a new stage, so that the owner can tell which variables exist
        // before it.
        var form = settings.Add(new SettingsForm { Settings = edited, Variables = FindVariables(original is null) });
        settings.Add(new ResultRemark { Label = results });
        FormView.SpawnPropertyWidgets(edited, settings.CreateColumn("Stage"), SpawningBehavior.PropertyFrame);
        form.Check();
        // Attached after the widgets are built and checked, so nothing raised during that setup
        // counts as a change by the operator.
        form.Edited += () => isChanged = true;
        form.Edited += Explain;
        Explain();

        // Runs once at the start and after each edit, because the remarks depend on the current
        // settings. Those that are null or empty are left out, so no gaps remain between the
        // others.
        void Explain()
        {
            var hint = FormView.TakesVariables(settings) ? FormView.VariableHint : "";
            string?[] texts = [edited.GetType().DescribeChoice(), (edited as IQualifiedGroup)?.FindReservation(), edited.DescribeTrials(), hint];
            info.Text = string.Join("  ", texts.Where(text => !string.IsNullOrEmpty(text)));
        }
    }

    /// <param name="kept">Follows when the battery has the stage. Without it, whoever adds a stage goes on to fill it.</param>
    private void Submit(Action? kept = null)
    {
        // What makes a stage must be able to. A stage may wait for what it still lacks.
        if (edited.FindFaults().FirstOrDefault(fault => fault.HoldsForm || edited is CreationStageInfo) is { } fault)
        {
            Log.Info("Tried to submit invalid values.");
            // For scripts, and for conditional batteries that have a battery set, the fault's
            // message is shown by itself under its own title; other stages get a sentence before
            // it.
            var (title, text) = edited is ScriptStageInfo or ConditionalSubBatteryStageInfo { SubBattery: not null }
                ? ("Parsing Error", fault.Message)
                : ("Battery Stage Error", $"Cannot submit a battery stage with errors.\n{fault.Message}");
            ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, title, text);
            return;
        }

        if (original is not null)
        {
            // Copies the settings into the existing object instead of replacing it, so the battery
            // goes on holding the same stage.
            original.Deserialize(edited.Serialize());
            // Closing clears isChanged before kept goes on, so the follow-up no longer meets
            // unsaved work.
            Close();
            kept?.Invoke();
            return;
        }

        try
        {
            // Null when the edited object is itself the stage. Otherwise it has to make the stage
            // first, which may throw the exception caught below.
            var creation = edited as CreationStageInfo;
            Add(creation?.SubmitNewBatteryStage() ?? (BatteryStageInfo)edited);
            // Reached only if the stage was made and added. After a failed creation the form stays
            // open with its settings and can be submitted again.
            Close();
            // Whoever submits on the way out wants to go on leaving, so kept takes precedence over
            // opening the new stage's editor.
            if (kept is not null) kept();
            else if (creation is { IsToBeFilled: true }) Fill();
        }
        catch (SubmitNewBatteryStageException failure)
        {
            ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, "Creation Failed", failure.Message);
        }
    }

    private void Close()
    {
        isChanged = false;
        Node.DestroyChildren();
        Closed();
    }
}
