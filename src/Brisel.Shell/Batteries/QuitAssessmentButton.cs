using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

public static class QuitAssessmentButton
{
    /// <summary>The button that leaves a task together with its battery. On a locked device it isn't there.</summary>
    public static Button QuitButton(this Node parent)
    {
        var button = parent.Button("Quit", BatteryManager.AbortBattery, ButtonStyle.Quiet);
        button.Node.Active = !PlayerData.GlobalData.IsLocked;
        return button;
    }
}
