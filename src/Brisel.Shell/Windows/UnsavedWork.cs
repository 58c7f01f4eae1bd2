namespace Brisel.Shell;

/// <summary>Something that somebody has made and not saved.</summary>
/// <param name="Question">Asks whether to save it.</param>
/// <param name="Save">Saves it, and then does what it is handed, if anything.</param>
public sealed record UnsavedWork(string Question, Action<Action?> Save)
{
    /// <summary>Forgets it, where it would outlast its window.</summary>
    public Action? Discard { get; init; }

    /// <summary>Lets somebody decide what becomes of it.</summary>
    /// <param name="discarded">Follows when they can do without it.</param>
    /// <param name="saved">Follows when it is saved.</param>
    public void Ask(Action discarded, Action? saved = null) => ModalDialog.ShowCustomSimpleModal(
        "Unsaved Changes", Question, "Yes", "No", null, answer =>
        {
            if (answer == ModalDialog.Response.Yes)
            {
                Save(saved);
            }
            else if (answer == ModalDialog.Response.No)
            {
                Discard?.Invoke();
                discarded();
            }
        },
        // Who only closes the question keeps everything.
        escape: ModalDialog.Response.C);

    /// <summary>Asks about one after another. What is to follow only does when each is saved or given up.</summary>
    public static void AskAboutAll(IEnumerator<UnsavedWork> unsaved, Action then)
    {
        if (unsaved.MoveNext()) unsaved.Current.Ask(GoOn, GoOn);
        else then();

        void GoOn() => AskAboutAll(unsaved, then);
    }
}
