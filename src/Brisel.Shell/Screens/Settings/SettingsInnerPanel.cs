using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>The pages that the settings can have.</summary>
public enum SettingFrameMode
{
    General,
    UserSelect,
    Verification,
    Calibration,
    PL_VisualCalibration,
    PodCalibration,
    Modules,
    Uploads,
    Games,
    About,
}

/// <summary>A page of the settings, built when it is first opened.</summary>
public sealed record SettingsTab(SettingFrameMode Mode, string Title, Func<SettingsInnerPanel, SubFrame> Create)
{
    /// <summary>Whether participants are kept from it: on a locked device it needs the administrator's access.</summary>
    public bool IsProtected { get; init; }
}

/// <summary>The settings window: its pages on the left, and one of them beside.</summary>
public sealed class SettingsInnerPanel(IReadOnlyList<SettingsTab> tabs) : ModePanel
{
    private readonly Dictionary<SettingFrameMode, Button> buttons = [];
    private readonly Dictionary<(SettingFrameMode Mode, bool IsOpen), SubFrame> pages = [];
    private Node room = null!;
    private SubFrame? shown;

    public override IEnumerable<UnsavedWork> Unsaved => pages.Values.Select(page => page.Unsaved).OfType<UnsavedWork>();

    public override void FocusAcquired()
    {
        if (shown is null) Show(tabs[0].Mode);
        else shown.FocusAcquired();
    }

    public override void FocusLost() => shown?.FocusLost();

    /// <summary>Opens a page, or shows the open one anew.</summary>
    public void Show(SettingFrameMode mode)
    {
        var tab = tabs.First(tab => tab.Mode == mode);
        // The administrator may have got or lost access since the page was last open.
        var isOpen = !tab.IsProtected || Administrator.ShowsEverything;
        if (!pages.TryGetValue((mode, isOpen), out var page))
        {
            page = isOpen ? tab.Create(this) : new LockedPage(tab.Title, () => Show(mode));
            pages[(mode, isOpen)] = room.Add($"{mode}").Fill().Add(page);
        }
        SubFrame.Switch(shown, page);
        shown = page;
        foreach (var (other, button) in buttons) button.SetButtonState(other == mode);
    }

    /// <summary>What was calibrated is best checked at once.</summary>
    public void CalibrationRunFinished() => Show(SettingFrameMode.Verification);

    protected override void OnCreated()
    {
        var screen = Node.Row("Screen", Theme.Gap * 1.5f, Margins.All(Theme.Edge)).Fill().Stretched();
        var side = screen.Column("Tabs", Theme.SmallGap).Sized(width: 560).Stretched();
        side.Button("← Back", () => UnsavedWork.AskAboutAll(Unsaved.GetEnumerator(), MenuManager.PopWindowState)).Label!.Alignment = Align.MiddleLeft;
        foreach (var tab in tabs)
        {
            var button = buttons[tab.Mode] = side.Button(tab.Title, () => Show(tab.Mode));
            button.Label!.Alignment = Align.MiddleLeft;
        }
        room = screen.Add("Page").AsCard().Flexible();
    }
}
