using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>Keeps participants on a locked device from leaving a task by closing the window.</summary>
public static class WindowClosing
{
    /// <summary>Whether the window may close now. If not, the administrator's password closes it.</summary>
    public static bool Allow()
    {
        if (!BatteryManager.IsRunning || !PlayerData.GlobalData.IsLocked || !Administrator.HasPassword) return true;
        if (!ModalDialog.IsShown)
        {
            AdministratorPassword.Ask(Quit, () => { }, "Somebody is taking part. The administrator's password ends the task and closes Brisel.");
        }
        return false;
    }

    private static bool Quit(string password)
    {
        if (!Administrator.LogIn(password)) return false;
        Engine.Current.Quit();
        return true;
    }
}
