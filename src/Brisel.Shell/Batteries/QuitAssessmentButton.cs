using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

public static class QuitAssessmentButton
{
    public const string Kept = "What you have done so far is kept.";

    /// <summary>Said in games that write nothing down.</summary>
    public const string OnlyPlayed = "You can play this game again at any time.";

    /// <summary>The button that leaves a task, after a question. On a locked device only the administrator has it, to try things out.</summary>
    /// <param name="quit">Mostly leaves the whole battery.</param>
    /// <param name="outcome">Tells whoever wants to leave what becomes of it all.</param>
    public static Button QuitButton(this Node parent, Action quit, string outcome = Kept)
    {
        var button = parent.Button("Quit", () => AskToQuit(quit, outcome));
        button.TakesHastyPresses = true;
        button.ComesLast = true;
        button.Node.Active = Administrator.ShowsEverything;
        return button;
    }

    private static void AskToQuit(Action quit, string outcome) => ModalDialog.ShowCustomSimpleModal(
        "Stop here?", outcome, "Go on", "Stop", buttonCLabel: null, escape: ModalDialog.Response.A, callback: answer =>
        {
            if (answer == ModalDialog.Response.B) quit();
        });
}
