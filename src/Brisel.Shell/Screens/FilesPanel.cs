using Quarl.Utility.FileBrowser;

namespace Brisel.Shell;

/// <summary>Everything that the app has written, to look at, for whoever looks after the device.</summary>
public sealed class FilesPanel(IReadOnlyList<FileAction> actions) : ModePanel
{
    protected override void OnCreated() => Node.Add(new FileBrowser { GoBack = MenuManager.PopWindowState, Actions = actions });
}
