using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

public static class QuitAssessmentButton
{
    /// <summary>The button that leaves a task, after a question. On a locked device only the administrator has it, to try things out.</summary>
    /// <param name="quit">Mostly leaves the whole battery.</param>
    public static Button QuitButton(this Node parent, Action quit)
    {
        var button = parent.Button("Quit", () => AskToQuit(quit));
        button.TakesHastyPresses = true;
        button.ComesLast = true;
        button.Node.Active = Administrator.ShowsEverything;
        return button;
    }

    private static void AskToQuit(Action quit) => ModalDialog.ShowCustomSimpleModal(
        "Stop here?", "What you have done so far is kept.", "Go on", "Stop", buttonCLabel: null, escape: ModalDialog.Response.A, callback: answer =>
        {
            if (answer == ModalDialog.Response.B) quit();
        });
}
