using Brisel.Stimuli;
using Quarl.Data;
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Web;

namespace Brisel.Shell;

/// <summary>Runs before the stages of a battery that needs something from elsewhere. It is no part of stored batteries.</summary>
[PropertyChoiceTitle("Download")]
[StringFieldDisplay("StageLabel", "Stage Label", "Download required")]
public sealed class DownloadStageInfo : GeneralBatteryStageInfo
{
    public override string DisplayStageTypeText => "Download";

    public IReadOnlyList<Module> Modules { get; private init; } = [];

    /// <summary>Addresses.</summary>
    public IReadOnlyList<string> Files { get; private init; } = [];

    /// <summary>The stage that fetches what a battery lacks, or null if it has everything.</summary>
    public static DownloadStageInfo? For(BatteryInfo battery)
    {
        var types = new HashSet<ModuleType>();
        var files = new HashSet<string>();
        Collect(battery);
        var stage = new DownloadStageInfo
        {
            Modules = [.. ModuleLibrary.All.Where(module => types.Contains(module.Type) && !module.IsPresent && MayFetch(module))],
            Files = [.. files.Where(address => !WebFiles.IsHere(address))],
        };
        stage.BuildPartialPropertyGroup();
        return stage.Modules.Count + stage.Files.Count > 0 ? stage : null;

        void Collect(BatteryInfo battery)
        {
            foreach (var stage in battery.PlayedStages)
            {
                stage.PopulateModuleTypes(types);
                files.UnionWith(stage.DirectDownloadURLs());
                if (stage.SubBattery is { } inner) Collect(inner);
            }
        }
    }

    /// <summary>The names of the batteries that participants see and that need something from a server.</summary>
    public static string FindUnready() => string.Join(
        ", ",
        from name in BatterySerialization.GetVisibleBatteryNames()
        let battery = BatterySerialization.GetBattery(name)
        where battery is not null && For(battery) is { } needs && (needs.Files.Count > 0 || AWSServer.HasFileStore)
        select name);

    public override bool Run(BaseBatteryStageRunner runner) => runner.Show(this);

    /// <summary>
    /// Participants aren't asked whether a laboratory's own files, of which some are missing, may be deleted. And nobody is asked for
    /// what always comes from the program: its task gets that itself.
    /// </summary>
    private static bool MayFetch(Module module) =>
        module.Archive is not null && (Administrator.ShowsEverything || !module.FindOrigins().HasFlag(ModuleOrigins.Laboratory));
}

/// <summary>
/// Fetches what a battery lacks. Researchers are asked first, and can go on without it. Participants on a locked device don't decide what
/// is tested, so there it begins at once, and the battery only with all that it needs.
/// </summary>
public sealed class DownloadPanel : StagePage<DownloadStageInfo>
{
    private readonly List<(DownloadRow Row, Action<DownloadRow> Begin)> items = [];
    private readonly List<ModuleInstallation> installations = [];

    public override void FocusLost()
    {
        // Nothing may use the machine while a task takes its times.
        foreach (var installation in installations) installation.Cancel();
    }

    protected override void Begin()
    {
        var asks = Administrator.ShowsEverything;
        if (asks) AddTexts("Download required", "Something is still missing. Press Download to get it.");
        else AddTexts("One moment", "Your tasks are being prepared.");
        foreach (var module in StageInfo.Modules)
        {
            AddItem(module.Title, AWSServer.HasFileStore ? "From the file store" : "Made by this app, to try the tasks with", row =>
            {
                var installation = ModuleLibrary.Install(module);
                installations.Add(installation);
                row.Follow(installation.Task, () => installation.Share);
            });
        }
        // An address can name the study, and the group that somebody is in.
        foreach (var address in StageInfo.Files) AddItem("A file", asks ? address : "", row => row.Follow(WebFiles.Get(address), () => 0));

        ContinueButton.SetText(asks ? "Download" : "Try again");
        ContinueButton.Node.Parent!.Get<Stack>()!.Spacing = Theme.Gap;
        // It doesn't lead away from the list.
        ContinueButton.Passes = null;
        if (asks)
        {
            ContinueButton.Node.Parent!.Button("Go on without", GoOn).Large();
            return;
        }

        ContinueButton.Node.Active = false;
        Run(Fetch());
    }

    protected override void Continue()
    {
        // Who tries again has agreed already.
        var triesAgain = items.Exists(item => item.Row.Work is not null);
        ModulesUI.AskToReplace(triesAgain ? [] : StageInfo.Modules, () => Run(Fetch()));
    }

    private void AddItem(string title, string note, Action<DownloadRow> begin)
    {
        var row = Content.Row(title, Theme.Gap).Add(new DownloadRow { Title = title });
        row.Note = note;
        items.Add((row, begin));
    }

    private IEnumerator<Wait?> Fetch()
    {
        ContinueButton.Interactable = false;
        foreach (var (row, begin) in items.Where(item => item.Row.Work is not { IsCompletedSuccessfully: true }))
        {
            begin(row);
            yield return Wait.Until(() => !row.IsBusy);
            if (row.Work!.IsCompletedSuccessfully) row.Note = "Now on this device";
        }

        if (items.TrueForAll(item => item.Row.Work!.IsCompletedSuccessfully))
        {
            GoOn();
            yield break;
        }

        ContinueButton.SetText("Try again");
        ContinueButton.Interactable = true;
        if (!Administrator.ShowsEverything && !ContinueButton.Node.Active) SayThatItFailed();
    }

    private void SayThatItFailed()
    {
        Content.Text("Something is still missing. Please tell the person who looks after this study.", Theme.ReadingSize, bold: true);
        ContinueButton.Node.Active = true;
        ContinueButton.Node.Parent!.Button("Back", Quit).Large();
    }
}
