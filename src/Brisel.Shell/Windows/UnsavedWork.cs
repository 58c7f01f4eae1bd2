namespace Brisel.Shell;

/// <summary>Something that somebody has made and not saved.</summary>
/// <param name="Question">Asks whether to save it.</param>
/// <param name="Save">Saves it, and then does what it is handed, if anything.</param>
public sealed record UnsavedWork(string Question, Action<Action?> Save)
{
    /// <summary>Lets somebody decide what becomes of it.</summary>
    /// <param name="discarded">Follows when they can do without it.</param>
    /// <param name="saved">Follows when it is saved.</param>
    public void Ask(Action discarded, Action? saved = null) => ModalDialog.ShowCustomSimpleModal(
        "Unsaved Changes", Question, "Yes", "No", null, answer =>
        {
            if (answer == ModalDialog.Response.Yes) Save(saved);
            else if (answer == ModalDialog.Response.No) discarded();
        },
        // Who only closes the question keeps everything.
        escape: ModalDialog.Response.C);
}
