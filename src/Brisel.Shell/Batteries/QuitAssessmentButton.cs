using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>What people are asked who want to leave.</summary>
/// <param name="Outcome">What becomes of all that they have done.</param>
public sealed record QuitWords(string Outcome = QuitWords.Kept)
{
    /// <summary>Said in games that write nothing down.</summary>
    public const string OnlyPlayed = "You can play this game again at any time.";

    public const string Kept = "What you have done so far is kept.";

    /// <summary>Says, too, that more ends than the task.</summary>
    public static QuitWords OfBattery { get; } = new() { Question = "Are you sure you want to quit the current battery?" };

    public string Title { get; init; } = "Confirm Quit";

    /// <summary>Blank where the title asks it.</summary>
    public string Question { get; init; } = "Are you sure you want to quit?";

    public string GoOn { get; init; } = "No, go on";

    public string Stop { get; init; } = "Yes, quit";

    public void Ask(Action quit) => ModalDialog.ShowCustomSimpleModal(
        Title, $"{Question}\n\n{Outcome}".Trim(), GoOn, Stop, buttonCLabel: null, escape: ModalDialog.Response.A, callback: answer =>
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
