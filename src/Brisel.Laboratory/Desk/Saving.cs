using Brisel.Shell;
using Quarl.Data;
using Quarl.Host;
using Quarl.IO;

namespace Brisel.Laboratory;

/// <summary>Saves what an editor holds. What was opened is saved without a word; whatever else would change is asked first.</summary>
internal sealed class Saving
{
    private readonly string kind;
    private readonly Func<string, IReadOnlyList<string>> findBatteries;
    private readonly Func<string, IReadOnlyList<string>> findStudies;
    private readonly Func<string, bool> delete;
    private readonly Predicate<string>? isNeeded;
    private string? own;
    private bool isStandard;

    /// <param name="kind">What the document is called.</param>
    /// <param name="findBatteries">Finds the batteries that use the document of a name.</param>
    /// <param name="findStudies">Finds the studies that do.</param>
    /// <param name="isNeeded">Whether another stage of the battery in the editor uses it.</param>
    private Saving(
        string kind, Func<string, IReadOnlyList<string>> findBatteries, Func<string, IReadOnlyList<string>> findStudies, Func<string, bool> delete,
        Predicate<string>? isNeeded = null) =>
        (this.kind, this.findBatteries, this.findStudies, this.delete, this.isNeeded) = (kind, findBatteries, findStudies, delete, isNeeded);

    /// <summary>What the editor holds is stored under this name, if it is.</summary>
    public string? Stored { get; private set; }

    public static Saving OfBattery() =>
        new("Battery", BatterySerialization.FindBatteriesAround, ProtocolManager.FindProtocolsWith, BatterySerialization.DeleteBattery);

    public static Saving OfAssessment(Predicate<string>? isNeeded = null) =>
        new("Assessment", BatterySerialization.FindBatteriesWithAssessment, _ => [], AssessmentSerialization.DeleteAssessment, isNeeded);

    /// <summary>Begins with a stored document.</summary>
    /// <param name="isStandard">Whether others may count on its being as it is.</param>
    public void Open(string name, bool isStandard)
    {
        (Stored, this.isStandard) = (name, isStandard);
        own = isStandard || findBatteries(name).Count > 0 ? null : name;
    }

    /// <param name="save">Saves the document, told whether it may take the place of another.</param>
    /// <param name="saved">Follows when it is on the disk.</param>
    /// <param name="then">Follows when there is nothing left to ask.</param>
    /// <param name="refused">Follows when the user would rather not.</param>
    public void Save(string name, Func<bool, SaveDataResult> save, Action saved, Action? then = null, Action? refused = null)
    {
        var result = save(name == own);
        if (result is not (SaveDataResult.OverwriteLocked or SaveDataResult.OverwriteQuery))
        {
            Finish(result);
            return;
        }

        var isLocked = result == SaveDataResult.OverwriteLocked;
        var what = isLocked ? "Standard " + kind : kind;
        ModalDialog.ShowCustomSimpleModal(
            $"Overwrite {what}?",
            $"Are you sure you want to overwrite the {what} named \"{name}\"?"
            + (isLocked ? " This may change the behavior of some of the downloaded standard batteries." : "") + NameUsers(name),
            "Overwrite", "Cancel", null, answer =>
            {
                if (answer == ModalDialog.Response.A) Finish(save(true));
                else refused?.Invoke();
            });

        void Finish(SaveDataResult outcome)
        {
            if (outcome is not (SaveDataResult.SavedNew or SaveDataResult.Overwritten)) return;
            var (old, isOldStandard) = (Stored, isStandard);
            (own, Stored, isStandard) = (name, name, false);
            saved();
            if (old is null || old == name) then?.Invoke();
            else TellOfOld(old, isOldStandard, name, then);
        }
    }

    /// <summary>Another name makes another document. Mostly people only wanted to rename theirs.</summary>
    private void TellOfOld(string old, bool isStandard, string name, Action? then)
    {
        var users = NameUsers(old);
        var mayGo = !isStandard && users == "";
        ModalDialog.ShowCustomSimpleModal(
            "Saved Under Another Name", $"\"{name}\" is saved. \"{old}\" is still there, too, as it was before.{users}",
            mayGo ? "Keep both" : "Ok", mayGo ? "Delete the old one" : null, null, answer =>
            {
                if (answer == ModalDialog.Response.B && !delete(old)) TellNotDeleted(old);
                then?.Invoke();
            }, escape: ModalDialog.Response.A);
    }

    public static void TellNotDeleted(string name) => ModalDialog.ShowSimpleModal(
        ModalDialog.Mode.Accept, "Not deleted", $"\"{name}\" could not be deleted. The disk may be protected.");

    /// <summary>What an editor answers when somebody wants to leave it.</summary>
    /// <param name="save">Saves the document, and then does what it is handed, if anything.</param>
    public static UnsavedWork Unsaved(string kind, Action<Action?> save) =>
        new($"This {kind} appears to have unsaved changes.  Would you like to save before leaving the editor?", save);

    /// <summary>The way back out of an editor. Whoever saves stays in it.</summary>
    public static void Leave(UnsavedWork? unsaved, Action leave)
    {
        if (unsaved is null) leave();
        else unsaved.Ask(leave);
    }

    /// <summary>Sentences for a question about a document that others use.</summary>
    public string NameUsers(string name)
    {
        var users = NameUsers(findBatteries(name), "battery", "batteries") + NameUsers(findStudies(name), "study", "studies");
        return users == "" && isNeeded?.Invoke(name) == true ? "\n\nAnother stage of this battery uses it." : users;
    }

    private static string NameUsers(IReadOnlyList<string> users, string kind, string kinds) => users.Count switch
    {
        0 => "",
        1 => $"\n\nThe {kind} \"{users[0]}\" uses it.",
        _ => $"\n\nThese {kinds} use it: {string.Join(", ", users)}.",
    };
}

/// <summary>Says at any time whether what is on the screen is saved.</summary>
internal sealed class SavedMark : Component
{
    private Label label = null!;

    public void Show(bool isSaved, string saved = "✓ Saved") =>
        (label.Text, label.Tint) = isSaved ? (saved, Theme.Success) : ("● Not saved", Theme.Danger);

    protected override void OnCreated() => label = Node.Text("", WidgetFactory.TextSize, bold: true, alignment: Align.MiddleRight);
}
