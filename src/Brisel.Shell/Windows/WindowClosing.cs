using Quarl.Data;
using Quarl.Host;
using Quarl.IO;

namespace Brisel.Shell;

/// <summary>
/// Keeps participants on a locked device from leaving a battery by closing the window, lets the administrator end it there, and keeps
/// researchers from losing what they haven't saved.
/// </summary>
public static class WindowClosing
{
    private static readonly PerHost<Question> Password = new(() => new());

    /// <summary>Whether the window may close now. If not, the answer to a question closes it.</summary>
    public static bool Allow()
    {
        if (BatteryManager.IsRunning && Administrator.HasLocked)
        {
            AskForPassword();
            return false;
        }

        // A field hands over what was typed when it loses the keyboard.
        if (!ModalDialog.IsShown) Engine.Current.Input.Focus = null;
        if (!MenuManager.Unsaved.Any() && !DiskRoom.IsAwaited) return true;
        if (!ModalDialog.IsShown) UnsavedWork.AskAboutAll(MenuManager.Unsaved.GetEnumerator(), Quit);
        return false;
    }

    /// <summary>Another dialog may be shown that comes back after each answer. The question follows it, however often the window is closed.</summary>
    private static void AskForPassword()
    {
        var question = Password.Value;
        if (question.IsOpen) return;
        question.IsOpen = true;
        AdministratorPassword.Ask(
            EndBattery, () => question.IsOpen = false, "Somebody is taking part. The administrator's password ends their battery.");
    }

    private static void Quit()
    {
        if (DiskRoom.IsAwaited) AskAboutDisk();
        else Engine.Current.Quit();
    }

    private static void AskAboutDisk() => ModalDialog.ShowCustomSimpleModal(
        "Not everything is saved yet",
        DiskNotice.HasRoom()
            ? $"{DiskNotice.Explain(hasRoom: true)} What waits is saved by itself then. If you close Brisel now, it is lost."
            : "The disk of this device is full, or can't be reached. If you close Brisel now, what people have done is lost. Please make some room "
                + "first: then it is saved by itself.",
        "Leave it open", "Close and lose it", null, answer =>
        {
            if (answer == ModalDialog.Response.B) Engine.Current.Quit();
        },
        escape: ModalDialog.Response.A);

    /// <summary>The participant stays in front of the device, so nothing else is opened.</summary>
    private static bool EndBattery(string password)
    {
        if (!Administrator.LogIn(password)) return false;
        Administrator.LogOut();
        BatteryManager.EndBattery();
        return true;
    }

    private sealed class Question
    {
        public bool IsOpen { get; set; }
    }
}
