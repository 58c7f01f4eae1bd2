/*
 * Lists each module with a note on its state and a button that gets it, stops it or gets it again.
 * On gaining focus the page runs ShowModules, which has Describe look at the files and then builds
 * the whole list anew. A press on a module's button goes through AskToReplace, which DownloadPanel
 * uses too, to ModuleLibrary.Install, and the row follows that task until Finish describes the
 * module again. AddModule asks ModuleLibrary for a running installation, so a rebuilt row takes up
 * work begun earlier.
 */
using Brisel.Stimuli;
using Quarl.Host;
using Quarl.IO;
using Quarl.Web;

namespace Brisel.Shell;

/// <summary>The page of the settings that tells which recordings and pictures are on this device, and brings others.</summary>
public sealed class ModulesUI : SubFrame
{
    private Node list = null!;

    public override void FocusAcquired() => Run(ShowModules());

    /// <summary>Lets somebody think again before files of their own are replaced.</summary>
    internal static void AskToReplace(IEnumerable<Module> modules, Action install)
    {
        // The flag test also catches modules that are only partly the laboratory's. An empty
        // array, as DownloadPanel passes when somebody tries again, leads straight to install
        // without a question.
        string[] folders = [.. modules.Where(module => module.FindOrigins().HasFlag(ModuleOrigins.Laboratory)).Select(module => module.ShownFolder)];
        if (folders.Length == 0)
        {
            install();
            return;
        }

        ModalDialog.ShowSimpleModal(
            ModalDialog.Mode.YesNo, "Replace your own files?",
            $"Somebody has put files of their own into {string.Join(", ", folders)}. They will be deleted.", answer =>
            {
                // Any answer but Yes leaves install uncalled, so callers must put all that depends
                // on consent into it.
                if (answer == ModalDialog.Response.Yes) install();
            });
    }

    protected override void OnCreated() => list = Node.Add("Modules").Fill(Theme.Gap).Scroll(Theme.Gap * 1.5f, Margins.All(Theme.Gap));

    /// <summary>
    /// The old rows stay until the descriptions are ready. From DestroyChildren on nothing yields,
    /// so a second run that overlaps this one replaces the list instead of adding to it.
    /// </summary>
    private IEnumerator<Wait?> ShowModules()
    {
        // Slow: it looks at thousands of files one by one.
        var looking = Work.Run(() => ModuleLibrary.All.Select(Describe).ToArray());
        yield return looking;
        list.DestroyChildren();
        list.Text("Recordings and pictures", Theme.HeadingSize, bold: true);
        var about = list.Text(
            $"Tasks look for them in {DataManagement.PathForDataDirectory("Modules")}. You can put files of your own there. They need the names of those that "
            + "they replace. Only those in the folder Custom can have any name.");
        about.Plain = true;
        if (AWSServer.HasFileStore) OfferStandardData(list.Column("Standard data", Theme.Gap).Stretched());
        // Pairs by position, so it needs ModuleLibrary.All to keep the order it had when the
        // descriptions were made.
        foreach (var (module, state) in ModuleLibrary.All.Zip(looking.Result)) AddModule(module, state);
    }

    private static (string Note, bool IsPresent) Describe(Module module)
    {
        var isPresent = module.IsPresent;
        var origins = module.FindOrigins();
        // The order of the arms matters. Program alone matches the third arm, but Program with
        // Laboratory isn't equal to it and falls to the fourth, which mentions both. Missing files
        // come before either, whatever the origin.
        var note = origins switch
        {
            ModuleOrigins.None => "Not on this device",
            _ when !isPresent => "Some files are missing",
            ModuleOrigins.Program => module.OwnMaterial,
            _ when origins.HasFlag(ModuleOrigins.Program) => $"Some files are your own. The others: {module.OwnMaterial}",
            ModuleOrigins.FileStore => "From the file store",
            _ => "Your own files",
        };
        return ($"{note}\n{module.ShownFolder}", isPresent);
    }

    /// <summary>Batteries and assessments are published too, now and then a newer set.</summary>
    private static void OfferStandardData(Node place) => StandardData.Find(data =>
    {
        // The answer may come after the list was rebuilt, and then the column that it was meant
        // for is gone.
        if (!data.IsNew || !place.Exists) return;
        var line = place.Row("Line", Theme.Gap);
        var row = line.Add(new DownloadRow { Title = "Standard batteries and assessments" });
        row.Note = "There is a newer set.";
        Button button = null!;
        button = line.Button("Get", () =>
        {
            button.Interactable = false;
            // Turns the two callbacks into a task, which is what the row can follow. No progress
            // is known, so the share stays 0 until the end.
            var download = new TaskCompletionSource();
            row.Follow(download.Task, () => 0);
            data.Download(
                () =>
                {
                    row.Note = "Up to date";
                    download.SetResult();
                },
                (_, reason) =>
                {
                    // Only a failure gives the button back. The row finds the reason in the
                    // faulted task at its next frame and shows it.
                    button.Interactable = true;
                    download.SetException(new IOException(reason));
                });
        });
    }, errorCallback: null);

    private void AddModule(Module module, (string Note, bool IsPresent) state)
    {
        var line = list.Row($"{module.Type}", Theme.Gap);
        var row = line.Add(new DownloadRow { Title = module.Title });
        row.Note = state.Note;
        Button button = null!;
        button = line.Button("", () =>
        {
            // While the row is busy, this relies on Install handing back the installation that is
            // already running.
            if (row.IsBusy) ModuleLibrary.Install(module).Cancel();
            else AskToReplace([module], () => Follow(ModuleLibrary.Install(module)));
        });
        ShowAction(state.IsPresent);
        if (ModuleLibrary.FindInstallation(module) is { Task.IsCompleted: false } running) Follow(running);

        void ShowAction(bool isPresent) => button.SetText(row.IsBusy ? "Stop" : isPresent ? "Get again" : "Get");

        void Follow(ModuleInstallation installation)
        {
            // The row must have the new task before ShowAction asks IsBusy, or the button wouldn't
            // say Stop.
            row.Follow(installation.Task, () => installation.Share);
            ShowAction(isPresent: false);
            Run(Finish());
        }

        IEnumerator<Wait?> Finish()
        {
            yield return Wait.Until(() => !row.IsBusy);
            // Looks at the files again, since work that was stopped or failed may have changed
            // them too. After a failure the note is left alone, because it holds the reason.
            var looking = Work.Run(() => Describe(module));
            yield return looking;
            if (!row.Work!.IsFaulted) row.Note = looking.Result.Note;
            ShowAction(looking.Result.IsPresent);
        }
    }
}
