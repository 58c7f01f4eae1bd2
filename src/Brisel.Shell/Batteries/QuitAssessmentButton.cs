using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>What people are asked who want to leave.</summary>
/// <param name="Outcome">What becomes of all that they have done.</param>
public sealed record QuitWords(string Outcome = QuitWords.Kept)
{
    /// <summary>Said in games that write nothing down.</summary>
    public const string OnlyPlayed = "You can play this game again at any time.";

    private const string Kept = "What you have done so far is kept.";

    public string Question { get; init; } = "Stop here?";

    public string GoOn { get; init; } = "Go on";

    public string Stop { get; init; } = "Stop";

    public void Ask(Action quit) => ModalDialog.ShowCustomSimpleModal(
        Question, Outcome, GoOn, Stop, buttonCLabel: null, escape: ModalDialog.Response.A, callback: answer =>
        {
            if (answer == ModalDialog.Response.B) quit();
        });
}

public static class QuitAssessmentButton
{
    /// <summary>The button that leaves a task, after a question. On a locked device only the administrator has it, to try things out.</summary>
    /// <param name="quit">Mostly leaves the whole battery.</param>
    public static Button QuitButton(this Node parent, Action quit, QuitWords? words = null)
    {
        var button = parent.Button("Quit", () => (words ?? new()).Ask(quit));
        button.TakesHastyPresses = true;
        button.ComesLast = true;
        button.Node.Active = Administrator.ShowsEverything;
        return button;
    }
}
