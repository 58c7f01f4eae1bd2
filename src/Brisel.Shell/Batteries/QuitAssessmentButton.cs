using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

public static class QuitAssessmentButton
{
    /// <summary>The button that leaves a task together with its battery, after a question. On a locked device it isn't there.</summary>
    public static Button QuitButton(this Node parent)
    {
        var button = parent.Button("Quit", () => AskToQuit(parent.GetAbove<StagePanel>()));
        button.Node.Active = !PlayerData.GlobalData.IsLocked;
        return button;
    }

    private static void AskToQuit(StagePanel? stage) => ModalDialog.ShowCustomSimpleModal(
        "Stop here?", "What you have done so far is kept.", "Go on", "Stop", buttonCLabel: null, escape: ModalDialog.Response.A, callback: answer =>
        {
            if (answer != ModalDialog.Response.B) return;
            stage?.GiveUp();
            BatteryManager.AbortBattery();
        });
}
