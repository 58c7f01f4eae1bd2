using Quarl.IO;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>Saves what an editor holds. What was opened is saved without a word; whatever else would change is asked first.</summary>
/// <param name="kind">What the document is called.</param>
/// <param name="findUsers">The batteries that use the document of a name.</param>
internal sealed class Saving(string kind, Func<string, IReadOnlyList<string>> findUsers)
{
    private string? own;

    /// <summary>Begins with a stored document.</summary>
    /// <param name="isStandard">Whether others may count on its being as it is.</param>
    public void Open(string name, bool isStandard) => own = isStandard || findUsers(name).Count > 0 ? null : name;

    /// <param name="save">Saves the document, told whether it may take the place of another.</param>
    /// <param name="saved">Follows when it is on the disk.</param>
    /// <param name="refused">Follows when the user would rather not.</param>
    public void Save(string name, Func<bool, SaveDataResult> save, Action<SaveDataResult> saved, Action? refused = null)
    {
        var result = save(name == own);
        if (result is not (SaveDataResult.OverwriteLocked or SaveDataResult.OverwriteQuery))
        {
            Finish(result);
            return;
        }

        var isStandard = result == SaveDataResult.OverwriteLocked;
        var what = isStandard ? "Standard " + kind : kind;
        ModalDialog.ShowCustomSimpleModal(
            $"Overwrite {what}?",
            $"Are you sure you want to overwrite the {what} named \"{name}\"?"
            + (isStandard ? " This may change the behavior of some of the downloaded standard batteries." : "") + NameUsers(findUsers(name)),
            "Overwrite", "Cancel", null, answer =>
            {
                if (answer == ModalDialog.Response.A) Finish(save(true));
                else refused?.Invoke();
            });

        void Finish(SaveDataResult outcome)
        {
            if (outcome is not (SaveDataResult.SavedNew or SaveDataResult.Overwritten)) return;
            own = name;
            saved(outcome);
        }
    }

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

    /// <summary>A sentence for a question about a document that others use.</summary>
    public static string NameUsers(IReadOnlyList<string> users, string kind = "battery", string kinds = "batteries") => users.Count switch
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
