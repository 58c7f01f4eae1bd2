/*
 * Lists the batteries, shared assessments or reports on the device, one kind at a time, and offers
 * actions for the selected one. The fields type and selected say what is shown; RebuildList
 * fetches the names for the type, drops a selection that no longer exists and redraws. Reports are
 * read from their files when the panel gains focus, and the list in memory serves until the next
 * time. UpdateSelection decides which buttons can be pressed, and their handlers count on that.
 * New and edited documents open in AssessmentSettingsUI or BatteryCustomizationUI, and coming back
 * rebuilds the list.
 */
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Data;
using Quarl.Host;
using Quarl.IO;
using Quarl.Reports;

namespace Brisel.Laboratory;

/// <summary>What the list can show.</summary>
public enum ManageType
{
    /// <summary>
    /// The numbers are used as indexes into Titles and tabs, so the order here and there has to
    /// stay the same.
    /// </summary>
    Batteries = 0,
    Assessments = 1,
    Reports = 2,
}

/// <summary>The researcher's desk: the batteries, shared assessments and reports on this device, and all that can be done with them.</summary>
public sealed class ManagePanelUI : ModePanel
{
    private const float RowHeight = 84;
    private static readonly string[] Titles = ["Batteries", "Shared Assessments", "Reports"];

    private readonly Button[] tabs = new Button[Titles.Length];
    /// <summary>
    /// As read when the panel last gained focus. DeleteReport takes a deleted one out, so the list
    /// follows without reading the files again.
    /// </summary>
    private List<ReportElement> reports = [];
    /// <summary>
    /// The names in the list just now. AddRow finds its name by index, so this has to be set before
    /// the list gets its count.
    /// </summary>
    private string[] names = [];
    private ManageType type;
    private string? selected;
    private DamageNotice damage = null!;
    private ListView list = null!;
    private InfoPanelControl infoPanel = null!;
    private Button newButton = null!;
    private Button editButton = null!;
    private Button testButton = null!;
    private Button cloneButton = null!;
    private Button hideButton = null!;
    private Button deleteButton = null!;

    /// <summary>Whether somebody may change what is on the device. Whoever can only look after participants can still try things.</summary>
    private static bool MayChange => !PlayerData.GlobalData.IsLocked;

    public override void FocusAcquired()
    {
        // Researchers work on what belongs to the laboratory, whoever takes part just now.
        BatterySerialization.SetUser(null);
        // Read before RebuildList, which takes the names of the reports from here.
        reports = [.. ReadReports()];
        damage.Rebuild();
        RebuildList();
    }

    protected override void OnCreated()
    {
        var screen = Node.AddDesk(MenuManager.PopWindowState);
        var top = screen.Find("Top")!;
        for (var i = 0; i < Titles.Length; i++)
        {
            // A copy for each turn of the loop. A lambda that used i itself would see its final
            // value, 3, whichever tab is pressed.
            var kind = (ManageType)i;
            tabs[i] = top.Tool(Titles[i], () => TypeChanged(kind));
        }
        top.Add("Space").Flexible();
        newButton = top.Tool("New battery", CreateNew, ButtonStyle.Primary);

        damage = screen.Column("Damage").Stretched().Add<DamageNotice>();
        var middle = screen.Row("Middle", Theme.Gap).Flexible().Stretched();
        list = middle.Add("List").Flexible(2).List(0, AddRow, RowHeight);
        var details = middle.Column("Details", Theme.Gap, Margins.All(Theme.Gap)).AsCard().Flexible(3).Stretched();
        infoPanel = details.Add("Info").Flexible().Add<InfoPanelControl>();
        var buttons = details.Row("Buttons", Theme.SmallGap);
        editButton = buttons.Tool("Edit", Edit, ButtonStyle.Primary);
        testButton = buttons.Tool("Test", Test);
        cloneButton = buttons.Tool("Clone", Clone);
        hideButton = buttons.Tool("Hide", Hide);
        buttons.Add("Space").Flexible();
        deleteButton = buttons.Tool("Delete", Delete);
        // All of them fit beside the list on a narrow screen too.
        foreach (var button in new[] { editButton, testButton, cloneButton, hideButton, deleteButton }) button.Node.Sized(width: 190);
    }

    private static IEnumerable<ReportElement> ReadReports()
    {
        List<ReportElement> found = [];
        foreach (var file in DataManagement.GetDataFiles("Reports", "*.json"))
        {
            // A report is added only when the callback gets data, so there may be fewer reports
            // than files.
            FileReader.ReadJsonFile(file, data => found.Add(new(data)), instead: "This report is missing.");
        }
        return found;
    }

    /// <summary>
    /// The selection is cleared because the same name in another list would mean another document.
    /// </summary>
    private void TypeChanged(ManageType chosen)
    {
        (type, selected) = (chosen, null);
        list.View.Offset = 0;
        RebuildList();
    }

    private void RebuildList()
    {
        names = type switch
        {
            ManageType.Assessments => [.. AssessmentSerialization.GetSharedAssessmentNames()],
            ManageType.Reports => [.. reports.Select(report => report.fileName)],
            _ => [.. BatterySerialization.GetBatteryNames()],
        };
        // After a deletion the name is gone and so is the selection. After a return from an editor
        // it stays, if the document still has that name.
        if (!names.Contains(selected)) selected = null;
        for (var i = 0; i < tabs.Length; i++) tabs[i].SetButtonState(i == (int)type);
        list.Count = names.Length;
        UpdateSelection();
    }

    private void AddRow(Node row, int index)
    {
        var name = names[index];
        var button = row.Button(name, () => Select(name));
        button.Node.Fill();
        button.Label!.Node.Fill(Theme.Gap, BatteryCustomizationUI.RowMargin, Theme.Gap, BatteryCustomizationUI.RowMargin);
        (button.Label.Size, button.Label.Alignment, button.Label.Plain) = (WidgetFactory.TextSize, Align.MiddleLeft, true);
        button.SetButtonState(name == selected);
        // A shared assessment or report may have the same name as a hidden battery, so the type is
        // checked first. Only the label gets the addition; the button still selects by the plain
        // name.
        if (type != ManageType.Batteries || !SystemSettings.HiddenBatteries.Contains(name)) return;
        button.Label.Italic = true;
        button.Label.Text = $"{name} (hidden)";
    }

    /// <summary>A second press lets go again.</summary>
    private void Select(string name)
    {
        selected = selected == name ? null : name;
        list.Rebuild();
        UpdateSelection();
    }

    private void UpdateSelection()
    {
        // A report can't be edited, tested or cloned. A locked device also rules out editing,
        // cloning and creating, while testing stays possible.
        var isDocument = selected is not null && type != ManageType.Reports;
        editButton.Interactable = cloneButton.Interactable = isDocument && MayChange;
        testButton.Interactable = isDocument;
        deleteButton.Interactable = selected is not null;
        hideButton.Interactable = selected is not null && type == ManageType.Batteries;
        // The button names what a press would do, so for a hidden battery it says "Show".
        hideButton.Text = selected is not null && SystemSettings.HiddenBatteries.Contains(selected) ? "Show" : "Hide";
        newButton.Text = type == ManageType.Assessments ? "New assessment" : "New battery";
        newButton.Node.Active = type != ManageType.Reports;
        newButton.Interactable = MayChange;
        infoPanel.Show(Describe());
    }

    /// <summary>
    /// Without a selection it explains the kind of list, and adds a line if the device is locked.
    /// With one it sums up the document.
    /// </summary>
    private IEnumerable<SummaryLine> Describe()
    {
        if (selected is null)
        {
            return
            [
                SummaryLine.SubHeader(names.Length > 0 ? "Choose something from the list." : "There is nothing here yet."),
                SummaryLine.Line(type switch
                {
                    ManageType.Assessments => "Shared assessments are hearing tests that several batteries can use. Clone one to make it your own.",
                    ManageType.Reports => "Reports are what the scripts of batteries have written down for you to read.",
                    _ => "A battery is what a participant does in one go: texts, tests and questions, one after another. "
                        + "Clone one that comes close to what you need, or begin a new one.",
                }),
                .. MayChange ? [] : new[] { SummaryLine.Line("This device is locked. Unlock it in the settings to change batteries.") },
            ];
        }
        // If an assessment or battery can't be loaded, its arm doesn't match and the last one
        // answers. Reports are looked up with First, since their names were taken from that same
        // list.
        return type switch
        {
            ManageType.Assessments when AssessmentSerialization.GetSharedAssessment(selected) is { } assessment => Summaries.Of(assessment, shared: true),
            ManageType.Reports => Summaries.Of(reports.First(report => report.fileName == selected)),
            ManageType.Batteries when BatterySerialization.GetBattery(selected) is { } battery => Summaries.Of(battery),
            _ => [SummaryLine.SubHeader("This can't be read any more.")],
        };
    }

    private void CreateNew()
    {
        // The button is hidden among the reports, so whatever isn't an assessment is a battery
        // here.
        if (type == ManageType.Assessments) AssessmentSettingsUI.Open(new SharedAssessmentDraft(new AssessmentInfo()));
        else BatteryCustomizationUI.Open("");
    }

    private void Edit()
    {
        // An assessment that can't be found opens nothing.
        if (type == ManageType.Batteries) BatteryCustomizationUI.Open(selected!);
        else if (AssessmentSerialization.GetSharedAssessment(selected!) is { } assessment) AssessmentSettingsUI.Open(new SharedAssessmentDraft(assessment));
    }

    private void Test()
    {
        if (type == ManageType.Batteries && BatterySerialization.GetBattery(selected!) is { } battery) BatteryManager.TestBattery(battery);
        else if (AssessmentSerialization.GetSharedAssessment(selected!) is { } assessment) BatteryManager.RunTestAssessment(assessment);
    }

    /// <summary>
    /// Asks for a name and leaves the copying to CloneAssessment or CloneBattery. Reports don't get
    /// here, because their Clone button is disabled.
    /// </summary>
    private void Clone()
    {
        var question = $"Enter a name for the clone of \"{selected}\"";
        if (type == ManageType.Assessments)
        {
            ModalDialog.ShowInputModal(ModalDialog.Mode.ConfirmCancel, "Clone Shared Assessment", question, (answer, name) =>
            {
                // The name is checked only after a confirmation, so cancelling with an empty field
                // brings no complaint.
                if (answer == ModalDialog.Response.Confirm && IsNamed(name, "assessment")) CloneAssessment(name);
            });
        }
        else
        {
            ModalDialog.ShowInputToggleModal("Clone Battery", question, "Clone As Local Only", (answer, name, forceLocal) =>
            {
                if (answer == ModalDialog.Response.Confirm && IsNamed(name, "battery")) CloneBattery(name, forceLocal);
            });
        }
    }

    /// <summary>
    /// A name of nothing but spaces counts as missing. The message is shown here, so callers need
    /// only stop on false.
    /// </summary>
    private static bool IsNamed(string name, string kind)
    {
        if (name.Trim().Length > 0) return true;
        ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, "Invalid Name", $"You must enter a name for the new {kind}.");
        return false;
    }

    private void CloneBattery(string name, bool forceLocal)
    {
        // Stops silently if the battery is gone or gives no copy. From here on the name is taken
        // from the copy, so that saving and selecting use the same one.
        if (BatterySerialization.GetBattery(selected!)?.Clone(name, forceLocal) is not { } copy) return;
        Saving.OfBattery().Save(copy.Name, replace => BatterySerialization.AddBattery(copy, replace), () => ShowNew(copy.Name));
    }

    private void CloneAssessment(string name)
    {
        if (AssessmentSerialization.GetSharedAssessment(selected!)?.Clone() is not { } copy) return;
        // The copy still has the name of its source, so it is renamed before saving. Spaces at the
        // ends are cut: " Tones " becomes "Tones".
        copy.Name = name.Trim();
        Saving.OfAssessment().Save(copy.Name, replace => AssessmentSerialization.AddSharedAssessment(copy, replace), () => ShowNew(copy.Name));
    }

    private void ShowNew(string name)
    {
        // Set before the rebuild, which then draws the new row as selected, provided the name is
        // in the list.
        selected = name;
        RebuildList();
        list.Show(Array.IndexOf(names, name));
    }

    private void Hide()
    {
        var hidden = SystemSettings.HiddenBatteries;
        // Remove returns false if the battery wasn't hidden, and only then is it added. So one
        // handler serves both "Hide" and "Show", and the settings are stored after either.
        if (!hidden.Remove(selected!)) hidden.Add(selected!);
        SystemSettings.Serialize();
        list.Rebuild();
        UpdateSelection();
    }

    private void Delete()
    {
        // Kept for the answer, which comes later, so that the question and the deletion concern
        // the same name.
        var name = selected!;
        // For batteries and assessments the second value is a text about users of the name, which
        // is appended to the question. Reports have none.
        var (kind, users) = type switch
        {
            ManageType.Assessments => ("shared Assessment", Saving.OfAssessment().NameUsers(name)),
            ManageType.Reports => ("report", ""),
            _ => ("Battery", Saving.OfBattery().NameUsers(name)),
        };
        ModalDialog.ShowSimpleModal(
            ModalDialog.Mode.ConfirmCancel, "Confirm Delete",
            $"Are you sure you want to delete {kind}: \"{name}\" from this device?{users}", answer =>
            {
                if (answer != ModalDialog.Response.Confirm) return;
                // A standard assessment is turned down only after the confirmation, with a reason
                // of its own and without an attempt to delete it.
                if (type == ManageType.Assessments && AssessmentSerialization.GetSharedAssessment(name) is { Standard: true })
                {
                    ModalDialog.ShowSimpleModal(
                        ModalDialog.Mode.Accept, "Not deleted", "This is a standard assessment. It stays, because batteries everywhere count on it.");
                }
                else if (!Delete(name))
                {
                    Saving.TellNotDeleted(name);
                }
                // Runs after each confirmed answer, whether or not the deletion worked. If the
                // name is gone, this also clears the selection.
                RebuildList();
            });
    }

    /// <summary>
    /// False makes the caller tell that the document was not deleted.
    /// </summary>
    private bool Delete(string name) => type switch
    {
        ManageType.Assessments => AssessmentSerialization.DeleteAssessment(name),
        ManageType.Reports => DeleteReport(reports.First(report => report.fileName == name)),
        _ => BatterySerialization.DeleteBattery(name),
    };

    /// <summary>
    /// The file goes first and the entry in the list second, so a report whose file can't be
    /// deleted stays listed. A disk failure is logged and becomes false; other exceptions pass
    /// through.
    /// </summary>
    private bool DeleteReport(ReportElement report)
    {
        try
        {
            File.Delete(report.filePath);
            return reports.Remove(report);
        }
        catch (Exception failure) when (FileReader.IsDiskFailure(failure))
        {
            Log.Error($"The report {report.fileName} could not be deleted.", failure);
            return false;
        }
    }
}
