using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

public static class QuitAssessmentButton
{
    /// <summary>The button that leaves a task together with its battery. On a locked device it isn't there.</summary>
    public static Button QuitButton(this Node parent) => parent.QuitButton(BatteryManager.AbortBattery);

    /// <summary>The same for a task with something to ask or to end first.</summary>
    public static Button QuitButton(this Node parent, Action quit)
    {
        var button = parent.Button("Quit", quit);
        button.Node.Active = !PlayerData.GlobalData.IsLocked;
        return button;
    }
}
