using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>The questions for the administrator's password.</summary>
public static class AdministratorPassword
{
    /// <summary>Does what needs the administrator's password, and asks for it if there is one.</summary>
    /// <param name="use">Tells whether the password was right.</param>
    /// <param name="then">Follows in any case.</param>
    /// <param name="why">What the password is asked for.</param>
    public static void Ask(Func<string, bool> use, Action then, string why = "Please enter the administrator's password.")
    {
        if (!Administrator.HasPassword)
        {
            use("");
            then();
            return;
        }

        if (Administrator.HasLostPassword)
        {
            TellLost(then);
            return;
        }

        ModalDialog.ShowInputModal(
            ModalDialog.Mode.ConfirmCancel, "Administrator", why,
            (answer, password) =>
            {
                if (answer == ModalDialog.Response.Confirm)
                {
                    if (use(password)) Reception.MeetAdministrator();
                    else Tell("Administrator", "This is not the password.");
                }
                then();
            },
            inputType: TextFieldKind.Password);
    }

    /// <summary>Locks the device. When there is no password yet that could unlock it, it is asked for first.</summary>
    /// <param name="then">Follows when the device is locked.</param>
    public static void Lock(Action then)
    {
        if (Administrator.HasLostPassword) TellLost(() => { });
        else if (Administrator.HasPassword) Finish();
        else if (Administrator.LogIn()) AskNew("It will unlock this device. Participants shouldn't know it.", canBeEmpty: false, Finish);

        void Finish()
        {
            Administrator.Lock();
            // Whoever was enrolled last isn't the next to take part.
            PlayerData.LogOut();
            then();
            // A battery fills the screen, so the window has no button to close it.
            var keys = OperatingSystem.IsMacOS() ? "⌘Q" : "Alt+F4";
            var unready = DownloadStageInfo.FindUnready();
            Tell(
                "This device is locked",
                $"Participants can't leave a battery. To end it for somebody who wants to stop, press {keys} and enter your password."
                + (unready == "" ? "" : $"\n\nSome batteries still need files from a server. Please start them once before participants come: {unready}."));
        }
    }

    /// <summary>Asks for a new password.</summary>
    /// <param name="then">Follows when there is one.</param>
    public static void Change(Action then)
    {
        var isLocked = PlayerData.GlobalData.IsLocked;
        AskNew(isLocked ? "It will unlock this device." : "Leave it empty to do without one.", canBeEmpty: !isLocked, then);
    }

    /// <summary>Asks twice: a password that was mistyped unseen would lock everybody out.</summary>
    private static void AskNew(string why, bool canBeEmpty, Action then) => Enter(why, password =>
    {
        if (password != "")
        {
            Enter("Please enter it once more.", again =>
            {
                if (again == password) Set(password);
                else Tell("New password", "The two entries differ. Nothing was changed.");
            });
        }
        else if (canBeEmpty)
        {
            Set("");
        }
        else
        {
            Tell("New password", "A locked device needs a password. Nothing was changed.");
        }

        void Set(string password)
        {
            Administrator.SetPassword(password);
            then();
        }
    });

    private static void Enter(string why, Action<string> entered) => ModalDialog.ShowInputModal(
        ModalDialog.Mode.ConfirmCancel, "New password", why,
        (answer, password) =>
        {
            if (answer == ModalDialog.Response.Confirm) entered(password);
        },
        inputType: TextFieldKind.Password);

    private static void TellLost(Action then) => ModalDialog.ShowSimpleModal(
        ModalDialog.Mode.Accept, "The password is lost",
        "The file that held it was damaged, so no password opens this device any more. To get back in, delete this file and start "
        + $"{ApplicationData.Name} again:\n{Administrator.FilePath}",
        _ => then());

    private static void Tell(string header, string text) => ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, header, text);
}
