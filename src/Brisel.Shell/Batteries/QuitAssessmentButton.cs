using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

public static class QuitAssessmentButton
{
    private const string Quit = "Quit";

    /// <summary>
    /// The button that leaves a task together with its battery. On a locked device it isn't there. A task that is over gives it
    /// another text, and then a press goes on with the next stage.
    /// </summary>
    public static Button QuitButton(this Node parent)
    {
        var button = parent.Button(Quit, style: ButtonStyle.Quiet);
        button.Click += () =>
        {
            if (button.Text == Quit) BatteryManager.AbortBattery();
            else BatteryManager.AdvanceBatteryStage();
        };
        button.Node.Active = !PlayerData.GlobalData.IsLocked;
        return button;
    }
}
