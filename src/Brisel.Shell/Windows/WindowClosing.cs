using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>
/// Keeps participants on a locked device from leaving a task by closing the window, and researchers from losing what they haven't saved.
/// </summary>
public static class WindowClosing
{
    /// <summary>Whether the window may close now. If not, the answer to a question closes it.</summary>
    public static bool Allow()
    {
        if (BatteryManager.IsRunning && PlayerData.GlobalData.IsLocked && Administrator.HasPassword)
        {
            if (!ModalDialog.IsShown)
            {
                AdministratorPassword.Ask(Quit, () => { }, "Somebody is taking part. The administrator's password ends the task and closes Brisel.");
            }
            return false;
        }

        // A field hands over what was typed when it loses the keyboard.
        if (!ModalDialog.IsShown) Engine.Current.Input.Focus = null;
        var unsaved = MenuManager.Unsaved.GetEnumerator();
        if (!unsaved.MoveNext()) return true;
        if (!ModalDialog.IsShown) AskAbout(unsaved);
        return false;
    }

    private static void AskAbout(IEnumerator<UnsavedWork> unsaved)
    {
        unsaved.Current.Ask(GoOn, GoOn);

        void GoOn()
        {
            if (unsaved.MoveNext()) AskAbout(unsaved);
            else Engine.Current.Quit();
        }
    }

    private static bool Quit(string password)
    {
        if (!Administrator.LogIn(password)) return false;
        Engine.Current.Quit();
        return true;
    }
}
