/*
 * Edits an ordered list of stages that were cloned from a stored battery, and shows what is wrong
 * with them. FillSelectedBattery loads the list; adding, duplicating, moving and removing change
 * it and end in Refresh, which finds the faults anew and redraws rows, details and saved mark. The
 * selection is kept as the stage itself and not as an index, so it stays with a stage that moves.
 * EditStage hands a stage to the form in this panel or to AssessmentSettingsUI, and closing the
 * form or regaining focus refreshes the list. SaveBattery builds a battery from the fields and the
 * list and stores it.
 */
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Laboratory;

/// <summary>
/// The editor of a battery: its stages in their order, and what can be done with each. It works on copies, so neither the stored
/// battery nor what is tried out ever depends on what goes on here.
/// </summary>
public sealed class BatteryCustomizationUI : ModePanel
{
    /// <summary>Above and below a name in the desk's lists. A long one has two lines.</summary>
    internal const float RowMargin = 6;

    private const float RowHeight = 84;
    /// <summary>
    /// The width at the right end of a row that AddMark takes from the name and gives to the mark.
    /// </summary>
    private const float MarkWidth = 260;

    private readonly List<BatteryStageInfo> stages = [];
    /// <summary>
    /// Holds one fault for a stage, so a later entry replaces an earlier one. AwaitSounds compares
    /// whole entries to see which marks have changed.
    /// </summary>
    private readonly Dictionary<BatteryStageInfo, (string Mark, string Reason)> faults = [];
    private readonly Saving saving = Saving.OfBattery();
    /// <summary>
    /// The unwritten names at the time of the last save. TellSaved warns only if a name is not
    /// among them.
    /// </summary>
    private string[] toldNames = [];
    private Routine? awaitingSounds;
    private BatteryStageInfo? selected;
    private Node screen = null!;
    private AddBatteryStagePanelControl form = null!;
    private TextField nameField = null!;
    private TextField descriptionField = null!;
    private SavedMark savedMark = null!;
    private ListView list = null!;
    private Label faultText = null!;
    private InfoPanelControl infoPanel = null!;
    private Button runButton = null!;
    private Button editButton = null!;
    private Button testButton = null!;
    private Button visualizeButton = null!;
    private Button duplicateButton = null!;
    private Button upButton = null!;
    private Button downButton = null!;
    private Button removeButton = null!;

    public override IEnumerable<UnsavedWork> Unsaved
    {
        get
        {
            // The stage in the form comes before the battery. Since this is an iterator, a caller
            // that takes only the first item doesn't serialize the battery when a stage is
            // unsaved.
            if (form.Unsaved is { } stage) yield return stage;
            if (BatterySerialization.HasUnsavedChanges(SerializeCurrentBattery())) yield return Saving.Unsaved("battery", SaveBattery);
        }
    }

    /// <summary>
    /// Is -1 without a selection, which UpdateSelection and PlaceOfNew have to allow for.
    /// </summary>
    private int SelectedIndex => selected is null ? -1 : stages.IndexOf(selected);

    /// <summary>A new stage comes after the chosen one, or at the end.</summary>
    private int PlaceOfNew => selected is null ? stages.Count : SelectedIndex + 1;

    /// <summary>
    /// With the third of five stages selected, this gives the first two. Without a selection it
    /// gives the whole list, since no stage equals null.
    /// </summary>
    private IEnumerable<BatteryStageInfo> BeforeSelected => stages.TakeWhile(stage => stage != selected);

    /// <summary>Opens a stored battery, or without a name a new one.</summary>
    public static void Open(string battery)
    {
        MenuManager.PushCurrentWindowState();
        MenuManager.Show<BatteryCustomizationUI>("Battery", panel => panel.FillSelectedBattery(battery));
    }

    public void FillSelectedBattery(string name)
    {
        // If no battery is found, the editor stays empty, which is how a new one begins. Otherwise
        // the stages are appended, so the list is expected to be empty before.
        if (BatterySerialization.GetBattery(name) is not { } battery) return;
        stages.AddRange(battery.GetStagesListDeepClone());
        (nameField.Text, descriptionField.Text) = (battery.Name, battery.Description);
        saving.Open(battery.Name, battery.BatteryFolder == BatteryFolder.Standard);
        // Comes last, because the saved mark compares the stored battery with the fields and
        // stages filled above.
        Refresh();
    }

    /// <summary>Other editors and trials come back here. They may have changed the stage.</summary>
    public override void FocusAcquired()
    {
        // The lambda hands out the list itself, so whoever calls it later sees the stages as they
        // are then. It is a static hook, so it is set again whenever this editor gains focus.
        CloneBatteryStageInfo.GetCurrentStageList = () => stages;
        Refresh();
    }

    /// <summary>Whoever begins a battery has all of the device.</summary>
    public override void FocusLost() => Rehearsals.Forget();

    protected override void OnCreated()
    {
        screen = Node.Add("Editor").Fill();
        var page = screen.AddDesk(() => Saving.Leave(Unsaved.FirstOrDefault(), MenuManager.PopWindowState));
        var top = page.Find("Top")!;
        nameField = top.ToolField("Name of the battery");
        nameField.Node.Flexible();
        savedMark = top.Column("Saved").Sized(width: 260).Add<SavedMark>();
        runButton = top.Tool("Run battery", RunBattery);
        top.Tool("Save", () => SaveBattery(), ButtonStyle.Primary);
        descriptionField = page.ToolField("What participants read about it on the first screen", lines: 2);
        // While somebody types, the mark just turns to unsaved without a comparison. The
        // comparison follows when typing ends, so a text that was changed and changed back counts
        // as saved again.
        foreach (var field in (TextField[])[nameField, descriptionField])
        {
            field.Changed += _ => savedMark.Show(false);
            field.Ended += _ => ShowSaved();
        }

        var middle = page.Row("Middle", Theme.Gap).Flexible().Stretched();
        var left = middle.Column("Stages", Theme.Gap).Flexible(2).Stretched();
        list = left.Add("List").Flexible().List(0, AddRow, RowHeight);
        left.Tool("+ Add a stage", () => form.OpenToAdd(), ButtonStyle.Primary);

        var details = middle.Column("Details", Theme.Gap, Margins.All(Theme.Gap)).AsCard().Flexible(3).Stretched();
        var buttons = details.Row("Buttons", Theme.SmallGap);
        editButton = buttons.Tool("Edit", EditStage);
        testButton = buttons.Tool("Test", TestStage);
        visualizeButton = buttons.Tool("See sounds", VisualizeStage);
        faultText = details.Text("", WidgetFactory.TextSize);
        (faultText.Tint, faultText.Plain) = (Theme.Danger, true);
        infoPanel = details.Add("Info").Flexible().Add<InfoPanelControl>();
        var order = details.Row("Order", Theme.SmallGap);
        upButton = order.Tool("↑ Up", () => MoveStage(-1));
        downButton = order.Tool("↓ Down", () => MoveStage(1));
        duplicateButton = order.Tool("Duplicate", DuplicateStage);
        order.Add("Space").Flexible();
        removeButton = order.Tool("Remove", RemoveStage);

        // The form lies beside the screen, and opening one hides the other. With the second of
        // four stages selected, a new stage may use what the first two write, since it will follow
        // them, but editing the second offers only what the first writes.
        form = Node.Add("Form").Fill().Add(new AddBatteryStagePanelControl
        {
            GetBatteryName = () => nameField.Text.Trim(),
            FindVariables = isNew => FindVariables(isNew ? stages.Take(PlaceOfNew) : BeforeSelected).Written,
            Add = AddStage,
            Fill = EditStage,
            Closed = () =>
            {
                screen.Active = true;
                Refresh();
            },
            Opened = () => screen.Active = false,
        });
    }

    /// <summary>
    /// The parameter hides the field of the same name, so a caller can pass just the stages before
    /// some point.
    /// </summary>
    private BatteryVariables FindVariables(IEnumerable<BatteryStageInfo> stages) => new(nameField.Text.Trim(), stages);

    /// <summary>
    /// Name and description are trimmed, so spaces at their ends are neither stored nor taken for a
    /// change.
    /// </summary>
    private BatteryInfo SerializeCurrentBattery() => new(nameField.Text.Trim(), descriptionField.Text.Trim(), stages);

    private void Refresh()
    {
        // Has to come before the rows and the selection are drawn, because both read the faults.
        FindFaults();
        list.Count = stages.Count;
        UpdateSelection();
        ShowSaved();
        // An earlier wait is dropped, so at most one routine is left to update the marks.
        awaitingSounds?.Stop();
        awaitingSounds = Rehearsals.AreUnderWay ? Run(AwaitSounds()) : null;
    }

    /// <summary>What is wrong with sounds is known later. Then nothing changes but the marks, since somebody may be pressing a row.</summary>
    private IEnumerator<Wait?> AwaitSounds()
    {
        yield return Wait.Until(() => !Rehearsals.AreUnderWay);
        // A copy is needed, because FindFaults clears and refills the same dictionary.
        var known = faults.ToArray();
        FindFaults();
        // Except leaves the entries that are new or differ. A stage that goes from "unknown name"
        // to "can't run" is among them, so its old mark is destroyed before the new one is added.
        foreach (var (stage, _) in faults.Except(known))
        {
            // Rows are named from 1, so the stage at index 0 has "Row 1". A stage without such a
            // node is passed over; AddRow reads the faults itself when it builds a row.
            if (list.Node.Find($"Row {stages.IndexOf(stage) + 1}") is not { } row) continue;
            row.Find("Fault")?.Destroy();
            AddMark(row, stage);
        }
        // The selected stage may be one whose fault is new, and then its reason has to appear
        // beside the list.
        UpdateSelection();
    }

    private void FindFaults()
    {
        faults.Clear();
        var variables = FindVariables(stages);
        foreach (var (stage, names) in variables.Unwritten)
        {
            faults[stage] = ("unknown name", $"No earlier stage writes {Quote(names)}. The participant will be asked.");
        }
        // Runs after the loop above, so for the same stage a fault from the check replaces the
        // unknown name.
        foreach (var (stage, fault) in BatteryCheck.FindFaults(nameField.Text.Trim(), stages, variables))
        {
            faults[stage] = (fault.LetsRun ? "please look" : "can't run", fault.Message);
        }
    }

    private void ShowSaved()
    {
        // An empty battery has nothing to lose, so it counts as saved, but without the text that
        // claims it.
        var isEmpty = stages.Count == 0;
        savedMark.Show(isEmpty || !BatterySerialization.HasUnsavedChanges(SerializeCurrentBattery()), isEmpty ? "" : "✓ Saved");
    }

    private void AddRow(Node row, int index)
    {
        var stage = stages[index];
        // The button remembers the stage and not the index, which a move would make wrong.
        var button = row.Button($"{index + 1}.  {stage.DisplayText}", () => BatteryButtonPressed(stage));
        button.Node.Fill();
        button.Label!.Node.Fill(Theme.Gap, RowMargin, Theme.Gap, RowMargin);
        (button.Label.Size, button.Label.Alignment, button.Label.Plain) = (WidgetFactory.TextSize, Align.MiddleLeft, true);
        button.SetButtonState(stage == selected);
        AddMark(row, stage);
    }

    private void AddMark(Node row, BatteryStageInfo stage)
    {
        if (!faults.TryGetValue(stage, out var fault)) return;
        // The name is narrowed first, or a long one would run beneath the mark.
        row.GetAll<Button>().First().Label!.Node.Fill(Theme.Gap, RowMargin, MarkWidth, RowMargin);
        // The mark spans the height of the row, from MarkWidth to Theme.Gap left of its right
        // edge.
        var mark = row.Add("Fault").Anchor(new(1, 0), new(1, 1), new(-MarkWidth, 0), new(-Theme.Gap, 0))
            .Add(new Label { Text = fault.Mark, Size = 28, Alignment = Align.MiddleRight, Tint = Theme.Danger });
        if (stage == selected) mark.Tint = Theme.OnAccent;
    }

    /// <summary>A second press lets go again.</summary>
    private void BatteryButtonPressed(BatteryStageInfo stage)
    {
        selected = selected == stage ? null : stage;
        // A new selection changes no stage, so the rows are redrawn without looking for faults
        // again.
        list.Rebuild();
        UpdateSelection();
    }

    private void Select(BatteryStageInfo stage)
    {
        selected = stage;
        // Refresh gives the list its new count first, so a stage just added has a row to show.
        Refresh();
        list.Show(SelectedIndex);
    }

    /// <summary>
    /// The handlers of these buttons use the selected stage without a null check. They rely on the
    /// buttons being disabled here while nothing is selected.
    /// </summary>
    private void UpdateSelection()
    {
        var index = SelectedIndex;
        duplicateButton.Interactable = removeButton.Interactable = selected is not null;
        editButton.Interactable = selected is not null && HasEditor(selected);
        upButton.Interactable = index > 0;
        // The lower bound is needed: without a selection the index is -1, which is below the last
        // index of a battery with stages.
        downButton.Interactable = index >= 0 && index < stages.Count - 1;
        testButton.Interactable = selected is { IsTestable: true };
        visualizeButton.Interactable = selected is { IsVisualizable: true };
        runButton.Interactable = stages.Count > 0;
        faultText.Text = selected is not null && faults.TryGetValue(selected, out var fault) ? fault.Reason : "";
        faultText.Node.Active = faultText.Text != "";
        infoPanel.Show(selected is not null ? Summaries.Of(selected) :
        [
            SummaryLine.SubHeader(stages.Count == 0 ? "This battery is empty." : "Choose a stage to see what it does."),
            SummaryLine.Line(
                "A battery plays its stages from the top to the bottom. Most begin with instructions and end with a report or a word of thanks. "
                + "A new stage comes after the chosen one, or at the end."),
        ]);
    }

    private void AddStage(BatteryStageInfo stage)
    {
        // The place is worked out before Select changes the selection. With the second of five
        // stages selected, the new one goes to index 2 and becomes the third.
        stages.Insert(PlaceOfNew, stage);
        Select(stage);
    }

    private void DuplicateStage()
    {
        if (BatteryInfo.CreateStageClone(selected!) is { } copy) AddStage(copy);
    }

    private void RemoveStage() => ModalDialog.ShowSimpleModal(
        ModalDialog.Mode.ConfirmCancel, "Remove", $"Remove \"{selected!.DisplayText}\" from this battery?", answer =>
        {
            if (answer != ModalDialog.Response.Confirm) return;
            stages.Remove(selected);
            // With nothing selected, the next new stage goes to the end.
            selected = null;
            Refresh();
        });

    /// <summary>
    /// Swaps the selected stage with a neighbour; by is -1 or 1. There is no check of the range,
    /// because Up is disabled at the first stage and Down at the last.
    /// </summary>
    private void MoveStage(int by)
    {
        var index = SelectedIndex;
        (stages[index], stages[index + by]) = (stages[index + by], stages[index]);
        Select(selected!);
    }

    private void EditStage()
    {
        var stage = selected!;
        if (stage.UsesStandardEditor)
        {
            form.OpenToEdit(stage);
        }
        else if (stage is SharedAssessmentStageInfo shared)
        {
            // If the shared assessment can't be found, an empty one with the name from the stage
            // is opened. The predicate tells whether another stage of this battery uses a name,
            // and Named writes the chosen name back, so the stage keeps pointing to its
            // assessment.
            AssessmentSettingsUI.Open(new SharedAssessmentDraft(
                shared.GetAssessment() ?? new() { Name = shared.AssessmentName },
                name => stages.OfType<SharedAssessmentStageInfo>().Any(other => other != shared && other.AssessmentName == name))
            {
                Named = name => shared.AssessmentName = name,
            });
        }
        else
        {
            // The draft gets the variables written by earlier stages, and the earlier
            // configuration stages, which a test from that editor plays before the stage.
            AssessmentSettingsUI.Open(new StageDraft(stage)
            {
                Variables = FindVariables(BeforeSelected).Written,
                Before = [.. BeforeSelected.OfType<ConfigurationStageInfo>()],
            });
        }
    }

    /// <summary>Some stages have nothing to be set.</summary>
    private static bool HasEditor(BatteryStageInfo stage) =>
        stage.UsesStandardEditor || stage is SharedAssessmentStageInfo || stage.GetAll<IControlledTask>().Any();

    /// <summary>Tries a stage with the options that are in force where it stands.</summary>
    private void TestStage() => BatteryManager.RunTestBatteryStage([.. BeforeSelected.OfType<ConfigurationStageInfo>(), selected!]);

    private void VisualizeStage()
    {
        // A selected stage of another type and an assessment that can't be found both give null
        // here, and so the same message.
        if ((selected as AssessmentStageInfo)?.GetAssessment() is { } assessment) BatteryManager.VisualizeAssessment(assessment);
        else ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, "Assessment Missing", "This shared assessment cannot be found.");
    }

    /// <summary>
    /// A battery without a name can be tried too, under a substitute name, though SaveBattery would
    /// refuse it.
    /// </summary>
    private void RunBattery() => BatteryManager.TestBattery(
        new BatteryInfo(nameField.Text.Trim() is { Length: > 0 } name ? name : "tempTest", descriptionField.Text, stages));

    private void SaveBattery(Action? saved = null)
    {
        var battery = SerializeCurrentBattery();
        // On this way out, saved isn't called, so whatever was to follow the saving doesn't
        // happen.
        if (battery.Name == "")
        {
            ModalDialog.ShowSimpleModal(
                ModalDialog.Mode.Accept, "Invalid Name", "You must enter a name for the battery before you can save it.", _ => nameField.TakeFocus());
            return;
        }
        // After a refusal the whole name is selected, so the next key typed replaces it.
        saving.Save(battery.Name, replace => BatterySerialization.AddBattery(battery, replace), TellSaved, saved, refused: () =>
        {
            nameField.TakeFocus();
            nameField.SelectAll();
        });
    }

    /// <summary>Names that nobody writes are mostly misspelt, but a battery may also want to ask. So they are told once.</summary>
    private void TellSaved()
    {
        ShowSaved();
        string[] names = [.. FindVariables(stages).Unwritten.Values.SelectMany(names => names).Distinct()];
        // After names a and b were told, a save with only a is silent and leaves a alone as told.
        // If b comes back later, it is news again.
        var isNew = names.Except(toldNames).Any();
        toldNames = names;
        if (!isNew) return;
        ModalDialog.ShowSimpleModal(
            ModalDialog.Mode.Accept, "Saved, but Check the Names",
            $"No earlier stage writes {Quote(names)}. Whoever takes part will be asked before the battery begins.\n\n"
            + "If that isn't what you want, edit the stages that are marked \"unknown name\". If another battery is to play this one, it can write them, too.");
    }

    private static string Quote(IEnumerable<string> names) => string.Join(", ", names.Select(name => $"\"{name}\""));
}
